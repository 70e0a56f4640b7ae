import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { normalizeTitle, titleReadings } from '../../titles/names/normalize_title.ts';
import { parseReleaseYear } from '../../titles/names/release_year.ts';
import type { HabitOf } from './source_habits.ts';
import { bestTitleMatch, EQUAL, titleSimilarity, titleVariants } from './title_match.ts';
import { WantedNames } from './wanted_names.ts';

export const PlaybackMatchKind = enumeration('PlaybackMatchKind', ['tmdbExact', 'titleFallback']);
export type PlaybackMatchKind = ValueOf<typeof PlaybackMatchKind>;

/** Of those that are only called alike. Which of the others plays depends on their languages. */
const MAX_ALIKE = 24;
/** Called so, but maybe another title. */
const UNSURE = (EQUAL - 1) / EQUAL;

/** An episode or film of a source that may be the wanted one. */
export interface IndexedEpisodeMatch {
  readonly entry: SearchIndexEntry;
  readonly matchKind: PlaybackMatchKind;
  /** It is the very entry that was opened. */
  readonly isItself?: boolean;
  /** From 0 to 1. */
  readonly confidence: number;
  /** What it was found under. */
  readonly matchedTitle?: string;
  /** When it came out, if it is called like the title. */
  readonly year?: number;
}

export interface WantedFilm {
  readonly title: string;
  readonly alternativeTitles: readonly string[];
  readonly releaseYear?: number;
}

export interface WantedEpisode extends WantedFilm {
  /** `title` is that of the series. */
  readonly episodeTitle?: string;
}

/** The episodes whose series is called like the wanted one, the surest first. */
export function matchEpisodesByTitle(
  entries: readonly SearchIndexEntry[],
  wanted: WantedEpisode,
  habitOf: HabitOf = () => 'none',
): IndexedEpisodeMatch[] {
  const episodeTitle = normalizeTitle(wanted.episodeTitle ?? '');
  const reading: Reading = {
    names: new WantedNames(wanted, true),
    nameOf: (entry) => entry.normalizedSeriesTitle ?? entry.normalizedTitle,
    writtenName: (entry) => entry.seriesTitle,
    yearOf: yearOfSeries,
    bonus: (entry) => Math.trunc(titleSimilarity(entry.normalizedTitle, episodeTitle) / 2),
  };
  return matchByTitle(entries, wanted, reading, habitOf);
}

/** The films that are called like the wanted one, the surest first. */
export function matchMoviesByTitle(
  entries: readonly SearchIndexEntry[],
  wanted: WantedFilm,
  habitOf: HabitOf = () => 'none',
): IndexedEpisodeMatch[] {
  const reading: Reading = {
    names: new WantedNames(wanted),
    nameOf: ({ normalizedTitle }) => normalizedTitle,
    writtenName: ({ title }) => title,
    yearOf: ({ releaseYear }) => releaseYear,
    bonus: () => 0,
  };
  return matchByTitle(entries, wanted, reading, habitOf);
}

/** Panels tell when a series began, playlists when an episode came out, which may be years later. */
function yearOfSeries(entry: SearchIndexEntry): number | undefined {
  const { seriesTitle, episodeId, releaseYear } = entry;
  const isOfSeries = seriesTitle === undefined || episodeId !== undefined;
  return parseReleaseYear(seriesTitle ?? '') ?? (isOfSeries ? releaseYear : undefined);
}

interface Reading {
  readonly names: WantedNames;
  readonly nameOf: (entry: SearchIndexEntry) => string;
  /** As the source writes it. */
  readonly writtenName: (entry: SearchIndexEntry) => string | undefined;
  readonly yearOf: (entry: SearchIndexEntry) => number | undefined;
  readonly bonus: (entry: SearchIndexEntry) => number;
}

function matchByTitle(
  entries: readonly SearchIndexEntry[],
  wanted: WantedFilm,
  { names, nameOf, writtenName, yearOf, bonus }: Reading,
  habitOf: HabitOf,
): IndexedEpisodeMatch[] {
  const variants = titleVariants(wanted.title, wanted.alternativeTitles);
  const fits = entries.map((entry) =>
    names.fitOf(writtenName(entry) ?? nameOf(entry), yearOf(entry), (word) =>
      habitOf(entry.sourceId, word),
    ),
  );
  const hasPlain = fits.some((fit) => fit?.isSure && fit.doubt === 'none');
  const matches = entries.flatMap((entry, place): IndexedEpisodeMatch[] => {
    const name = nameOf(entry);
    const written = writtenName(entry) ?? name;
    const fit = fits[place];
    const { score, variant } = fit
      ? { score: EQUAL, variant: fit.name }
      : bestTitleMatch([name, ...titleReadings(written)], variants);
    if (score < 1) return [];
    const year = fit ? fit.year : yearOf(entry);
    const total = score + bonus(entry) + names.yearScore(year);
    // An equal episode title or year makes no other name surely the right one.
    const isSure = fit?.isSure && !(hasPlain && fit.doubt === 'much');
    const most = isSure ? 1 : UNSURE;
    const confidence = Math.min(Math.max(total, 0) / EQUAL, most);
    const match = { entry, confidence, matchedTitle: variant, year: fit?.year };
    return [{ ...match, matchKind: 'titleFallback' }];
  });
  return matches
    .toSorted((a, b) => b.confidence - a.confidence)
    .filter(({ confidence }, place) => confidence === 1 || place < MAX_ALIKE);
}

/**
 * Judges matches by what their sources have besides: one that has "Drishyam 2" of 2021 and of 2022 has two films,
 * and one without a year may be either.
 */
export function tellApartByYear(
  matches: readonly IndexedEpisodeMatch[],
  releaseYear: number | undefined,
): IndexedEpisodeMatch[] {
  return leaveOpen(matches, ({ entry: { sourceId, mediaKind }, year }) => {
    // Only some episodes are listed with the year of their series.
    if (year === releaseYear || (year === undefined && mediaKind !== 'movie')) return false;
    const own = matches.filter(({ entry }) => entry.sourceId === sourceId);
    const years = new Set(own.flatMap((one) => one.year ?? []));
    return years.size > 1 && years.has(releaseYear ?? 0);
  });
}

/** The matches, of which these may be another title. */
export function leaveOpen(
  matches: readonly IndexedEpisodeMatch[],
  mayBeOther: (match: IndexedEpisodeMatch) => boolean,
): IndexedEpisodeMatch[] {
  return matches
    .map((match) =>
      match.confidence === 1 && mayBeOther(match) ? { ...match, confidence: UNSURE } : match,
    )
    .toSorted((a, b) => b.confidence - a.confidence);
}
