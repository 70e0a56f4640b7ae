import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import { isSeenIn } from '../../titles/names/release_year.ts';
import { type IndexedEpisodeMatch, leaveOpen } from '../search_index/match_by_title.ts';
import { type Namesakes, UNKNOWN_NAMESAKES } from './namesakes.ts';

/** Of two that are alike the one with the number comes first. */
const JOINED_CONFIDENCE = 0.98;

export interface KnownTitle {
  readonly title: string;
  readonly otherTitles: readonly string[];
  readonly tmdbId?: string;
  readonly imdbId?: string;
  readonly releaseYear?: number;
  /** Others of one of its names; none while nobody has waited for them. Asked for only where it matters. */
  readonly namesakes?: (name: string) => Promise<Namesakes | undefined>;
}

/**
 * Sources number some versions of a title only. What is surely called so joins those with the number and ranks with
 * them, unless it may be another title of that name.
 */
export async function joinNumbered(
  numbered: readonly IndexedEpisodeMatch[],
  called: readonly IndexedEpisodeMatch[],
  title: KnownTitle,
): Promise<IndexedEpisodeMatch[]> {
  const ids = new Set(numbered.map(({ entry }) => entry.id));
  const rest = called.filter(({ entry }) => !ids.has(entry.id));
  const others = rest.filter((match) => isOther(match, title));
  const joining = rest.filter((match) => match.confidence === 1 && !others.includes(match));
  const joined = joining.map(async (match): Promise<IndexedEpisodeMatch> => {
    const isTitle =
      !others.some((other) => mayBeOne(other, match, title)) && (await isAlone(match, title));
    if (!isTitle) return leaveOpen([match], () => true)[0]!;
    return { ...match, matchKind: 'tmdbExact', confidence: JOINED_CONFIDENCE };
  });
  return [...numbered, ...(await Promise.all(joined))];
}

/**
 * Where a source has another title of that name, its entries without a year may be that one, and so may what has another
 * title's number: numbers may be wrong, so the film database decides.
 */
export async function doubtNamesakes(
  matches: readonly IndexedEpisodeMatch[],
  listed: readonly IndexedEpisodeMatch[],
  title: KnownTitle,
): Promise<IndexedEpisodeMatch[]> {
  const others = listed.filter((match) => isOther(match, title));
  const sourceIds = new Set(others.map(({ entry }) => entry.sourceId));
  const mayBeOther = async (match: IndexedEpisodeMatch): Promise<boolean> => {
    if (match.confidence < 1 || isOfYear(match, title)) return false;
    const { sourceId, mediaKind, episodeId } = match.entry;
    // Playlists give the year with some episodes only.
    const isUntold = match.year === undefined && (mediaKind === 'movie' || episodeId !== undefined);
    const isDoubtful = isOther(match, title) || (isUntold && sourceIds.has(sourceId));
    return isDoubtful && !(await isAlone(match, title));
  };
  const answers = await Promise.all(matches.map(mayBeOther));
  const doubtful = new Set(matches.filter((_, place) => answers[place]));
  return leaveOpen(matches, (match) => doubtful.has(match));
}

/** Another title of the same name. */
function isOther(
  { entry, confidence, year }: IndexedEpisodeMatch,
  { tmdbId, imdbId, releaseYear }: KnownTitle,
): boolean {
  if (year !== undefined && releaseYear !== undefined && !isSeenIn(year, releaseYear)) return true;
  const differs = (own?: string, wanted?: string): boolean =>
    Boolean(own && wanted) && own !== wanted;
  return confidence === 1 && (differs(entry.tmdbId, tmdbId) || differs(entry.imdbId, imdbId));
}

/** As far as their years tell. What has that of the title is no other one that tells none. */
function mayBeOne(
  other: IndexedEpisodeMatch,
  match: IndexedEpisodeMatch,
  title: KnownTitle,
): boolean {
  if (other.year === undefined) return !isOfYear(match, title);
  return match.year === undefined || match.year === other.year;
}

/** It tells the very year of the title. */
export function isOfYear({ year }: IndexedEpisodeMatch, { releaseYear }: KnownTitle): boolean {
  return year !== undefined && year === releaseYear;
}

/** Whether no other title of that name came out then: of what tells no year, whether there is none at all. */
async function isAlone(
  { year, matchedTitle = '' }: IndexedEpisodeMatch,
  { title, otherTitles, releaseYear, namesakes }: KnownTitle,
): Promise<boolean> {
  if (year !== undefined && year === releaseYear) return true;
  const name = [title, ...otherTitles].find((one) => normalizeTitle(one) === matchedTitle);
  const { years, areKnown } = (await namesakes?.(name ?? matchedTitle)) ?? UNKNOWN_NAMESAKES;
  return areKnown && (year === undefined ? years.size === 0 : !years.has(year));
}
