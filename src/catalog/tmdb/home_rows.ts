/*
 * Turns the week's trending lists into the home screen: a hero title, a row of top titles, rows of
 * films and series, and rows by genre. The list of all titles loses its duplicates first; its
 * first ten then fill the trending row and are kept out of the film and series rows. Genre rows
 * draw on the three lists together, so they may repeat a title shown above. Rows left empty are
 * dropped at the end.
 */
import type { HomeCatalog, HomeRow, TmdbListItem } from './tmdb_titles.ts';

const TOP_COUNT = 10;
const MIN_GENRE_ITEMS = 6;
const MAX_GENRE_ITEMS = 20;
const MAX_GENRES = 10;

/** In English, like all titles of rows: screens choose what to show for a row's id. */
const TMDB_GENRE_NAMES: ReadonlyMap<number, string> = new Map([
  [28, 'Action'],
  [10759, 'Action & Adventure'],
  [12, 'Adventure'],
  [16, 'Animation'],
  [35, 'Comedy'],
  [80, 'Crime'],
  [99, 'Documentary'],
  [18, 'Drama'],
  [10751, 'Family'],
  [14, 'Fantasy'],
  [36, 'History'],
  [27, 'Horror'],
  [10762, 'Kids'],
  [10402, 'Music'],
  [9648, 'Mystery'],
  [10764, 'Reality'],
  [10749, 'Romance'],
  [878, 'Science Fiction'],
  [10765, 'Sci-Fi & Fantasy'],
  [53, 'Thriller'],
  [10752, 'War'],
  [10768, 'War & Politics'],
  [37, 'Western'],
]);

/** What is watched most this week; a title may come twice. */
export interface TrendingTitles {
  readonly all: readonly TmdbListItem[];
  readonly movies: readonly TmdbListItem[];
  readonly series: readonly TmdbListItem[];
}

export function homeCatalogOf(trending: TrendingTitles): HomeCatalog {
  const all = dedupeListItems(trending.all);
  const top = all.slice(0, TOP_COUNT);
  const rows: HomeRow[] = [
    { id: 'trending', title: 'Trending', items: top },
    { id: 'movies', title: 'Movies', items: withoutKeys(trending.movies, top) },
    { id: 'series', title: 'Series', items: withoutKeys(trending.series, top) },
    ...buildGenreRows(dedupeListItems([...all, ...trending.movies, ...trending.series])),
  ];
  // With no titles in the list of all, heroItem is undefined, though the other rows may still have
  // items.
  return { heroItem: all[0], rows: rows.filter(({ items }) => items.length > 0) };
}

/** The first item of each key. */
function dedupeListItems(items: readonly TmdbListItem[]): TmdbListItem[] {
  const first = new Map<string, TmdbListItem>();
  for (const item of items) if (!first.has(item.key)) first.set(item.key, item);
  return [...first.values()];
}

/**
 * Whole keys are compared, so "movie:7" among the shown titles does not hide "tv:7".
 */
function withoutKeys(
  items: readonly TmdbListItem[],
  shown: readonly TmdbListItem[],
): TmdbListItem[] {
  const keys = new Set(shown.map(({ key }) => key));
  return dedupeListItems(items).filter(({ key }) => !keys.has(key));
}

/** The genres with the most titles first. */
function buildGenreRows(items: readonly TmdbListItem[]): HomeRow[] {
  // A title counts in every genre of the table that it names. Of 23 dramas 20 are shown, yet the
  // order goes by 23; five thrillers make no row, and equal counts go by the lower genre id.
  return [...TMDB_GENRE_NAMES]
    .map(([id, title]) => ({
      id,
      title,
      found: items.filter((item) => item.genreIds.includes(id)),
    }))
    .filter(({ found }) => found.length >= MIN_GENRE_ITEMS)
    .toSorted((a, b) => b.found.length - a.found.length || a.id - b.id)
    .slice(0, MAX_GENRES)
    .map(({ id, title, found }) => ({
      id: `genre:${id}`,
      title,
      items: found.slice(0, MAX_GENRE_ITEMS),
    }));
}
