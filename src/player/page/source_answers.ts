import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { streamCandidatesProvider } from '../../catalog/candidates/stream_candidates.ts';
import { episodeCandidateCacheProvider } from '../../catalog/episodes/episode_candidate_cache.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { SourceAnswers } from '../scaffold/player_inputs.ts';

/** What a player asks about the other streams of its title. */
export function sourceAnswers(candidates: readonly StreamCandidate[]): SourceAnswers {
  if (candidates.length === 0) return {};
  return {
    async onNextCandidate(request, position, failedIds) {
      const untried = nextUntriedCandidate(candidates, failedIds);
      return untried && candidateRequest(untried, request, position);
    },
  };
}

export function nextUntriedCandidate(
  candidates: readonly StreamCandidate[],
  failedIds: ReadonlySet<string>,
): StreamCandidate | undefined {
  return candidates.find(({ id }) => !failedIds.has(id));
}

/** The same title from another stream, at the same place. */
export function candidateRequest(
  candidate: StreamCandidate,
  { identity, mediaInfo }: PlaybackRequest,
  position: number,
): PlaybackRequest {
  return {
    ...PlaybackRequest.fromCandidate(candidate),
    languageHint: undefined,
    resumePosition: candidate.mediaKind === 'live' ? undefined : position,
    identity,
    mediaInfo,
  };
}

/** An episode that was prepared brings its own other streams. */
export function offerOthersOf(providers: Reader, { candidateId }: PlaybackRequest): void {
  if (candidateId === undefined) return;
  const others = providers.read(episodeCandidateCacheProvider).take(candidateId);
  if (others) providers.read(streamCandidatesProvider.notifier).set(others);
}
