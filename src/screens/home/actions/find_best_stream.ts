import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { awaitCompleteCandidates } from '../../../catalog/discovery/await_complete_candidates.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import {
  candidateRankingProvider,
  rankStreamCandidates,
} from '../../../catalog/ranking/rank_stream_candidates.ts';
import { reportHandledError } from '../../../core/reporting/report_handled_error.ts';
import type { AsyncProvider, Reader } from '../../../platform/providers/providers.ts';

const PATIENCE_MS = 8000;

interface BestStream {
  readonly candidate?: StreamCandidate;
  /** It could not even be looked for. */
  readonly hasFailed: boolean;
}

/** The stream to play without asking; within some seconds, or the best that was found by then. */
export async function findBestStream(
  providers: Reader,
  streams: AsyncProvider<TitleStreamCandidates>,
  { kind, message }: { readonly kind: string; readonly message: string },
): Promise<BestStream> {
  try {
    const found = await awaitCompleteCandidates(providers, streams, PATIENCE_MS);
    const { hasError, error } = providers.read(streams);
    if (!found && hasError) throw error;
    const candidates = found?.groups.flatMap((group) => group.candidates) ?? [];
    const ranking = providers.read(candidateRankingProvider);
    return { candidate: rankStreamCandidates(candidates, ranking).recommended, hasFailed: false };
  } catch (error) {
    reportHandledError(error, {
      message,
      fingerprint: ['playback', kind, 'resolve'],
      tags: { error_origin: 'playback', playback_kind: kind },
    });
    return { hasFailed: true };
  }
}
