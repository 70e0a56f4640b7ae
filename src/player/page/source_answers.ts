import type { StreamCandidate } from '../../catalog/candidates/stream_candidate.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import type { Layers } from '../../platform/navigator/router.ts';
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
    onTryAnotherSource: (request, position) =>
      showTryAnotherSource(layers, surface, candidates, { ...request, position }),
    async onNextCandidate(request, position, failedIds) {
      const untried = nextUntriedCandidate(candidates, failedIds);
      return untried && requestFromChosenCandidate(untried, { ...request, position });
    },
  };
}

export function nextUntriedCandidate(
  candidates: readonly StreamCandidate[],
  failedIds: ReadonlySet<string>,
): StreamCandidate | undefined {
  return candidates.find(({ id }) => !failedIds.has(id));
}
