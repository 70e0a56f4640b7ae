import { normalizeTitle } from '../../titles/names/normalize_title.ts';
import { isSeenIn } from '../../titles/names/release_year.ts';
import type { IndexedEpisodeMatch } from '../search_index/match_by_title.ts';
import type { Namesakes } from './namesakes.ts';

export interface KnownTitle {
  readonly title: string;
  readonly otherTitles: readonly string[];
  readonly tmdbId?: string;
  readonly imdbId?: string;
  readonly releaseYear?: number;
  /** Others of one of its names; none while nobody has waited for them. Asked for only where it matters. */
  readonly namesakes?: (name: string) => Promise<Namesakes | undefined>;
}

/** Another title of the same name. */
export function isOther(
  { entry, confidence, year }: IndexedEpisodeMatch,
  { tmdbId, imdbId, releaseYear }: KnownTitle,
): boolean {
  if (year !== undefined && releaseYear !== undefined && !isSeenIn(year, releaseYear)) return true;
  const differs = (own?: string, wanted?: string): boolean =>
    Boolean(own && wanted) && own !== wanted;
  return confidence === 1 && (differs(entry.tmdbId, tmdbId) || differs(entry.imdbId, imdbId));
}

/** It tells the very year of the title. */
export function isOfYear({ year }: IndexedEpisodeMatch, { releaseYear }: KnownTitle): boolean {
  return year !== undefined && year === releaseYear;
}

/**
 * Whether no other title of that name came out then: of what tells no year, whether there is none at all. It's `untold`
 * where the film database was asked and didn't tell.
 */
export async function isAlone(
  { year, matchedTitle = '' }: IndexedEpisodeMatch,
  { title, otherTitles, releaseYear, namesakes }: KnownTitle,
  untold = false,
): Promise<boolean> {
  if (year !== undefined && year === releaseYear) return true;
  const name = [title, ...otherTitles].find((one) => normalizeTitle(one) === matchedTitle);
  const others = await namesakes?.(name ?? matchedTitle);
  if (!others?.areKnown) return others !== undefined && untold;
  return year === undefined ? others.years.size === 0 : !others.years.has(year);
}
