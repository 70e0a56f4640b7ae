import type { SearchIndexEntry } from '../../../sources/offer/search_index_entry.ts';
import { isMostlyHeard } from '../../../titles/language/dubbed_languages.ts';
import { looseName } from '../../../titles/names/comparable_name.ts';
import { type VersionLanguage, versionLanguage } from '../../../titles/names/version_language.ts';
import {
  IMDB_ID_CLAUSE,
  type SearchIndexRepository,
  TMDB_ID_CLAUSE,
} from '../search_index_repository.ts';
import { findSourceHabits, type HabitOf } from '../source_habits.ts';
import { bestTitleMatch, cutVariants, EQUAL, titleVariants } from '../title_match.ts';
import { WantedNames } from '../wanted_names.ts';

const MAX_ROWS_BY_TITLE = 128;
/** Of those that may be the series. */
const MAX_LIKELY_ROWS = 3;

export interface WantedSeries {
  readonly title: string;
  readonly alternativeTitles: readonly string[];
  readonly releaseYear?: number;
  readonly tmdbId?: string;
  readonly imdbId?: string;
}

interface SeriesRows {
  /** What carries its number comes first, then what is surely called so. */
  readonly sure: readonly SearchIndexEntry[];
  /** Where there is neither, or few, what is called most like it. */
  readonly likely: readonly SearchIndexEntry[];
}

/** What a source has of a series, once for each language. */
export async function seriesRowsOf(
  index: SearchIndexRepository,
  sourceId: string,
  series: WantedSeries,
): Promise<SeriesRows> {
  const { title, alternativeTitles } = series;
  const numbered = await numberedRowsOf(index, sourceId, series);
  const variants = titleVariants(title, alternativeTitles);
  const called = await index.searchTitles('series', variants, [sourceId], {
    names: cutVariants([title, ...alternativeTitles]),
    limit: MAX_ROWS_BY_TITLE,
  });
  const names = new WantedNames(series, true);
  const fitsIn = (habitOf: HabitOf) =>
    called.map((row) => names.fitOf(row.title, row.releaseYear, (word) => habitOf(sourceId, word)));
  const fits = fitsIn(await findSourceHabits(index, fitsIn));
  const sure = called.filter((_, place) => fits[place]?.isSure);
  if (numbered.length > 0) {
    const unnumbered = sure.filter(({ tmdbId, imdbId }) => !tmdbId && !imdbId);
    return { sure: [...numbered, ...unnumbered], likely: [] };
  }
  const scoreOf = ({ searchTextNormalized }: SearchIndexEntry, place: number): number =>
    fits[place] ? EQUAL : bestTitleMatch([searchTextNormalized], variants).score;
  const likely = called
    .map((row, place) => ({ row, score: scoreOf(row, place) }))
    .filter(({ row, score }) => score >= 1 && !sure.includes(row))
    .toSorted((a, b) => b.score - a.score)
    .map(({ row }) => row);
  return { sure, likely: likely.slice(0, Math.max(0, MAX_LIKELY_ROWS - sure.length)) };
}

async function numberedRowsOf(
  index: SearchIndexRepository,
  sourceId: string,
  { tmdbId, imdbId }: WantedSeries,
): Promise<readonly SearchIndexEntry[]> {
  for (const [clause, id] of [
    [TMDB_ID_CLAUSE, tmdbId],
    [IMDB_ID_CLAUSE, imdbId],
  ] as const) {
    const rows = id ? await index.titlesById('series', clause, id, [sourceId]) : [];
    if (rows.length > 0) return rows;
  }
  return [];
}

/** Those in this language, or else those that may be. The first row tells whether the others may be another series. */
export function rowsInLanguage(
  rows: readonly SearchIndexEntry[],
  series: WantedSeries,
  language: string,
): readonly SearchIndexEntry[] {
  const told = languagesOf(rows, series);
  const spoken = told.filter(({ languages, multi }) => multi || languages.has(language));
  const maybe = told.filter(({ signal }) => signal === 'neutral');
  // Beside "Dexter VOSTFR" the one that tells nothing is likely dubbed.
  const isEnough = rowsHeardIn(rows, series, language).length > 0;
  const found = isEnough ? spoken : [...spoken, ...maybe];
  if (found.length === 0) return rows;
  return [...new Set([...rows.slice(0, 1), ...found.map(({ row }) => row)])];
}

/** Those that tell to be in this language, unless it's only read where most viewers would rather hear it. */
export function rowsHeardIn(
  rows: readonly SearchIndexEntry[],
  series: WantedSeries,
  language: string,
): readonly SearchIndexEntry[] {
  return languagesOf(rows, series)
    .filter(({ languages, multi }) => multi || languages.has(language))
    .filter(({ isSubtitled }) => !isSubtitled || !isMostlyHeard(language))
    .map(({ row }) => row);
}

function languagesOf(
  rows: readonly SearchIndexEntry[],
  { title, alternativeTitles }: WantedSeries,
): (VersionLanguage & { readonly row: SearchIndexEntry })[] {
  const names = [title, ...alternativeTitles];
  return rows.map((row) => ({ row, ...languageOf(row, names) }));
}

/** "Dexter VF" is in French, whatever its category tells. */
function languageOf(row: SearchIndexEntry, names: readonly string[]): VersionLanguage {
  const { title, groupTitle: group, languageCodes, languageMulti: multi, languageSignal } = row;
  const own = looseName(row.normalizedTitle);
  const name = names.find((one) => own.startsWith(looseName(one))) ?? '';
  const known = { languages: languageCodes, multi, signal: languageSignal };
  return versionLanguage({ title, group }, name, known);
}
