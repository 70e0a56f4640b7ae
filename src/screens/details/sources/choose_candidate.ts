/*
 * Compares a picked stream with what the ranking recommends, and stores the streams that were not
 * picked. The first function reads the current search, ranking and earlier choice and changes
 * nothing; the second writes to the shared stream candidates, which has to happen before playback
 * starts.
 */
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import type { ChosenStream } from '../../../catalog/ranking/chosen_stream.ts';
import {
  candidateRankingProvider,
  rankStreamCandidates,
} from '../../../catalog/ranking/rank_stream_candidates.ts';
import { streamCandidatesProvider } from '../../../catalog/ranking/stream_candidates.ts';
import type { AsyncProvider, Reader } from '../../../platform/providers/providers.ts';

interface OfferedStreams {
  readonly candidates: AsyncProvider<TitleStreamCandidates>;
  readonly chosen: AsyncProvider<ChosenStream>;
}

/** Whether who takes this stream wants another one than Play would start. */
export function isOwnChoice(
  providers: Reader,
  { candidates, chosen }: OfferedStreams,
  taken: StreamCandidate,
): boolean {
  const offered = providers.read(candidates).value?.candidates ?? [];
  const ranking = providers.read(candidateRankingProvider);
  const before = providers.read(chosen).value;
  const { recommended } = rankStreamCandidates(offered, ranking, before);
  // Compared by id. Where nothing is recommended, any stream counts as an own choice, because Play
  // would have started none.
  return recommended?.id !== taken.id;
}

/** Leaves the other streams to "Try another source", before the chosen one plays. */
export function rememberOtherCandidates(
  providers: Reader,
  offered: readonly StreamCandidate[],
  chosen: StreamCandidate,
): void {
  const streams = providers.read(streamCandidatesProvider.notifier);
  // The list has to be ranked, best first. The best is recognised as the same object and not by
  // id, so the chosen stream must come from this very list; a copy would be handled as a
  // deliberate choice. An empty list takes that path too.
  const [best, ...others] = offered;
  if (chosen === best) streams.set(others, chosen);
  else streams.choose(offered, chosen);
}
