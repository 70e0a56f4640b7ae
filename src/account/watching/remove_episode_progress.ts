import { type Clock, clockProvider } from '../../core/environment/clock.ts';
import { provider } from '../../platform/providers/providers.ts';
import { compareSeasonEpisode, type ContentIdentity } from '../../watch_state/content_identity.ts';
import { isLaidReady, laidReady, removed } from '../../watch_state/next_progress.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from '../../watch_state/playback_progress_repository.ts';
import { queueForgottenOpsProvider } from '../sync/queue_unsent_ops.ts';

/** An episode counts as never watched: people go on where they were before it was marked. */
export class RemoveEpisodeProgress {
  constructor(
    private readonly progress: PlaybackProgressRepository,
    private readonly clock: Clock,
    private readonly queueForgottenOps: () => void,
  ) {}

  async call(identity: ContentIdentity): Promise<void> {
    const { progress } = this;
    const scope = await progress.currentScope();
    if (!scope) return;
    await progress.runExclusive(async () => {
      const records = await progress.listForTitle(identity, scope);
      const [record, ...waiting] = takenBack(records, identity, this.clock());
      if (!record) return;
      const action = record.syncState === 'pendingDelete' ? 'delete' : 'put';
      await progress.enqueueProgressOp({ identity, action, record }, scope);
      await progress.store(scope, [record, ...waiting]);
      // Another device may have begun what waited here: the backend hears of it once all that others did is read.
      this.queueForgottenOps();
      await progress.emitChanged();
    });
  }
}

export const removeEpisodeProgressProvider = provider(
  (ref) =>
    new RemoveEpisodeProgress(
      ref.watch(playbackProgressRepositoryProvider),
      ref.watch(clockProvider),
      () => ref.invalidate(queueForgottenOpsProvider),
    ),
);

/** The episode as it becomes, and then what goes because it only waited for that to be seen. */
function takenBack(
  records: readonly PlaybackProgressRecord[],
  episode: ContentIdentity,
  now: Date,
): readonly PlaybackProgressRecord[] {
  const inOrder = records.toSorted((a, b) => compareSeasonEpisode(a.identity, b.identity));
  const at = inOrder.findIndex(({ identity }) => compareSeasonEpisode(identity, episode) === 0);
  const later = inOrder.slice(at + 1);
  const isFurthest = later.every(isLaidReady);
  const wasNext = isFurthest && inOrder[at - 1]?.completed;
  const record = (wasNext ? laidReady : removed)(inOrder[at], now);
  const waiting = isFurthest ? later.flatMap((next) => removed(next, now) ?? []) : [];
  return record ? [record, ...waiting] : [];
}
