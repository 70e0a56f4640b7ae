/*
 * Goes through what a profile has in progress, picks the titles whose position lies in the end
 * window, and completes them. The scope is read once and handed to each later call, so a change of
 * profile halfway doesn't spread the writes over two profiles. Without a scope nothing is touched
 * and the answer is 0.
 */
import { provider } from '../../platform/providers/providers.ts';
import { PlaybackPosition } from '../../watch_state/playback_position.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from '../../watch_state/playback_progress_repository.ts';
import {
  type MarkWatchedAndAdvance,
  markWatchedAndAdvanceProvider,
} from './mark_watched_and_advance.ts';

/** Titles left in their credits count as seen: another device, or an end in a hurry, left them so. */
export class CompleteFinishedProgress {
  constructor(
    private readonly progress: PlaybackProgressRepository,
    private readonly markWatched: MarkWatchedAndAdvance,
  ) {}

  /** Answers how many there were. */
  async call(): Promise<number> {
    const scope = await this.progress.currentScope();
    if (!scope) return 0;
    const inProgress = await this.progress.listInProgress(scope);
    const finished = inProgress.filter(({ positionMs, durationMs }) =>
      PlaybackPosition.isInEndWindow(positionMs, durationMs),
    );
    // One at a time: if one fails, the call rejects, those before it stay completed and the rest
    // are left for another run.
    for (const record of finished) {
      if (record.identity.mediaType === 'episode') await this.markWatched.call(record, scope);
      else await this.progress.saveProgress({ ...record, completed: true }, scope);
    }
    return finished.length;
  }
}

export const completeFinishedProgressProvider = provider(
  (ref) =>
    new CompleteFinishedProgress(
      ref.watch(playbackProgressRepositoryProvider),
      ref.watch(markWatchedAndAdvanceProvider),
    ),
);
