import { createWorkQueue } from '../core/storage/work_queue.ts';
import { provider } from '../platform/providers/providers.ts';
import { Broadcast } from '../platform/streams/broadcast.ts';
import { mergeProgress } from './merge_progress.ts';
import { type PlaybackProgressRecord, rowToProgress } from './playback_progress_record.ts';
import { type WatchStateAccess, watchStateAccessProvider } from './watch_state_access.ts';

const MOST_IN_PROGRESS = 24;

/** How far the profile in use has watched what. Without one there is nothing, and changes do nothing. */
export class PlaybackProgressRepository {
  /** Tells the unfinished titles after each change. */
  readonly changes = new Broadcast<readonly PlaybackProgressRecord[]>();
  /** For all writes: each depends on what the one before left. */
  readonly runExclusive = createWorkQueue();

  constructor(private readonly access: WatchStateAccess) {}

  /** The last watched first. */
  async listInProgress(): Promise<PlaybackProgressRecord[]> {
    const scope = await this.access.readScope();
    if (!scope) return [];
    const database = await this.access.database.open();
    const rows = await database.query(
      `SELECT * FROM playback_progress
       WHERE account_id = ? AND profile_id = ? AND completed = 0 AND sync_state != ?
       ORDER BY updated_at DESC LIMIT ${MOST_IN_PROGRESS}`,
      [scope.accountId, scope.profileId, 'pendingDelete'],
    );
    return rows.map(rowToProgress);
  }

  /**
   * Takes the backend's whole list over, save what this device knows better. `askedAt` is when the list
   * was asked for: what was sent since can't be in it.
   */
  mergeRemoteProgress(remote: readonly PlaybackProgressRecord[], askedAt?: Date): Promise<void> {
    return this.runExclusive(async () => {
      const scope = await this.access.readScope();
      if (!scope) return;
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
    this.changes.send(await this.listInProgress());
  }
}

export const playbackProgressRepositoryProvider = provider(
  (ref) => new PlaybackProgressRepository(ref.watch(watchStateAccessProvider)),
);
