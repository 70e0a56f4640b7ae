import { type IndexedEpisodeMatch, leaveOpen } from '../search_index/match_by_title.ts';
import { isAlone, isOfYear, isOther, type KnownTitle } from './known_title.ts';

/** Of two that are alike the one with the number comes first. */
const JOINED_CONFIDENCE = 0.98;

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

/** As far as their years tell. What has that of the title is no other one that tells none. */
function mayBeOne(
  other: IndexedEpisodeMatch,
  match: IndexedEpisodeMatch,
  title: KnownTitle,
): boolean {
  if (other.year === undefined) return !isOfYear(match, title);
  return match.year === undefined || match.year === other.year;
}
