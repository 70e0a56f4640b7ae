import type { AdjacentEpisode } from '../../catalog/episodes/adjacent_episode.ts';
import { resolveNextEpisodeFor } from '../../catalog/episodes/resolve_episode.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { provider } from '../../platform/providers/providers.ts';
import {
  compareSeasonEpisode,
  type ContentIdentity,
  storageKey,
} from '../../watch_state/content_identity.ts';
import { type ProgressReport, removed } from '../../watch_state/next_progress.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from '../../watch_state/playback_progress_repository.ts';

/** An episode to go on with, and where from. */
export type NextEpisodeHint = Omit<ProgressReport, 'positionMs' | 'durationMs' | 'completed'>;

export interface MarkWatchedRequest extends Omit<ProgressReport, 'positionMs' | 'completed'> {
  /** Its end, when left out. */
  readonly positionMs?: number;
  /** The next episode, when it is known already. */
  readonly hint?: NextEpisodeHint;
}

type ResolveNext = (episode: ContentIdentity) => Promise<AdjacentEpisode | undefined>;

/** An episode was seen: the next one takes its place among what is in progress. */
export class MarkWatchedAndAdvance {
  constructor(
    private readonly progress: PlaybackProgressRepository,
    private readonly resolveNext: ResolveNext,
  ) {}

  /** Answers the next episode; none when there is none, or when the viewer is further already. */
  async call(
    { hint, ...seen }: MarkWatchedRequest,
    owner?: UserScope,
  ): Promise<ContentIdentity | undefined> {
    const { progress } = this;
    const { identity } = seen;
    // Another profile may come into use while the next episode is looked up.
    const scope = owner ?? (await progress.currentScope());
    if (!scope) return undefined;
    const stored = await progress.findByIdentity(identity, scope);
    const durationMs = seen.durationMs ?? stored?.durationMs;
    const positionMs = seen.positionMs ?? durationMs ?? stored?.positionMs ?? 0;
    const rows = await progress.listForTitle(identity, scope);
    const isFurther = isBeyond(rows, identity);
    // Before this one is seen, or the series would be gone from what is in progress for a moment.
    if (hint && !isFurther) await this.begin(hint, scope);
    await progress.saveProgress({ ...seen, positionMs, durationMs, completed: true }, scope);
    for (const row of rows) {
      const isEarlier = compareSeasonEpisode(row.identity, identity) < 0;
      const isUntouched = !row.completed && row.positionMs === 0;
      if (isEarlier && isUntouched) await progress.change(row.identity, removed, scope);
    }
    if (isFurther) return undefined;
    if (hint) return hint.identity;
    const next = await this.findNext(seen);
    // Whoever marked it by mistake may have taken that back meanwhile.
    const isStillSeen = (await progress.findByIdentity(identity, scope))?.completed;
    if (!next || !isStillSeen) return undefined;
    await this.begin(next, scope);
    return next.identity;
  }

  /** Another episode comes before the one that waits, unless somebody has removed that, or watched on meanwhile. */
  async insertNext(
    next: NextEpisodeHint,
    { identity }: NextEpisodeHint,
    scope: UserScope,
  ): Promise<void> {
    const rows = await this.progress.listForTitle(identity, scope);
    const isWaiting = rows.some((row) => storageKey(row.identity) === storageKey(identity));
    const isSeen = rows.some(
      (row) => row.completed && storageKey(row.identity) === storageKey(next.identity),
    );
    if (!isWaiting || isSeen || isBeyond(rows, next.identity)) return;
    await this.begin(next, scope);
    await this.progress.change(identity, removed, scope);
  }

  private async begin(next: NextEpisodeHint, scope: UserScope): Promise<void> {
    if (await this.progress.findByIdentity(next.identity, scope)) return;
    await this.progress.saveProgress({ ...next, positionMs: 0, completed: false }, scope);
  }

  private async findNext(seen: MarkWatchedRequest): Promise<NextEpisodeHint | undefined> {
    const { identity, snapshot, lastSourceId, lastSourceName } = seen;
    if (identity.seasonNumber === undefined || identity.episodeNumber === undefined) {
      return undefined;
    }
    const next = await this.resolveNext(identity);
    // While the film database is away it could be an episode that doesn't exist.
    if (!next?.confirmed && !next?.isLikely) return undefined;
    const { seasonNumber, episodeNumber } = next;
    return {
      identity: { ...identity, seasonNumber, episodeNumber },
      snapshot,
      lastSourceId,
      lastSourceName,
    };
  }
}

/** Whether a later episode was watched. */
function isBeyond(rows: readonly PlaybackProgressRecord[], episode: ContentIdentity): boolean {
  return rows.some(
    (row) =>
      compareSeasonEpisode(row.identity, episode) > 0 && (row.completed || row.positionMs > 0),
  );
}

export const markWatchedAndAdvanceProvider = provider(
  (ref) =>
    new MarkWatchedAndAdvance(ref.watch(playbackProgressRepositoryProvider), (episode) =>
      resolveNextEpisodeFor(ref, episode),
    ),
);
