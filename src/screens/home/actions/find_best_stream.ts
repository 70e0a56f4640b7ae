/*
 * Chooses a stream that can play at once: it waits a limited time for the candidates, then ranks
 * them by the current ranking and the stream last chosen for the title. Failures are reported here
 * and come back as hasFailed, so the caller gets an answer instead of an error.
 */
import type { StreamCandidate } from '../../../catalog/candidates/stream_candidate.ts';
import { awaitCompleteCandidates } from '../../../catalog/discovery/await_complete_candidates.ts';
import type { TitleStreamCandidates } from '../../../catalog/discovery/title_stream_candidates.ts';
import { lastChosenStreamProvider } from '../../../catalog/ranking/chosen_stream.ts';
import {
  candidateRankingProvider,
  rankStreamCandidates,
} from '../../../catalog/ranking/rank_stream_candidates.ts';
import { reportHandledError } from '../../../core/reporting/report_handled_error.ts';
import type { AsyncProvider, Reader } from '../../../platform/providers/providers.ts';
import type { ProgressLookupKey } from '../../../watch_state/playback_progress_statements.ts';

const PATIENCE_MS = 8000;

interface WantedStream {
  readonly streams: AsyncProvider<TitleStreamCandidates>;
  readonly title: ProgressLookupKey;
  /** What a failure is reported as. */
  readonly kind: string;
  readonly message: string;
}

interface BestStream {
  /**
   * No candidate with hasFailed false means that the search went through but nothing was
   * recommended; others may still hold streams.
   */
  readonly candidate?: StreamCandidate;
  /** For when it fails. */
  readonly others: readonly StreamCandidate[];
  /** It could not even be looked for. */
  readonly hasFailed: boolean;
}

/** The stream to play without asking, of those that were found within some seconds; none when none is sure. */
export async function findBestStream(
  providers: Reader,
  { streams, title, kind, message }: WantedStream,
): Promise<BestStream> {
  try {
    const found = await awaitCompleteCandidates(providers, streams, PATIENCE_MS);
    const { hasError, error } = providers.read(streams);
    // Finding nothing is not a failure in itself: without an error, an empty list is ranked. An
    // error counts only when nothing was found.
    if (!found && hasError) throw error;
    // The last choice only helps the ranking, so failing to read it counts as having none.
    const chosen = await providers.read(lastChosenStreamProvider(title).future).catch(() => ({}));
    const ranking = providers.read(candidateRankingProvider);
    const { recommended, others } = rankStreamCandidates(found?.candidates ?? [], ranking, chosen);
    return { candidate: recommended, others, hasFailed: false };
  } catch (error) {
    reportHandledError(error, {
      message,
      fingerprint: ['playback', kind, 'resolve'],
      tags: { error_origin: 'playback', playback_kind: kind },
    });
    return { others: [], hasFailed: true };
  }
}
