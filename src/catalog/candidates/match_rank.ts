import type { StreamCandidate } from './stream_candidate.ts';

/**
 * How surely it is the wanted title: found by its number, called exactly so, chosen before, or only called
 * alike. Whatever else it has, "Up in the Air" is no "Up".
 */
export function matchRank({ matchKind, confidence = 0, wasChosen }: StreamCandidate): number {
  if (matchKind === 'tmdbExact') return 0;
  if (confidence >= 1) return 1;
  return wasChosen ? 2 : 3;
}

/** Whether it may play unasked: anything else is for people to choose. */
export function isSure(candidate: StreamCandidate): boolean {
  return matchRank(candidate) < 3;
}
