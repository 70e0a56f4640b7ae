import { SURE_NOTICE } from './clip_in_place.ts';
import type { StreamCandidate } from './stream_candidate.ts';

/**
 * How surely it is the wanted title: the stream that was opened, found by its number or called exactly so, chosen
 * before, or only called alike. Whatever else it has, "Up in the Air" is no "Up".
 */
export function matchRank(candidate: StreamCandidate): number {
  const { matchKind, confidence = 0, wasChosen, isItself } = candidate;
  if (isItself) return -1;
  if (matchKind === 'tmdbExact' || confidence >= 1) return 0;
  return wasChosen ? 1 : 2;
}

/** Whether it may play unasked: anything else is for people to choose. */
export function isSure(candidate: StreamCandidate): boolean {
  return matchRank(candidate) < 2;
}

/** What may play unasked comes first, and of that what shows the film at once. */
export function readinessRank(candidate: StreamCandidate): number {
  return isSure(candidate) ? Number(isLate(candidate)) : 2;
}

/** Whether it only shows a clip for now. */
function isLate(candidate: StreamCandidate): boolean {
  return candidate.offer?.mustBeFetched === true || noticeRankOf(candidate) === SURE_NOTICE;
}

/** "Login Required" takes the place of no film, whatever its addon had before or people like best. */
export function mayBeNotice(candidate: StreamCandidate): boolean {
  return noticeRankOf(candidate) > 1;
}

/** What people stayed with is no notice, whatever it says. */
function noticeRankOf({ offer, wasChosen = false }: StreamCandidate): number {
  return wasChosen ? 0 : (offer?.notice ?? 0);
}
