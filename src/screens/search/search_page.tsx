/*
 * Chooses what the search page shows from the surface and the query. A TV gets a page of its own;
 * the other surfaces share a scrolling frame that holds either the results or the empty state.
 */
import { appSurfaceProvider } from '../../core/environment/surface_detection.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { BackNavigationScope } from '../../orvy_design/shells/desktop/back_navigation_scope.tsx';
import { DesktopScrollWrapper } from '../../orvy_design/shells/desktop/desktop_scroll_wrapper.tsx';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider } from '../../platform/providers/react.tsx';
import { SearchEmptyState } from './search_empty_state.tsx';
import styles from './search_page.module.css';
import { SearchResultsView } from './search_results_view.tsx';
import { TvSearchPage } from './tv/tv_search_page.tsx';

/** What a search finds in the film database, in the user's sources and among the channels. */
export function SearchPage({ initialQuery }: { readonly initialQuery: string }) {
  const { shell } = useTexts();
  const router = useRouter();
  const surface = useProvider(appSurfaceProvider);
  // A query of blanks alone becomes empty here and leads to the empty state instead of a search.
  const query = initialQuery.trim();
  if (surface === 'tv') return <TvSearchPage initialQuery={query} />;
  // Going back first tries the previous page. When pop reports that there was none, as after
  // opening the search directly, it goes to the home.
  return (
    <BackNavigationScope onBack={() => router.pop() || router.go('/home')}>
      <DesktopScrollWrapper>
        <main className={styles.page} data-surface={surface} aria-label={shell.search}>
          <div className={styles.content}>
            {query ? <SearchResultsView query={query} surface={surface} /> : <SearchEmptyState />}
          </div>
        </main>
      </DesktopScrollWrapper>
    </BackNavigationScope>
  );
}
