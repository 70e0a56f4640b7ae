import { isSure } from '../../catalog/candidates/match_rank.ts';
import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import type { RenewStream } from '../../catalog/discovery/renew_stream.ts';
import { episodeCandidateCacheProvider } from '../../catalog/episodes/episode_candidate_cache.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { presentStreamProvider } from '../../catalog/playback/present_stream.ts';
import type { StreamFailureKind } from '../../catalog/playback/stream_failure.ts';
import { nextUntried } from '../../catalog/ranking/next_untried.ts';
import { streamCandidatesProvider } from '../../catalog/ranking/stream_candidates.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { serverOf } from '../../platform/address/server_of.ts';
import type { Layers } from '../../platform/navigator/router.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import {
  requestFromChosenCandidate,
  showTryAnotherSource,
} from '../pickers/try_another_source.tsx';
import type { SourceAnswers } from '../scaffold/player_inputs.ts';

/** What a player asks about the streams of its title. */
export function sourceAnswers(
  candidates: readonly StreamCandidate[],
  layers: Layers,
  surface: AppSurface,
  renew: RenewStream = async (stream) => stream,
): SourceAnswers {
  const onNextCandidate: SourceAnswers['onNextCandidate'] = async (
    request,
    position,
    failedIds,
    kind,
  ) => {
    const present = await renew(request, { hasFailed: true });
    // Nothing but its address was out of date, as after a night.
    const hasMoved =
      present !== request && !(isSilence(kind) && serverOf(present.url) === serverOf(request.url));
    if (hasMoved) return { ...present, resumePosition: position };
    const left = untriedCandidates(candidates, failedIds);
    const untried = nextUntried(left, kind === 'silent' ? request.url : undefined);
    if (!untried) return undefined;
    const next = await renew(requestFromChosenCandidate(untried, { ...request, position }));
    return PlaybackRequest.insteadOf(request, next, kind);
  };
  if (candidates.length === 0) return { onNextCandidate };
  return {
    onNextCandidate,
    async onTryAnotherSource(request, position, signal) {
      const played = { ...request, position };
      const chosen = await showTryAnotherSource(layers, surface, candidates, played, signal);
      return chosen && renew(chosen);
    },
    untriedStreams: (failedIds) => untriedCandidates(candidates, failedIds).map(({ url }) => url),
  };
}

/** An address that has expired is refused: who says nothing won't answer at another one either. */
function isSilence(kind: StreamFailureKind | undefined): boolean {
  const kinds: readonly unknown[] = ['silent', 'unreachable', 'interrupted', 'noNetwork'];
  return kinds.includes(kind);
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
