import type { HomeCatalog, TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';

const MAX_HERO_ITEMS = 5;

/** The titles that the top of the home shows in turn. */
export function heroItemsOf({ heroItem, rows }: HomeCatalog): readonly TmdbListItem[] {
  const trending = rows.filter(({ id }) => id === 'trending').flatMap(({ items }) => items);
  if (trending.length > 0) return trending.slice(0, MAX_HERO_ITEMS);
  return heroItem ? [heroItem] : [];
}
