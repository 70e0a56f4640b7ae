import type { SearchIndexEntry } from '../../../sources/offer/search_index_entry.ts';
import {
  IMDB_ID_CLAUSE,
  type SearchIndexRepository,
  TMDB_ID_CLAUSE,
} from '../search_index_repository.ts';
import { bestTitleMatch, cutVariants, EQUAL, titleVariants } from '../title_match.ts';
import { WantedNames } from '../wanted_names.ts';

const MAX_ROWS_BY_TITLE = 64;
const MAX_RANKED_ROWS = 3;

export interface WantedSeries {
  readonly title: string;
  readonly alternativeTitles: readonly string[];
  readonly tmdbId?: string;
  readonly imdbId?: string;
}

/** What a source has of a series: what carries its number, else what is called most like it. */
export async function seriesRowsOf(
  index: SearchIndexRepository,
  sourceId: string,
  { title, alternativeTitles, tmdbId, imdbId }: WantedSeries,
): Promise<readonly SearchIndexEntry[]> {
  for (const [clause, id] of [
    [TMDB_ID_CLAUSE, tmdbId],
    [IMDB_ID_CLAUSE, imdbId],
  ] as const) {
    const rows = id ? await index.titlesById('series', clause, id, [sourceId]) : [];
    if (rows.length > 0) return rows;
  }
  const variants = titleVariants(title, alternativeTitles);
  if (variants.length === 0) return [];
  const rows = await index.searchTitles('series', variants, [sourceId], {
    names: cutVariants([title, ...alternativeTitles]),
    limit: MAX_ROWS_BY_TITLE,
  });
  const names = new WantedNames({ title, alternativeTitles }, true);
  const scoreOf = ({ title: written, searchTextNormalized }: SearchIndexEntry): number =>
    names.fitOf(written) ? EQUAL : bestTitleMatch([searchTextNormalized], variants).score;
  return rows
    .map((row) => ({ row, score: scoreOf(row) }))
    .filter(({ score }) => score >= 1)
    .toSorted((a, b) => b.score - a.score)
    .slice(0, MAX_RANKED_ROWS)
    .map(({ row }) => row);
}
