/*
 * Turns the home's data into rails of cards in a fixed order: what to continue, favorites, the
 * catalogue's rows, then the add-on rows. The two personal rows read their own providers and
 * vanish when empty, while the catalogue's rows come in as props. The actions and focusedTitle
 * objects travel unchanged from the page down to the cards. In the rails built here at most the
 * first card gets a priority, through firstOnly.
 */
import { memo, type ReactNode } from 'react';
import type { HomeCatalog, HomeRow, TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { useTexts } from '../../../core/texts/use_texts.ts';
import { TitledCardRail } from '../../../orvy_design/cards/titled_card_rail.tsx';
import { useProvider } from '../../../platform/providers/react.tsx';
import type { HomeActions } from '../actions/use_home_actions.ts';
import { homeContinueEntriesProvider, homeFavoritesProvider } from '../data/home_lists.ts';
import { homeRowTitle } from '../home_row_title.ts';
import { entryPriorities } from './entry_priorities.ts';
import { HomeCard } from './home_card.tsx';
import { HomeRowItem } from './home_row_item.tsx';
import { continueRailHeight, titleCardRailHeight, topTenRailHeight } from './row_heights.ts';
import { TopTenCard } from './top_ten_card.tsx';
import { TvAddonRows, type TvAddonRowsProps } from './tv_addon_rows.tsx';
import styles from './tv_home.module.css';
import type { FocusedTitle } from './use_focused_title.ts';

/** What all cards need: the same objects as long as the page lives, so that no row is redrawn for another. */
export interface TvRowSurroundings {
  readonly actions: HomeActions;
  readonly focusedTitle: FocusedTitle;
}

interface TvHomeRowsProps extends TvAddonRowsProps {
  readonly rows: HomeCatalog['rows'];
}

export const TvHomeRows = memo(function TvHomeRows(props: TvHomeRowsProps) {
  // The scroller is taken out because only the add-on rows get it; the rest is what all rows
  // share.
  const { rows, scroller, ...surroundings } = props;
  return (
    <>
      <ContinueRow {...surroundings} />
      <FavoritesRow {...surroundings} />
      {rows.map((row, index) => (
        <CatalogRow key={row.id} row={row} isFirst={index === 0} {...surroundings} />
      ))}
      <TvAddonRows scroller={scroller} {...surroundings} />
    </>
  );
});

function ContinueRow({ actions, focusedTitle }: TvRowSurroundings) {
  const { home } = useTexts();
  const entries = useProvider(homeContinueEntriesProvider);
  // The hooks above have run by now, so an empty list can end the draw here without changing their
  // order.
  if (entries.length === 0) return null;
  return (
    <TitledCardRail
      title={home.continueWatching}
      rowHeight={continueRailHeight}
      cards={entries.map((entry, index) => (
        <HomeRowItem
          key={entry.contentId}
          {...{ entry, actions, focusedTitle }}
          priority={firstOnly(index, entryPriorities.continue)}
        />
      ))}
    />
  );
}

function FavoritesRow(surroundings: TvRowSurroundings) {
  const { home } = useTexts();
  const titles = useProvider(homeFavoritesProvider);
  if (titles.length === 0) return null;
  const { favorites: priority } = entryPriorities;
  return (
    <TitledCardRail
      title={home.favorites}
      rowHeight={titleCardRailHeight}
      cards={titleCards(titles, priority, surroundings)}
    />
  );
}

interface CatalogRowProps extends TvRowSurroundings {
  readonly row: HomeRow;
  readonly isFirst: boolean;
}

/**
 * The surroundings are spread into single props because memo compares props one by one: an object
 * put together anew on each draw would never be equal.
 */
const CatalogRow = memo(function CatalogRow({ row, isFirst, ...surroundings }: CatalogRowProps) {
  const texts = useTexts();
  // Only the row at index 0 has a priority to give; the others pass undefined.
  const priority = isFirst ? entryPriorities.catalog : undefined;
  // This row has cards of its own, ranked by place: index 0 becomes rank 1, index 9 rank 10. They
  // are given no priority.
  if (row.id === 'trending') {
    return (
      <TitledCardRail
        title={texts.home.topTen}
        rowHeight={topTenRailHeight}
        cards={row.items.map((title, index) => (
          <TopTenCard key={title.key} title={title} rank={index + 1} {...surroundings} />
        ))}
      />
    );
  }
  return (
    <TitledCardRail
      title={homeRowTitle(texts, row)}
      rowHeight={titleCardRailHeight}
      cards={titleCards(row.items, priority, surroundings)}
    />
  );
});

function titleCards(
  titles: readonly TmdbListItem[],
  priority: number | undefined,
  surroundings: TvRowSurroundings,
): ReactNode[] {
  // The key sits on the wrapper, since that is the element React finds in the list.
  return titles.map((title, index) => (
    <div key={title.key} className={styles.titleCard}>
      <HomeCard title={title} priority={firstOnly(index, priority)} {...surroundings} />
    </div>
  ));
}

/**
 * With a priority of 2, index 0 gives 2 and index 1 gives undefined. A row without a priority
 * gives undefined for every card.
 */
function firstOnly(index: number, priority: number | undefined): number | undefined {
  return index === 0 ? priority : undefined;
}
