import type { UserScope } from '../core/session/user_scope.ts';
import type { SqlSession } from '../platform/database/sql_session.ts';
import { sameValue } from '../platform/providers/same_value.ts';
import { type ContentIdentity, storageKey, titleOf } from './content_identity.ts';
import { type PlaybackProgressRecord, rowToProgress } from './playback_progress_record.ts';
import { progressRemoval, progressReplacement } from './playback_progress_statements.ts';
import { resolveProgressConflict } from './resolve_progress_conflict.ts';

/** Settles the stored rows of a profile against the backend's whole list. */
export async function mergeProgress(
  session: SqlSession,
  scope: UserScope,
  remote: readonly PlaybackProgressRecord[],
  askedAt?: Date,
): Promise<void> {
  const rows = await session.query(
    'SELECT * FROM playback_progress WHERE account_id = ? AND profile_id = ?',
    [scope.accountId, scope.profileId],
  );
  const stored = new Map(
    rows.map(rowToProgress).map((record) => [storageKey(record.identity), record]),
  );
  const listed = new Set(remote.map((record) => storageKey(record.identity)));

  const isDeleted = (identity: ContentIdentity): boolean =>
    stored.get(storageKey(identity))?.syncState === 'pendingDelete';

  const writes = remote.flatMap((record) => {
    const { identity } = record;
    // The backend is about to hear of it; a series that was deleted takes all its episodes along.
    if (isDeleted(identity) || isDeleted(titleOf(identity))) return [];
    const local = stored.get(storageKey(identity));
    const next = resolveProgressConflict(local, record);
    // Most are as they were at the last start.
    return sameValue(next, local) ? [] : [progressReplacement(scope, next)];
  });
  const deletions = [...stored]
    .filter(([key, record]) => !listed.has(key) && isKnownToBackend(record, askedAt))
    .map(([, record]) => progressRemoval(scope, record.identity));
  await session.batch([...writes, ...deletions]);
}

/** Then its absence from the list means that it was deleted elsewhere. */
function isKnownToBackend(record: PlaybackProgressRecord, askedAt?: Date): boolean {
  const { syncState, lastPushedAt } = record;
  return syncState === 'synced' && !(askedAt && lastPushedAt && lastPushedAt >= askedAt);
}
