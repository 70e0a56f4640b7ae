/*
 * Two changes to stored playback progress, each offered through a provider: one title starts anew,
 * or a title is dropped with what is stored under it. A restart only hands the `restarted`
 * function to the repository. Clearing takes more steps: it finds the current scope, then reads,
 * queues a delete, replaces the rows with a single trace and tells listeners, all inside one
 * exclusive run.
 */
import { type Clock, clockProvider } from '../core/environment/clock.ts';
import { requireNonEmptyId } from '../core/errors/require_non_empty_id.ts';
import { provider } from '../platform/providers/providers.ts';
import type { ContentIdentity } from './content_identity.ts';
import { restarted } from './next_progress.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from './playback_progress_repository.ts';
import type { ProgressLookupKey } from './playback_progress_statements.ts';

/** A film or an episode begins anew. */
export class RestartProgress {
  constructor(private readonly progress: PlaybackProgressRepository) {}

  call(identity: ContentIdentity): Promise<void> {
    return this.progress.change(identity, restarted);
  }
}

/** Forgets a film, or a series with all its episodes. */
export class ClearTitleProgress {
  constructor(
    private readonly progress: PlaybackProgressRepository,
    private readonly clock: Clock,
  ) {}

  async call({ provider: by, mediaType, contentId }: ProgressLookupKey): Promise<void> {
    const { progress } = this;
    const title = {
      provider: by,
      mediaType,
      contentId: requireNonEmptyId(contentId, 'content id'),
    };
    const scope = await progress.currentScope();
    if (!scope) return;
    await progress.runExclusive(async () => {
      const stored = await progress.findStored(scope, [title]);
      const [first] = stored;
      // Nothing stored means nothing to delete, and it also keeps `Math.max` below from running on
      // an empty list, which would give -Infinity.
      if (!first) return;
      // Queued before the rows change, so a stop in between can't leave a pending delete with no
      // operation behind it.
      await progress.enqueueProgressOp({ identity: title, action: 'delete' }, scope);
      // Stands for the title itself, without season or episode. Episodes stored with generations
      // 2, 5 and 3 give a trace with 5.
      const trace = {
        identity: title,
        snapshot: first.snapshot,
        positionMs: 0,
        completed: false,
        // Whoever watches the title again continues the count: other devices may know more of it.
        generation: Math.max(...stored.map(({ generation }) => generation)),
        updatedAt: this.clock(),
        syncState: 'pendingDelete',
      } as const;
      await progress.store(
        scope,
        [trace],
        stored.map(({ identity }) => identity),
      );
      await progress.emitChanged();
    });
  }
}

export const restartProgressProvider = provider(
  (ref) => new RestartProgress(ref.watch(playbackProgressRepositoryProvider)),
);

export const clearTitleProgressProvider = provider(
  (ref) =>
    new ClearTitleProgress(ref.watch(playbackProgressRepositoryProvider), ref.watch(clockProvider)),
);
