import type { AdjacentEpisode } from '../../catalog/episodes/adjacent_episode.ts';
import { resolveNextEpisodeFor } from '../../catalog/episodes/resolve_episode.ts';
import { type Clock, clockProvider } from '../../core/environment/clock.ts';
import { syncTriggerProvider } from '../../core/outbox/queue_sync_op.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import { provider } from '../../platform/providers/providers.ts';
import {
  compareSeasonEpisode,
  type ContentIdentity,
  storageKey,
} from '../../watch_state/content_identity.ts';
import {
  isLaidReady,
  isUntouched,
  laidReady,
  type ProgressReport,
  removed,
} from '../../watch_state/next_progress.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import {
  type PlaybackProgressRepository,
  playbackProgressRepositoryProvider,
} from '../../watch_state/playback_progress_repository.ts';
import { queueForgottenOpsProvider } from '../sync/queue_unsent_ops.ts';

const BEGINNING = { seasonNumber: 1, episodeNumber: 0 };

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
  /** People take the next mark back before the one before is gone. */
  private readonly runInTurn = createWorkQueue();

  constructor(
    private readonly progress: PlaybackProgressRepository,
    private readonly clock: Clock,
    private readonly resolveNext: ResolveNext,
    private readonly queueForgottenOps: () => void,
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
    await this.forgetWaiting(scope, identity, (order) => order < 0);
    if (isFurther) return undefined;
    if (hint) return hint.identity;
    const next = await this.findNext(seen);
    // Whoever marked it by mistake may have taken that back meanwhile.
    const isStillSeen = (await progress.findByIdentity(identity, scope))?.completed;
    if (!next || !isStillSeen) return undefined;
    await this.begin(next, scope);
    return next.identity;
  }

  /** An episode counts as never watched: people go on behind the furthest one that they have seen. */
  async takeBack(identity: ContentIdentity): Promise<void> {
    const { progress } = this;
    const scope = await progress.currentScope();
    if (!scope) return;
    await this.runInTurn(async () => {
      const rows = await progress.listForTitle(identity, scope);
      const begun = rows.filter((row) => !isLaidReady(row));
      const [furthest, before] = begun.toSorted((a, b) =>
        compareSeasonEpisode(b.identity, a.identity),
      );
      const marked = begun.find((row) => storageKey(row.identity) === storageKey(identity));
      if (!marked) return;
      const seen = marked === furthest && before?.completed ? before : undefined;
      // Until the next one is known it waits itself, or the series would be gone from what is in progress.
      await progress.change(identity, seen ? laidReady : removed, scope);
      if (marked === furthest) await this.forgetWaiting(scope, identity, (order) => order > 0);
      // Nobody waits for the film database, which may be silent.
      if (seen) reportFailureUnawaited(this.goOnBehind(seen, marked, scope), 'mark_taken_back');
    });
  }

  private async goOnBehind(
    seen: PlaybackProgressRecord,
    waiting: PlaybackProgressRecord,
    scope: UserScope,
  ): Promise<void> {
    const { identity } = seen;
    // Behind a special the series begins.
    const place = identity.seasonNumber === 0 ? { ...identity, ...BEGINNING } : identity;
    const next = await this.findNext({ ...seen, identity: place });
    if (next) await this.insertNext(next, waiting, scope);
  }

  /** An earlier episode comes before the one that waits, unless somebody has removed that, or watched on meanwhile. */
  async insertNext(
    next: NextEpisodeHint,
    { identity }: NextEpisodeHint,
    scope: UserScope,
  ): Promise<void> {
    if (compareSeasonEpisode(next.identity, identity) >= 0) return;
    await this.runInTurn(async () => {
      const rows = await this.progress.listForTitle(identity, scope);
      const isWaiting = rows.some((row) => storageKey(row.identity) === storageKey(identity));
      const isSeen = rows.some(
        (row) => row.completed && storageKey(row.identity) === storageKey(next.identity),
      );
      if (!isWaiting || isSeen || isBeyond(rows, next.identity)) return;
      await this.begin(next, scope);
      await this.forgetWaiting(scope, identity, (order) => order === 0);
    });
  }

  /** Another device may have begun them: the backend hears of it once all that others did is read. */
  private async forgetWaiting(
    scope: UserScope,
    episode: ContentIdentity,
    isToGo: (order: number) => boolean,
  ): Promise<void> {
    const { progress } = this;
    await progress.runExclusive(async () => {
      const rows = await progress.listForTitle(episode, scope);
      const gone = rows
        .filter((row) => isUntouched(row) && isToGo(compareSeasonEpisode(row.identity, episode)))
        .flatMap((row) => removed(row, this.clock()) ?? []);
      if (gone.length === 0) return;
      await progress.store(scope, gone);
      this.queueForgottenOps();
      await progress.emitChanged();
    });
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
    // A guess could be an episode that doesn't exist; behind specials, also a season.
    if (!next?.confirmed && !(next?.isLikely && identity.episodeNumber > 0)) return undefined;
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
  return rows.some((row) => compareSeasonEpisode(row.identity, episode) > 0 && !isUntouched(row));
}

export const markWatchedAndAdvanceProvider = provider(
  (ref) =>
    new MarkWatchedAndAdvance(
      ref.watch(playbackProgressRepositoryProvider),
      ref.watch(clockProvider),
      (episode) => resolveNextEpisodeFor(ref, episode),
      () => {
        ref.invalidate(queueForgottenOpsProvider);
        ref.read(syncTriggerProvider).send();
      },
    ),
);
