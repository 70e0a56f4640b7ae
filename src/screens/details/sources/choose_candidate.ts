import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { streamCandidatesProvider } from '../../../catalog/candidates/stream_candidates.ts';
import type { Reader } from '../../../platform/providers/providers.ts';

/** Leaves the other streams to "Try another source", before the chosen one plays. */
export function rememberOtherCandidates(
  providers: Reader,
  offered: readonly StreamCandidate[],
  chosen: StreamCandidate,
): void {
  const others = offered.filter((candidate) => candidate !== chosen);
  providers.read(streamCandidatesProvider.notifier).set(others, chosen);
}
