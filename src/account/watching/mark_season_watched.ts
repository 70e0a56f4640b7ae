/*
 * Marks a batch of episodes as watched in one call, for the profile in use when it starts. It
 * sorts them by season and episode and saves each one that isn't completed yet; the last goes
 * through MarkWatchedAndAdvance, which saves it too and may lay the next episode ready. So the
 * advance happens behind the batch, and only if that last one was still open.
 */
import { provider } from '../../platform/providers/providers.ts';
import { compareSeasonEpisode, type ContentIdentity } from '../../watch_state/content_identity.ts';
import type { ContentSnapshot } from '../../watch_state/content_snapshot.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from '../../watch_state/playback_progress_repository.ts';
import {
  type MarkWatchedAndAdvance,
  markWatchedAndAdvanceProvider,
  type NextEpisodeHint,
} from './mark_watched_and_advance.ts';

export interface PlaybackProgressSaveRequest {
  readonly episodes: readonly {
    readonly identity: ContentIdentity;
    readonly durationMs?: number;
  }[];
  /** How the series looks. */
  readonly snapshot: ContentSnapshot;
  /** What follows them, when it is known already. */
  readonly hint?: NextEpisodeHint;
}

/** Several episodes of a series were seen, here or elsewhere. */
export class MarkSeasonWatched {
  constructor(
    private readonly progress: PlaybackProgressRepository,
    private readonly markWatched: MarkWatchedAndAdvance,
  ) {}

  /** Answers how many weren't marked before. */
  async call({ episodes, snapshot, hint }: PlaybackProgressSaveRequest): Promise<number> {
    // Read once for the whole batch, so a change of profile halfway can't split it.
    const scope = await this.progress.currentScope();
    if (!scope) return 0;
    const inOrder = episodes.toSorted((a, b) => compareSeasonEpisode(a.identity, b.identity));
    const last = inOrder.at(-1);
    let count = 0;
    for (const episode of inOrder) {
      const { identity } = episode;
      const stored = await this.progress.findByIdentity(identity, scope);
      // A completed row stays as it is and doesn't count: of 1x1 to 1x3 with 1x2 completed, the
      // answer is 2.
      if (stored?.completed) continue;
      // The stored length wins over the one handed in. Where neither is known, the stored position
      // stays, or 0.
      const durationMs = stored?.durationMs ?? episode.durationMs;
      const seen = {
        identity,
        snapshot,
        durationMs,
        positionMs: durationMs ?? stored?.positionMs ?? 0,
        lastSourceId: stored?.lastSourceId,
        lastSourceName: stored?.lastSourceName,
      };
      if (episode === last) await this.markWatched.call({ ...seen, hint }, scope);
      else await this.progress.saveProgress({ ...seen, completed: true }, scope);
      count++;
    }
    return count;
  }
}

export const markSeasonWatchedProvider = provider(
  (ref) =>
    new MarkSeasonWatched(
      ref.watch(playbackProgressRepositoryProvider),
      ref.watch(markWatchedAndAdvanceProvider),
    ),
);
