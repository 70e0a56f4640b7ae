/*
 * Describes one record of watching progress and carries it to and from a database row. Writing
 * takes account and profile from the scope and turns absent values into null; reading leaves those
 * two out and puts defaults where a required value is missing or unreadable. Both directions have
 * to name the same columns: a field added to one alone is lost on its way through the table.
 */
import { SyncState } from '../core/outbox/sync_state.ts';
import type { UserScope } from '../core/session/user_scope.ts';
import { readTime, timeText } from '../core/storage/time_columns.ts';
import { readFlag, readNumber, readText } from '../platform/database/row_readers.ts';
import type { SqlRow } from '../platform/host/databases.ts';
import type { ContentIdentity } from './content_identity.ts';
import { type ContentSnapshot, rowToSnapshot, snapshotToRow } from './content_snapshot.ts';
import { type KeptVersion, readKeptVersion } from './played_version.ts';

/** How far a title was watched. */
export interface PlaybackProgressRecord {
  readonly remoteId?: string;
  readonly identity: ContentIdentity;
  readonly positionMs: number;
  /**
   * Absent while the length is unknown. That is also what tells an episode laid ready from one
   * restarted at position 0.
   */
  readonly durationMs?: number;
  readonly completed: boolean;
  readonly completedAt?: Date;
  readonly updatedAt: Date;
  /**
   * At 'pendingDelete' the row stays, but lists leave it out. Only a 'synced' record may be
   * dropped by a merge because the backend doesn't list it.
   */
  readonly syncState: SyncState;
  readonly snapshot: ContentSnapshot;
  readonly lastSourceId?: string;
  readonly lastSourceName?: string;
  /** Only of what the viewer chose by hand, or goes on with since. */
  readonly lastCandidateId?: string;
  /**
   * A record pushed at or after the moment a list was asked for survives a merge with that list,
   * even if it is missing there.
   */
  readonly lastPushedAt?: Date;
  /** Grows whenever somebody goes back on purpose, so that a further position elsewhere does not win. */
  readonly generation: number;
  /** The device that made the change; none for this one. */
  readonly originDevice?: string;
  /** What was chosen by hand, else what started unasked. The backend isn't told. */
  readonly lastVersion?: KeptVersion;
}

export function progressRow(scope: UserScope, record: PlaybackProgressRecord): SqlRow {
  const { identity } = record;
  // A title's own record gets null for season and episode, while season 0 stays 0, since ??
  // replaces only null and undefined. Fractions of a millisecond are cut off: 1234.7 is stored as
  // 1234.
  return {
    account_id: scope.accountId,
    profile_id: scope.profileId,
    provider: identity.provider,
    media_type: identity.mediaType,
    content_id: identity.contentId,
    season_number: identity.seasonNumber ?? null,
    episode_number: identity.episodeNumber ?? null,
    remote_id: record.remoteId ?? null,
    position_ms: Math.trunc(record.positionMs),
    duration_ms: record.durationMs === undefined ? null : Math.trunc(record.durationMs),
    completed: record.completed ? 1 : 0,
    completed_at: timeText(record.completedAt),
    updated_at: timeText(record.updatedAt),
    sync_state: SyncState.textOf(record.syncState),
    ...snapshotToRow(record.snapshot),
    last_source_id: record.lastSourceId ?? null,
    last_source_name: record.lastSourceName ?? null,
    last_candidate_id: record.lastCandidateId ?? null,
    last_pushed_at: timeText(record.lastPushedAt),
    generation: record.generation,
    origin_device: record.originDevice ?? null,
    last_version: record.lastVersion ? JSON.stringify(record.lastVersion) : null,
  };
}

export function rowToProgress(row: SqlRow): PlaybackProgressRecord {
  // An unreadable change time becomes 1970, older than any real change, and an unknown sync state
  // becomes 'synced', so it isn't taken for a change still to be sent. An unreadable completion
  // time just stays undefined.
  return {
    remoteId: readText(row, 'remote_id'),
    identity: {
      provider: readText(row, 'provider') ?? 'tmdb',
      mediaType: readText(row, 'media_type') ?? 'movie',
      contentId: readText(row, 'content_id') ?? '',
      seasonNumber: readNumber(row, 'season_number'),
      episodeNumber: readNumber(row, 'episode_number'),
    },
    positionMs: readNumber(row, 'position_ms') ?? 0,
    durationMs: readNumber(row, 'duration_ms'),
    completed: readFlag(row, 'completed'),
    completedAt: readTime(row, 'completed_at'),
    updatedAt: readTime(row, 'updated_at') ?? new Date(0),
    syncState: SyncState.fromText(row['sync_state'], 'synced'),
    snapshot: rowToSnapshot(row),
    lastSourceId: readText(row, 'last_source_id'),
    lastSourceName: readText(row, 'last_source_name'),
    lastCandidateId: readText(row, 'last_candidate_id'),
    lastPushedAt: readTime(row, 'last_pushed_at'),
    generation: readNumber(row, 'generation') ?? 0,
    originDevice: readText(row, 'origin_device'),
    lastVersion: readKeptVersion(readText(row, 'last_version')),
  };
}
