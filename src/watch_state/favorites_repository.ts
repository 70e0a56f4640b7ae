import type { UserScope } from '../core/session/user_scope.ts';
import { replaceRow } from '../core/storage/replace_row.ts';
import { createWorkQueue } from '../core/storage/work_queue.ts';
import type { SqlStatement } from '../platform/host/databases.ts';
import { provider } from '../platform/providers/providers.ts';
import { Broadcast } from '../platform/streams/broadcast.ts';
import { type FavoriteKey, FavoriteRecord, rowToFavorite } from './favorite_record.ts';
import { mergeFavorites } from './merge_favorites.ts';
import { favoriteSyncChange } from './remote_favorite.ts';
import { type WatchStateAccess, watchStateAccessProvider } from './watch_state_access.ts';

const OF_SCOPE = 'account_id = ? AND profile_id = ?';
const OF_TITLE = `${OF_SCOPE} AND provider = ? AND media_type = ? AND content_id = ?`;

/** The favourites of the profile in use. Without one there are none, and changes do nothing. */
export class FavoritesRepository {
  /** Tells the whole list after each change. */
  readonly changes = new Broadcast<readonly FavoriteRecord[]>();
  /** For all writes: each depends on what the one before left. */
  readonly runExclusive = createWorkQueue();

  constructor(private readonly access: WatchStateAccess) {}

  /** The newest first. */
  async listFavorites(): Promise<FavoriteRecord[]> {
    const scope = await this.access.readScope();
    const stored = scope ? await this.listStored(scope) : [];
    return stored.filter(isKept);
  }

  /** Also those that wait to be deleted on the backend. */
  async listStored({ accountId, profileId }: UserScope): Promise<FavoriteRecord[]> {
    const database = await this.access.database.open();
    const rows = await database.query(
      `SELECT * FROM favorites WHERE ${OF_SCOPE} ORDER BY updated_at DESC`,
      [accountId, profileId],
    );
    return rows.map(rowToFavorite);
  }

  async isFavorite(key: FavoriteKey): Promise<boolean> {
    const stored = await this.findStored(key);
    return stored !== undefined && isKept(stored);
  }

  /** Also one that waits to be deleted on the backend. */
  async findStored(key: FavoriteKey, scope?: UserScope): Promise<FavoriteRecord | undefined> {
    const owner = scope ?? (await this.access.readScope());
    return owner && this.find(owner, key);
  }

  /** Adds the favourite, or removes it when it is one. Two quick presses undo each other. */
  async toggle(record: FavoriteRecord): Promise<void> {
    const scope = await this.access.readScope();
    if (!scope) return;
    await this.runExclusive(async () => {
      const stored = await this.find(scope, record);
      const wasFavorite = stored !== undefined && isKept(stored);
      // Whatever ends the app in between, the change is made: the backend sends it back.
      await this.access.queueSyncOp(favoriteSyncChange(record, wasFavorite), scope);
      await this.store(scope, [toggled(stored, record, this.access.clock())]);
      await this.emitChanged();
    });
  }

  /** Writes rows of a profile, and removes others. To be run exclusively. */
  async store(
    scope: UserScope,
    written: readonly FavoriteRecord[],
    removed: readonly FavoriteKey[] = [],
  ): Promise<void> {
    const database = await this.access.database.open();
    await database.batch([
      ...removed.map((key) => removal(scope, key)),
      ...written.map((record) => replaceRow('favorites', FavoriteRecord.toRow(scope, record))),
    ]);
  }

  /**
   * Takes the backend's whole list of a profile over, save what waits to be sent. `askedAt` is when the
   * list was asked for: what was sent since can't be in it.
   */
  mergeRemoteFavorites(
    scope: UserScope,
    remote: readonly FavoriteRecord[],
    askedAt?: Date,
  ): Promise<void> {
    return this.runExclusive(async () => {
      const { written, removed } = mergeFavorites(await this.listStored(scope), remote, askedAt);
      await this.store(scope, written, removed);
      await this.emitChanged();
    });
  }

  /** The channels of a source that are favourites, in whichever profile. */
  async channels(sourceId: string): Promise<FavoriteRecord[]> {
    const database = await this.access.database.open();
    const rows = await database.query(
      `SELECT * FROM favorites
       WHERE media_type = 'live' AND substr(content_id, 1, length(?) + 1) = ? || ':'`,
      [sourceId, sourceId],
    );
    return rows.map(rowToFavorite);
  }

  /** Keeps what favourite channels are called now, in every profile. */
  async nameChannels(
    channels: readonly { readonly id: string; readonly name: string }[],
  ): Promise<void> {
    await this.runExclusive(async () => {
      const database = await this.access.database.open();
      const { changes } = await database.executeMany(
        `UPDATE favorites SET snapshot_title = ?
         WHERE media_type = 'live' AND content_id = ? AND snapshot_title != ?`,
        channels.map(({ id, name }) => [name, id, name]),
      );
      if (changes > 0) await this.emitChanged();
    });
  }

  /** Of every profile; the backend is told nothing. */
  async deleteAllForAccount(accountId: string): Promise<void> {
    const account = accountId.trim();
    if (account === '') return;
    await this.runExclusive(async () => {
      const database = await this.access.database.open();
      await database.execute('DELETE FROM favorites WHERE account_id = ?', [account]);
      await this.emitChanged();
    });
  }

  async emitChanged(): Promise<void> {
    if (this.changes.isHeard) this.changes.send(await this.listFavorites());
  }

  private async find(scope: UserScope, key: FavoriteKey): Promise<FavoriteRecord | undefined> {
    const database = await this.access.database.open();
    const [row] = await database.query(
      `SELECT * FROM favorites WHERE ${OF_TITLE} LIMIT 1`,
      titleValues(scope, key),
    );
    return row && rowToFavorite(row);
  }
}

export const favoritesRepositoryProvider = provider(
  (ref) => new FavoritesRepository(ref.watch(watchStateAccessProvider)),
);

function isKept({ syncState }: FavoriteRecord): boolean {
  return syncState !== 'pendingDelete';
}

function toggled(
  stored: FavoriteRecord | undefined,
  record: FavoriteRecord,
  now: Date,
): FavoriteRecord {
  if (stored && isKept(stored)) return { ...stored, syncState: 'pendingDelete', updatedAt: now };
  // What was a favourite once keeps its first creation time and its id on the backend.
  const { snapshot } = record;
  return { ...(stored ?? record), snapshot, syncState: 'pendingUpsert', updatedAt: now };
}

function removal(scope: UserScope, key: FavoriteKey): SqlStatement {
  return { sql: `DELETE FROM favorites WHERE ${OF_TITLE}`, values: titleValues(scope, key) };
}

function titleValues(scope: UserScope, { provider: by, mediaType, contentId }: FavoriteKey) {
  return [scope.accountId, scope.profileId, by, mediaType, contentId];
}
