import type { UserScope } from '../core/session/user_scope.ts';
import { replaceRow } from '../core/storage/replace_row.ts';
import type { SqlSession } from '../platform/database/sql_session.ts';
import { provider } from '../platform/providers/providers.ts';
import { Broadcast } from '../platform/streams/broadcast.ts';
import { type FavoriteKey, FavoriteRecord, rowToFavorite } from './favorite_record.ts';
import { favoriteSyncIdentity } from './remote_favorite.ts';
import { type WatchStateAccess, watchStateAccessProvider } from './watch_state_access.ts';

const OF_SCOPE = 'account_id = ? AND profile_id = ?';
const OF_TITLE = `${OF_SCOPE} AND provider = ? AND media_type = ? AND content_id = ?`;

/** The favourites of the profile in use. Without one there are none, and changes do nothing. */
export class FavoritesRepository {
  /** Tells the whole list after each change. */
  readonly changes = new Broadcast<readonly FavoriteRecord[]>();

  constructor(private readonly access: WatchStateAccess) {}

  /** The newest first. */
  async listFavorites(): Promise<FavoriteRecord[]> {
    const scope = await this.access.readScope();
    if (!scope) return [];
    const database = await this.access.database.open();
    const rows = await database.query(
      `SELECT * FROM favorites WHERE ${OF_SCOPE} AND sync_state != ? ORDER BY updated_at DESC`,
      [scope.accountId, scope.profileId, 'pendingDelete'],
    );
    return rows.map(rowToFavorite);
  }

  async isFavorite(key: FavoriteKey): Promise<boolean> {
    const scope = await this.access.readScope();
    const stored = scope && (await this.findFavorite(scope, key));
    return stored !== undefined && stored.syncState !== 'pendingDelete';
  }

  /** Also one that waits to be deleted on the backend. */
  async findFavorite(scope: UserScope, key: FavoriteKey): Promise<FavoriteRecord | undefined> {
    return findIn(await this.access.database.open(), scope, key);
  }

  /** Adds the favourite, or removes it when it is one. */
  async toggle(record: FavoriteRecord): Promise<void> {
    const scope = await this.access.readScope();
    if (!scope) return;
    const database = await this.access.database.open();
    // Read and write in one, so that two quick presses undo each other.
    const wasFavorite = await database.transaction((transaction) =>
      toggleIn(transaction, scope, record, this.access.clock()),
    );
    await this.emitChanged();
    await this.queueFavoriteOp(record, wasFavorite);
  }

  /** Of every profile; the backend is told nothing. */
  async deleteAllForAccount(accountId: string): Promise<void> {
    const account = accountId.trim();
    if (account === '') return;
    const database = await this.access.database.open();
    await database.execute('DELETE FROM favorites WHERE account_id = ?', [account]);
    await this.emitChanged();
  }

  async emitChanged(): Promise<void> {
    this.changes.send(await this.listFavorites());
  }

  async queueFavoriteOp(key: FavoriteKey, deleted: boolean): Promise<void> {
    await this.access.queueSyncOp({
      entity: 'favorite',
      action: deleted ? 'delete' : 'put',
      identity: favoriteSyncIdentity(key),
    });
  }
}

export const favoritesRepositoryProvider = provider(
  (ref) => new FavoritesRepository(ref.watch(watchStateAccessProvider)),
);

async function findIn(
  session: SqlSession,
  scope: UserScope,
  key: FavoriteKey,
): Promise<FavoriteRecord | undefined> {
  const [row] = await session.query(
    `SELECT * FROM favorites WHERE ${OF_TITLE} LIMIT 1`,
    titleValues(scope, key),
  );
  return row && rowToFavorite(row);
}

/** Answers whether it was a favourite before. */
async function toggleIn(
  session: SqlSession,
  scope: UserScope,
  record: FavoriteRecord,
  now: Date,
): Promise<boolean> {
  const stored = await findIn(session, scope, record);
  const wasFavorite = stored !== undefined && stored.syncState !== 'pendingDelete';
  const next: FavoriteRecord = wasFavorite
    ? { ...stored, syncState: 'pendingDelete', updatedAt: now }
    : {
        // What was a favourite once keeps its first creation time and its id on the backend.
        ...(stored ?? record),
        snapshot: record.snapshot,
        syncState: 'pendingUpsert',
        updatedAt: now,
      };
  await session.batch([replaceRow('favorites', FavoriteRecord.toRow(scope, next))]);
  return wasFavorite;
}

function titleValues(scope: UserScope, { provider: by, mediaType, contentId }: FavoriteKey) {
  return [scope.accountId, scope.profileId, by, mediaType, contentId];
}
