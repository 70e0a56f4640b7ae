import type { HomeRow, TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';

const LEAST = 4;
const MOST = 20;

type Title = Pick<TmdbListItem, 'key' | 'genreIds'>;

/** Titles of the home that share genres with one, those that share most first; few are none. */
export function similarTitles(
  rows: readonly HomeRow[],
  { key, genreIds }: Title,
): readonly TmdbListItem[] {
  const titles = new Map(rows.flatMap(({ items }) => items).map((item) => [item.key, item]));
  const alike = [...titles.values()]
    .filter((item) => item.key !== key)
    .map((item) => ({ item, shared: item.genreIds.filter((id) => genreIds.includes(id)).length }))
    .filter(({ shared }) => shared > 0)
    .toSorted((a, b) => b.shared - a.shared);
  return alike.length < LEAST ? [] : alike.slice(0, MOST).map(({ item }) => item);
}
