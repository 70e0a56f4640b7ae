/*
 * Turns the catalogs of addons into poster rows. The section calls the builder with a catalog and
 * its items; the builder makes a home row of them and wraps it so that the focus holds still while
 * rows come in.
 */
import type { HomeRow } from '../../../catalog/tmdb/tmdb_titles.ts';
import { CardImageSlot } from '../../../orvy_design/cards/card_image_slot.tsx';
import { TvPosterRail } from '../../../orvy_design/rails/tv_poster_rail.tsx';
import {
  type RailBuilder,
  StremioCatalogsSection,
} from '../../../sources/stremio/catalog/stremio_catalogs_section.tsx';
import { addonRow } from '../data/addon_row.ts';
import { StillFocus, type StillFocusProps } from './still_focus.tsx';
import type { TvRowSurroundings } from './tv_home_rows.tsx';

export interface TvAddonRowsProps extends TvRowSurroundings {
  /** What scrolls the rows. */
  readonly scroller: StillFocusProps['scroller'];
}

/** What the user's addons offer. Each row comes by itself, maybe above the one with the focus. */
export function TvAddonRows({ scroller, ...surroundings }: TvAddonRowsProps) {
  // The wrapper measures updates, not its own first mount. It therefore sits outside the row,
  // which draws nothing while it is empty: when items arrive later, the wrapper is already there
  // and makes up for the added height.
  const rail: RailBuilder = (catalog, items) => (
    <StillFocus scroller={scroller}>
      <AddonRow {...surroundings} row={addonRow(catalog, items)} />
    </StillFocus>
  );
  return <StremioCatalogsSection surface="tv" rail={rail} />;
}

/**
 * The focus only colours the page here; nothing is warmed up.
 */
function AddonRow({ row, actions, focusedTitle }: TvRowSurroundings & { readonly row: HomeRow }) {
  if (row.items.length === 0) return null;
  return (
    <TvPosterRail
      title={row.title}
      // Many addons call their films and their series alike.
      listKey={row.id}
      cards={row.items.map((item) => (
        <CardImageSlot
          key={item.key}
          title={item.title}
          posterUrl={item.posterUrl}
          rating={item.rating}
          year={item.year}
          onTap={() => actions.openTitle(item)}
          onFocusChange={(hasFocus) => hasFocus && focusedTitle.color(item)}
        />
      ))}
    />
  );
}
