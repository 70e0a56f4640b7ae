import { isSure, readinessRank } from '../candidates/match_rank.ts';
import type { StreamCandidate } from '../candidates/stream_candidate.ts';
import { type CandidateRanking, isHeardIn, wantedLanguage } from './compare_candidates.ts';
import { failsAgain } from './known_failures.ts';
import { speechOf } from './speech_of.ts';

/**
 * What will surely fail comes behind all else that is surely the title. What may fail is worth a try before another
 * language plays or an addon must fetch something, but not while something else speaks like it.
 */
export function putFailedLast(
  candidates: readonly StreamCandidate[],
  ranking: CandidateRanking,
): readonly StreamCandidate[] {
  const failed = new Map(
    candidates.filter(isSure).map((one) => [one, failsAgain(one, ranking.failures)]),
  );
  if ([...failed.values()].every((chance) => chance === undefined)) return candidates;
  const wanted = wantedLanguage(ranking);
  const speaksLike = (one: StreamCandidate, other: StreamCandidate): boolean =>
    speechOf(one) === speechOf(other) || (isHeardIn(one, wanted) && isHeardIn(other, wanted));
  const isBetter = (one: StreamCandidate, other: StreamCandidate): boolean => {
    if (!failed.has(other)) return false;
    if (failed.get(one) === 'surely') return failed.get(other) !== 'surely';
    const isReady = readinessRank(other) <= readinessRank(one);
    return failed.get(other) === undefined && isReady && speaksLike(one, other);
  };
  const placeFor = (one: StreamCandidate, place: number): number => {
    const chance = failed.get(one);
    if (!chance) return place;
    const last = candidates.findLastIndex((other) => isBetter(one, other));
    // Behind that one, and before what comes after it.
    return Math.max(place, last) + (chance === 'likely' ? 0.3 : 0.6);
  };
  return candidates
    .map((one, place) => ({ one, place: placeFor(one, place) }))
    .toSorted((a, b) => a.place - b.place)
    .map(({ one }) => one);
}
