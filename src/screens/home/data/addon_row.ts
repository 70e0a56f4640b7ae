import type { HomeRow } from '../../../catalog/tmdb/tmdb_titles.ts';
import type { StremioHomeCatalog } from '../../../sources/stremio/catalog/home_catalogs.ts';
import type { StremioMetaPreview } from '../../../sources/stremio/client/stremio_meta_preview.ts';

const IMDB_ID = /^tt.{4,}$/;

/** An addon's catalogue as a row of the home: the titles that the film database can find. */
export function addonRow(
  { sourceId, sourceName, catalog }: StremioHomeCatalog,
  items: readonly StremioMetaPreview[],
): HomeRow {
  const mediaType = catalog.type === 'series' ? 'tv' : 'movie';
  return {
    id: [sourceId, catalog.type, catalog.id].join('|'),
    title: [sourceName, catalog.name].filter(Boolean).join(' · '),
    items: items
      .filter(({ id, name }) => IMDB_ID.test(id) && name !== '')
      .map(({ id, name, description = '', poster, imdbRating, year }) => ({
        key: id,
        title: name,
        overview: description,
        provider: 'stremio_catalog',
        mediaType,
        posterUrl: poster,
        rating: Number(imdbRating) || undefined,
        year: year?.toString(),
        genreIds: [],
      })),
  };
}
