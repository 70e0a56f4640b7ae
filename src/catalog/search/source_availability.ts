import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import type { TmdbListItem } from '../tmdb/tmdb_titles.ts';

/** What a search found, best match first, and what of it the user's own sources have. */
export interface SourceAvailability {
  readonly movies: readonly ScoredSearchItem[];
  readonly series: readonly ScoredSearchItem[];
  /** Nothing has all the words that were typed; these have some of them. */
  readonly areGuesses?: boolean;
}

export interface ScoredSearchItem {
  readonly item: TmdbListItem;
  /** How many entries the sources have of it. */
  readonly localCount: number;
  readonly languageCodes: ReadonlySet<string>;
  readonly multiLanguage: boolean;
  /** By which a title is known while only the sources have told of it. */
  readonly entryIds: readonly string[];
  /** The entry to play or open. */
  readonly pickedEntry?: SearchIndexEntry;
}

export const SourceAvailability = {
  empty: { movies: [], series: [] } satisfies SourceAvailability,

  isEmpty({ movies, series }: SourceAvailability): boolean {
    return movies.length + series.length === 0;
  },
};
