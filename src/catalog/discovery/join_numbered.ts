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
      !others.some((other) => areOfOneYear(other, match)) && (await isAlone(match, title));
    if (!isTitle) return leaveOpen([match], () => true)[0]!;
    return { ...match, matchKind: 'tmdbExact', confidence: JOINED_CONFIDENCE };
  });
  return [...numbered, ...(await Promise.all(joined))];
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

/** As far as they tell. */
function areOfOneYear({ year: one }: IndexedEpisodeMatch, { year: other }: IndexedEpisodeMatch) {
  return one === undefined || other === undefined || one === other;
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
