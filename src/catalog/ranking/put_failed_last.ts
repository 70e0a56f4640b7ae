import { speaksAlike } from '../../watch_state/played_version.ts';
import { isSure } from '../candidates/match_rank.ts';
import { StreamCandidate } from '../candidates/stream_candidate.ts';
import { type CandidateRanking, isHeardIn, wantedLanguage } from './compare_candidates.ts';
import { failedWhen } from './known_failures.ts';

/**
 * What has failed this evening comes behind all else that is surely the title. On another day it's worth a new try
 * before another language plays, but not while something else speaks like it.
 */
export function putFailedLast(
  candidates: readonly StreamCandidate[],
  ranking: CandidateRanking,
): readonly StreamCandidate[] {
  const failed = new Map(
    candidates.filter(isSure).map((one) => [one, failedWhen(one, ranking.failures)]),
  );
  if ([...failed.values()].every((when) => when === undefined)) return candidates;
  const wanted = wantedLanguage(ranking);
  const speaksLike = (one: StreamCandidate, other: StreamCandidate): boolean =>
    speaksAlike(StreamCandidate.version(one), StreamCandidate.version(other)) ||
    (isHeardIn(one, wanted) && isHeardIn(other, wanted));
  const isBetter = (one: StreamCandidate, other: StreamCandidate): boolean => {
    if (!failed.has(other)) return false;
    if (failed.get(one) === 'this evening') return failed.get(other) !== 'this evening';
    return failed.get(other) === undefined && speaksLike(one, other);
  };
  const placeFor = (one: StreamCandidate, place: number): number => {
    const when = failed.get(one);
    if (!when) return place;
    const last = candidates.findLastIndex((other) => isBetter(one, other));
    // Behind that one, and before what comes after it.
    return Math.max(place, last) + (when === 'before' ? 0.3 : 0.6);
  };
  return candidates
    .map((one, place) => ({ one, place: placeFor(one, place) }))
    .toSorted((a, b) => a.place - b.place)
    .map(({ one }) => one);
}
