/*
 * Defines a favourite and its form as a row of the favourites table. Provider, media type and
 * content id say which title is meant; the scope is not part of a record and is added only when a
 * row is written. The snapshot goes through its own converters in both directions.
 */
import { SyncState } from '../core/outbox/sync_state.ts';
import type { UserScope } from '../core/session/user_scope.ts';
import { readTime, timeText } from '../core/storage/time_columns.ts';
import { readText } from '../platform/database/row_readers.ts';
import type { SqlRow } from '../platform/host/databases.ts';
import { type ContentSnapshot, rowToSnapshot, snapshotToRow } from './content_snapshot.ts';

/** Which favourite is meant. */
export interface FavoriteKey {
  readonly provider: string;
  /** "movie", "tv" or "live". */
  readonly mediaType: string;
  readonly contentId: string;
}

/** A title or live channel that a profile keeps at hand. */
export interface FavoriteRecord extends FavoriteKey {
  readonly remoteId?: string;
  readonly createdAt?: Date;
  readonly updatedAt: Date;
  /**
   * 'pendingDelete' marks a favourite that was removed but is still stored; code that lists
   * favourites must filter it out.
   */
  readonly syncState: SyncState;
  readonly snapshot: ContentSnapshot;
  readonly lastPushedAt?: Date;
}

/**
 * Shares its name with the interface, so one import serves as both type and value.
 */
export const FavoriteRecord = {
  toRow: (scope: UserScope, record: FavoriteRecord): SqlRow => ({
    account_id: scope.accountId,
    profile_id: scope.profileId,
    provider: record.provider,
    media_type: record.mediaType,
    content_id: record.contentId,
    remote_id: record.remoteId ?? null,
    created_at: timeText(record.createdAt),
    updated_at: timeText(record.updatedAt),
    sync_state: SyncState.textOf(record.syncState),
    ...snapshotToRow(record.snapshot),
    last_pushed_at: timeText(record.lastPushedAt),
  }),
};

/**
 * Account and profile are not carried over, so a caller that reads across profiles can't tell from
 * the record whose it is.
 */
export function rowToFavorite(row: SqlRow): FavoriteRecord {
  return {
    remoteId: readText(row, 'remote_id'),
    provider: readText(row, 'provider') ?? '',
    mediaType: readText(row, 'media_type') ?? 'movie',
    contentId: readText(row, 'content_id') ?? '',
    createdAt: readTime(row, 'created_at'),
    updatedAt: readTime(row, 'updated_at') ?? new Date(0),
    syncState: SyncState.fromText(row['sync_state'], 'synced'),
    snapshot: rowToSnapshot(row),
    lastPushedAt: readTime(row, 'last_pushed_at'),
  };
}
