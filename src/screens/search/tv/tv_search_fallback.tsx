/*
 * Offers up to 18 titles from one row of the home catalogue where search results would stand. A
 * loader covers the time until a catalogue is there, and a press on a card opens the details of
 * its title.
 */
import nothing from '@material-symbols/svg-400/rounded/search_off.svg';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { OrvyStatePanel } from '../../../orvy_design/state_panel/orvy_state_panel.tsx';
import { usePage } from '../../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { homeCatalogProvider } from '../../home/data/home_catalog.ts';
import { homeRowTitle } from '../../home/home_row_title.ts';
import { openTitleDetails } from '../../titles/open_title_details.ts';
import { TvSearchLoading } from './tv_search_loading.tsx';
import styles from './tv_search_page.module.css';
import { TvSearchResultCard } from './tv_search_result_card.tsx';

const MAX_TITLES = 18;

/** What people watch, for whoever has typed nothing yet or has found nothing. */
export function TvSearchFallback({ notice }: { readonly notice?: string }) {
  const texts = useTexts();
  const providers = useProviders();
  // This can be missing, and a press on a card then does nothing.
  const page = usePage();
  const { isLoading, value: catalog } = useProvider(homeCatalogProvider);
  // A reload that still has a catalogue keeps showing it.
  if (isLoading && !catalog) return <TvSearchLoading />;
  const rows = catalog?.rows ?? [];
  // Without a trending row the first one stands in; without a catalogue there is no row, and the
  // next branch takes over.
  const row = rows.find(({ id }) => id === 'trending') ?? rows[0];
  if (!row || row.items.length === 0) {
    // No notice means that nobody has searched, so the pane stays empty; a notice still has to be
    // told without titles.
    return notice === undefined ? null : (
      <OrvyStatePanel
        tone="neutral"
        density="page"
        icon={nothing}
        title={texts.search.noResults}
        message={notice}
      />
    );
  }
  return (
    <div className={styles.scroller}>
      {notice && <p className={styles.notice}>{notice}</p>}
      <h1 className={styles.title}>{homeRowTitle(texts, row)}</h1>
      <div className={styles.cards}>
        {row.items.slice(0, MAX_TITLES).map((item) => (
          <TvSearchResultCard
            key={item.key}
            item={item}
            onTap={() => page && openTitleDetails(providers, page, item)}
          />
        ))}
      </div>
    </div>
  );
}
