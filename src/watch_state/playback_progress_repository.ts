import type { UserScope } from '../core/session/user_scope.ts';
import { writeRows } from '../core/storage/source_database/write_rows.ts';
import { createWorkQueue } from '../core/storage/work_queue.ts';
import type { SqlValue } from '../platform/host/databases.ts';
import { provider } from '../platform/providers/providers.ts';
import { Broadcast } from '../platform/streams/broadcast.ts';
import { type ContentIdentity, storageKey, titleOf } from './content_identity.ts';
import { mergeProgress } from './merge_progress.ts';
import { nextProgress, type ProgressReport, type ProgressRule } from './next_progress.ts';
import {
  type PlaybackProgressRecord,
  progressRow,
  rowToProgress,
} from './playback_progress_record.ts';
import {
  identityValues,
  OF_IDENTITY,
  OF_TITLE,
  type ProgressLookupKey,
  progressRemoval,
  titleValues,
} from './playback_progress_statements.ts';
import { type ProgressChange, progressSyncChange } from './remote_progress.ts';
import { type WatchStateAccess, watchStateAccessProvider } from './watch_state_access.ts';

const MOST_IN_PROGRESS = 24;
const KEPT = "sync_state != 'pendingDelete'";

/** How far the profile in use has watched what. Without one there is nothing, and changes do nothing. */
export class PlaybackProgressRepository {
  /** Tells the unfinished titles after each change. */
  readonly changes = new Broadcast<readonly PlaybackProgressRecord[]>();
  /** For all writes: each depends on what the one before left. */
  readonly runExclusive = createWorkQueue();

  constructor(private readonly access: WatchStateAccess) {}

  /** Whose progress this is at present: to be kept by work that takes its time. */
  currentScope(): Promise<UserScope | undefined> {
    return this.access.readScope();
  }

  /** The last watched first. */
  listInProgress(scope?: UserScope): Promise<PlaybackProgressRecord[]> {
    return this.list(
      `account_id = ? AND profile_id = ? AND completed = 0 AND ${KEPT}
       ORDER BY updated_at DESC LIMIT ${MOST_IN_PROGRESS}`,
      ({ accountId, profileId }) => [accountId, profileId],
      scope,
    );
  }

  /** A title with its episodes: what is unfinished and was watched last first. */
  listForTitle(title: ProgressLookupKey, scope?: UserScope): Promise<PlaybackProgressRecord[]> {
    return this.list(
      `${OF_TITLE} AND ${KEPT} ORDER BY completed ASC, updated_at DESC,
       IFNULL(season_number, -1) ASC, IFNULL(episode_number, -1) ASC`,
      (owner) => titleValues(owner, title),
      scope,
    );
  }

  /** Of the episode, or of the title itself. */
  async findByIdentity(
    identity: ContentIdentity,
    scope?: UserScope,
  ): Promise<PlaybackProgressRecord | undefined> {
    const [record] = await this.list(
      `${OF_IDENTITY} AND ${KEPT} LIMIT 1`,
      (owner) => identityValues(owner, identity),
      scope,
    );
    return record;
  }

  /** Of each title of a provider what was watched last, the last first. */
  listTitles(by: string): Promise<PlaybackProgressRecord[]> {
    return this.list(
      `account_id = ? AND profile_id = ? AND provider = ? AND ${KEPT}
       GROUP BY content_id ORDER BY MAX(updated_at) DESC`,
      ({ accountId, profileId }) => [accountId, profileId, by],
    );
  }

  /** Whether anything of the title was watched. */
  async hasProgress(title: ProgressLookupKey): Promise<boolean> {
    const found = await this.list(`${OF_TITLE} AND ${KEPT} LIMIT 1`, (scope) =>
      titleValues(scope, title),
    );
    return found.length > 0;
  }

  /** Also those that wait to be deleted on the backend, the newest first. */
  async listStored({ accountId, profileId }: UserScope): Promise<PlaybackProgressRecord[]> {
    const database = await this.access.database.open();
    const rows = await database.query(
      `SELECT * FROM playback_progress WHERE account_id = ? AND profile_id = ?
       ORDER BY updated_at DESC`,
      [accountId, profileId],
    );
    return rows.map(rowToProgress);
  }

