import type { HomeRow } from '../../../catalog/tmdb/tmdb_titles.ts';
import { CardImageSlot } from '../../../orvy_design/cards/card_image_slot.tsx';
import { TvPosterRail } from '../../../orvy_design/rails/tv_poster_rail.tsx';
import {
  type RailBuilder,
  StremioCatalogsSection,
} from '../../../sources/stremio/catalog/stremio_catalogs_section.tsx';
import { addonRow } from '../data/addon_row.ts';
import type { TvRowSurroundings } from './tv_home_rows.tsx';

/** What the user's addons offer. */
export function TvAddonRows(surroundings: TvRowSurroundings) {
  const rail: RailBuilder = (catalog, items) => (
    <AddonRow {...surroundings} row={addonRow(catalog, items)} />
  );
  return <StremioCatalogsSection surface="tv" rail={rail} />;
}

function AddonRow({ row, actions, focusedTitle }: TvRowSurroundings & { readonly row: HomeRow }) {
  if (row.items.length === 0) return null;
  return (
    <TvPosterRail
      title={row.title}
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
