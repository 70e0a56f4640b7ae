import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { stripFileWords } from '../../titles/names/file_words.ts';
import { normalizeTitle, titleReadings } from '../../titles/names/normalize_title.ts';
import { isSeenIn, parseReleaseYear } from '../../titles/names/release_year.ts';
import { titleDistinctions } from '../../titles/names/title_distinctions.ts';
import { bestTitleMatch, EQUAL, titleSimilarity, titleVariants } from './title_match.ts';

export const PlaybackMatchKind = enumeration('PlaybackMatchKind', ['tmdbExact', 'titleFallback']);
export type PlaybackMatchKind = ValueOf<typeof PlaybackMatchKind>;

const YEAR_WEIGHT = 150;
const MAX_MATCHES = 24;

/** An episode or film of a source that may be the wanted one. */
export interface IndexedEpisodeMatch {
  readonly entry: SearchIndexEntry;
  readonly matchKind: PlaybackMatchKind;
  /** From 0 to 1. */
  readonly confidence: number;
  /** What it was found under. */
  readonly matchedTitle?: string;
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
): IndexedEpisodeMatch[] {
  const episodeTitle = normalizeTitle(wanted.episodeTitle ?? '');
  return matchByTitle(entries, wanted, {
    nameOf: (entry) => entry.normalizedSeriesTitle ?? entry.normalizedTitle,
    writtenName: (entry) => entry.seriesTitle,
    // Years later episodes are still of the series that began then.
    yearOf: ({ seriesTitle, releaseYear }) =>
      seriesTitle === undefined ? releaseYear : parseReleaseYear(seriesTitle),
    bonus: (entry) => Math.trunc(titleSimilarity(entry.normalizedTitle, episodeTitle) / 2),
  });
}

/** The films that are called like the wanted one, the surest first. */
export function matchMoviesByTitle(
  entries: readonly SearchIndexEntry[],
  wanted: WantedFilm,
): IndexedEpisodeMatch[] {
  return matchByTitle(entries, wanted, {
    nameOf: ({ normalizedTitle }) => normalizedTitle,
    writtenName: ({ title }) => title,
    yearOf: ({ releaseYear }) => releaseYear,
    bonus: () => 0,
  });
}

interface Reading {
  readonly nameOf: (entry: SearchIndexEntry) => string;
  /** As the source writes it. */
  readonly writtenName: (entry: SearchIndexEntry) => string | undefined;
  readonly yearOf: (entry: SearchIndexEntry) => number | undefined;
  readonly bonus: (entry: SearchIndexEntry) => number;
}

function matchByTitle(
  entries: readonly SearchIndexEntry[],
  wanted: WantedFilm,
  { nameOf, writtenName, yearOf, bonus }: Reading,
): IndexedEpisodeMatch[] {
  const variants = titleVariants(wanted.title, wanted.alternativeTitles);
  const yearInTitle = parseReleaseYear(wanted.title);
  const matches = entries.flatMap((entry): IndexedEpisodeMatch[] => {
    const name = nameOf(entry);
    const written = writtenName(entry) ?? name;
    const bareName = normalizeTitle(stripFileWords(written));
    const { score, variant } = variants.includes(bareName)
      ? { score: EQUAL, variant: bareName }
      : bestTitleMatch(name, variants);
    if (score < 1) return [];
    const years = yearScore(yearInTitle, wanted.releaseYear, yearOf(entry));
    const total = score + bonus(entry) + years;
    // An equal episode title or year makes no other name surely the right one.
    const isSame = score === EQUAL && years >= 0 && isSameWork(wanted, variant, written);
    const most = isSame ? EQUAL : EQUAL - 1;
    const confidence = Math.min(Math.max(total, 0), most) / EQUAL;
    return [{ entry, matchKind: 'titleFallback', confidence, matchedTitle: variant }];
  });
  return matches.toSorted((a, b) => b.confidence - a.confidence).slice(0, MAX_MATCHES);
}

/** Whether an entry that has one of the wanted names also has what tells that name from others like it. */
function isSameWork(wanted: WantedFilm, variant: string | undefined, written: string): boolean {
  const { title, alternativeTitles, releaseYear } = wanted;
  const isMeant = (name: string): boolean => titleVariants(name).some((form) => form === variant);
  const name = [title, ...alternativeTitles].find(isMeant) ?? title;
  return (
    hasWholeName(written, name) &&
    titleDistinctions(name, releaseYear) === titleDistinctions(written, releaseYear)
  );
}

/** "CSI: Miami" is found as "miami" too, since sources begin titles with tags like that; but so is "Miami". */
function hasWholeName(written: string, name: string): boolean {
  const [, whole] = titleReadings(name);
  return whole === undefined || titleReadings(written).some((reading) => reading.startsWith(whole));
}

function yearScore(
  inTitle: number | undefined,
  released: number | undefined,
  year: number | undefined,
): number {
  if (year === undefined) return 0;
  if (year === inTitle) return YEAR_WEIGHT;
  if (released !== undefined && isSeenIn(year, released)) return 0;
  return inTitle === undefined && released === undefined ? 0 : -YEAR_WEIGHT;
}