  /** What is stored of the titles that these belong to. */
  async findStored(
    scope: UserScope,
    identities: readonly ContentIdentity[],
  ): Promise<PlaybackProgressRecord[]> {
    if (identities.length === 0) return [];
    const database = await this.access.database.open();
    const titles = new Map(identities.map((one) => [storageKey(titleOf(one)), one]));
    const rows = await database.query(
      `SELECT * FROM playback_progress WHERE account_id = ? AND profile_id = ?
       AND (provider, media_type, content_id) IN
       (VALUES ${[...titles].map(() => '(?, ?, ?)').join(', ')})`,
      [
        scope.accountId,
        scope.profileId,
        ...[...titles.values()].flatMap((one) => [one.provider, one.mediaType, one.contentId]),
      ],
    );
    return rows.map(rowToProgress);
  }

  /** Keeps what a player reports, unless that would take the viewer back by accident. */
  saveProgress(report: ProgressReport, scope?: UserScope): Promise<void> {
    const { identity } = report;
    return this.change(identity, (stored, now) => nextProgress(stored, report, now), scope);
  }

  /** Lets a rule decide what becomes of an episode's record, or of a title's own. */
  async change(identity: ContentIdentity, rule: ProgressRule, scope?: UserScope): Promise<void> {
    const owner = scope ?? (await this.currentScope());
    if (!owner) return;
    await this.runExclusive(async () => {
      const [stored] = await this.list(
        `${OF_IDENTITY} LIMIT 1`,
        () => identityValues(owner, identity),
        owner,
      );
      const record = rule(stored, this.access.clock());
      if (!record) return;
      const action = record.syncState === 'pendingDelete' ? 'delete' : 'put';
      await this.enqueueProgressOp({ identity, action, record }, owner);
      await this.store(owner, [record]);
      await this.emitChanged();
    });
  }

  /** Removes rows of a profile, then writes others. To be run exclusively. */
  async store(
    scope: UserScope,
    written: readonly PlaybackProgressRecord[],
    removed: readonly ContentIdentity[] = [],
  ): Promise<void> {
    const database = await this.access.database.open();
    const removals = removed.map((identity) => progressRemoval(scope, identity));
    if (removals.length > 0) await database.batch(removals);
    const rows = written.map((record) => progressRow(scope, record));
    await writeRows(database, 'playback_progress', rows);
  }

  /**
   * Takes the backend's whole list of a profile over, save what this device knows better. `askedAt` is when the list
   * was asked for: what was sent since can't be in it.
   */
  mergeRemoteProgress(
    scope: UserScope,
    remote: readonly PlaybackProgressRecord[],
    askedAt?: Date,
  ): Promise<void> {
    return this.runExclusive(async () => {
      const database = await this.access.database.open();
      await database.transaction((transaction) =>
        mergeProgress(transaction, scope, remote, askedAt),
      );
      await this.emitChanged();
    });
  }

  /** Of every profile; the backend is told nothing. */
  async deleteAllForAccount(accountId: string): Promise<void> {
    const account = accountId.trim();
    if (account === '') return;
    await this.runExclusive(async () => {
      const database = await this.access.database.open();
      await database.execute('DELETE FROM playback_progress WHERE account_id = ?', [account]);
      await this.emitChanged();
    });
  }

  async emitChanged(): Promise<void> {
    if (this.changes.isHeard) this.changes.send(await this.listInProgress());
  }

  /**
   * Has the backend hear of a change. To be run exclusively and before the rows are written: whatever
   * ends the app in between, the backend sends the change back.
   */
  async enqueueProgressOp(change: ProgressChange, scope?: UserScope): Promise<void> {
    await this.access.queueSyncOp(progressSyncChange(change), scope);
  }

  private async list(
    condition: string,
    valuesOf: (scope: UserScope) => SqlValue[],
    scope?: UserScope,
  ): Promise<PlaybackProgressRecord[]> {
    const owner = scope ?? (await this.currentScope());
    if (!owner) return [];
    const database = await this.access.database.open();
    const rows = await database.query(
      `SELECT * FROM playback_progress WHERE ${condition}`,
      valuesOf(owner),
    );
    return rows.map(rowToProgress);
  }
}

export const playbackProgressRepositoryProvider = provider(
  (ref) => new PlaybackProgressRepository(ref.watch(watchStateAccessProvider)),
);
