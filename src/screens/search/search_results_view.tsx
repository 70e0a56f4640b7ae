/*
 * Lays out one query's results according to the state that useSearchResults reports. Searching and
 * failed replace the whole view; in other states the heading stays, and each part appears as soon
 * as it has something to show. Channels can therefore be used while titles are still awaited, and
 * a failure of one half sits below what the other half found.
 */
import failed from '@material-symbols/svg-400/rounded/error.svg';
import nothing from '@material-symbols/svg-400/rounded/search_off.svg';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { ErrorStatePanel } from '../../orvy_design/state_panel/error_state_panel.tsx';
import { OrvyStatePanel } from '../../orvy_design/state_panel/orvy_state_panel.tsx';
import { SearchChannels } from './search_channels.tsx';
import styles from './search_page.module.css';
import { SearchResultsLoading, SearchTitlesLoading } from './search_results_loading.tsx';
import { SearchTitles } from './search_titles.tsx';
import { useSearchResults } from './use_search_results.ts';

interface SearchResultsViewProps {
  readonly query: string;
  readonly surface: AppSurface;
}

/** The results of one query, for a finger or a mouse. */
export function SearchResultsView({ query, surface }: SearchResultsViewProps) {
  const { search } = useTexts();
  const { state, channels, titles, isAwaitingTitles, error, retry } = useSearchResults(query);
  if (state === 'searching') return <SearchResultsLoading />;
  // Prepared once for two places: alone when the whole search failed, or under the results when
  // only a part did. Without an error it is false, which React draws as nothing.
  const failure = error !== undefined && (
    <ErrorStatePanel
      title={search.unavailable}
      icon={failed}
      error={error}
      retryKey="search:retry"
      onRetry={retry}
    />
  );
  if (state === 'failed') return failure;
  // Channels stand above the titles, so titles that arrive later don't push them down. The
  // placeholder for titles takes the place below, where the films and series will appear.
  return (
    <>
      <h1 className={styles.heading}>{search.resultsFor(query)}</h1>
      {channels.length > 0 && <SearchChannels {...{ channels, query, surface }} />}
      <SearchTitles title={search.movies} found={titles.movies} surface={surface} />
      <SearchTitles title={search.series} found={titles.series} surface={surface} />
      {isAwaitingTitles && <SearchTitlesLoading />}
      {failure && <div className={styles.section}>{failure}</div>}
      {state === 'nothing' && (
        <div className={styles.section}>
          <OrvyStatePanel
            tone="neutral"
            density="page"
            icon={nothing}
            title={search.noResults}
            message={search.noMatch}
          />
        </div>
      )}
    </>
  );
}
