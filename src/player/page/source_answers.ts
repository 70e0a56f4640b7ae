import { isSure } from '../../catalog/candidates/match_rank.ts';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import { episodeCandidateCacheProvider } from '../../catalog/episodes/episode_candidate_cache.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { presentStreamProvider } from '../../catalog/playback/present_stream.ts';
import { streamCandidatesProvider } from '../../catalog/ranking/stream_candidates.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import type { Layers } from '../../platform/navigator/router.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import {
  requestFromChosenCandidate,
  showTryAnotherSource,
} from '../pickers/try_another_source.tsx';
import type { SourceAnswers } from '../scaffold/player_inputs.ts';

/** What a player asks about the other streams of its title. */
export function sourceAnswers(
  candidates: readonly StreamCandidate[],
  layers: Layers,
  surface: AppSurface,
): SourceAnswers {
  if (candidates.length === 0) return {};
  return {
    onTryAnotherSource: (request, position, signal) =>
      showTryAnotherSource(layers, surface, candidates, { ...request, position }, signal),
    async onNextCandidate(request, position, failedIds, kind) {
      const [untried] = untriedCandidates(candidates, failedIds);
      const next = untried && requestFromChosenCandidate(untried, { ...request, position });
      return next && PlaybackRequest.insteadOf(request, next, kind);
    },
    untriedStreams: (failedIds) => untriedCandidates(candidates, failedIds).map(({ url }) => url),
  };
}

/** Only those that are surely the title: without them the viewer chooses. */
function untriedCandidates(
  candidates: readonly StreamCandidate[],
  failedIds: ReadonlySet<string>,
): readonly StreamCandidate[] {
  return candidates.filter((candidate) => isSure(candidate) && !failedIds.has(candidate.id));
}

/** An episode that was prepared brings its own other streams; else they are still those of the title. */
export function offerOthersOf(providers: Reader, request: PlaybackRequest): void {
  providers.read(presentStreamProvider.notifier).changeTo(request);
  const prepared = providers.read(episodeCandidateCacheProvider).take(request);
  const offered = providers.read(streamCandidatesProvider.notifier);
  if (prepared) offered.set(prepared.others, prepared.chosen);
  else offered.changeTo(request);
}
