/*
 * Builds the conditions, values and statements that address rows of playback_progress by account,
 * profile and title, down to a single episode. The conditions hold only placeholders, so each has
 * to be run with the values function that belongs to it: the arrays follow the order of the
 * question marks, and a change to one side needs the same change on the other.
 */
import type { UserScope } from '../core/session/user_scope.ts';
import { replaceRow } from '../core/storage/replace_row.ts';
import type { SqlStatement, SqlValue } from '../platform/host/databases.ts';
import type { ContentIdentity } from './content_identity.ts';
import { type PlaybackProgressRecord, progressRow } from './playback_progress_record.ts';

/** A title with all its episodes. */
export type ProgressLookupKey = Pick<ContentIdentity, 'provider' | 'mediaType' | 'contentId'>;

/** The rows of a title with all its episodes. */
export const OF_TITLE =
  'account_id = ? AND profile_id = ? AND provider = ? AND media_type = ? AND content_id = ?';
/** One row: that of an episode, or of the title itself. */
export const OF_IDENTITY = `${OF_TITLE} AND season_number IS ? AND episode_number IS ?`;

export function titleValues(scope: UserScope, title: ProgressLookupKey): SqlValue[] {
  return [scope.accountId, scope.profileId, title.provider, title.mediaType, title.contentId];
}

export function identityValues(scope: UserScope, identity: ContentIdentity): SqlValue[] {
  const { seasonNumber, episodeNumber } = identity;
  // Absent numbers must become null. IS matches null with null, so a film finds the row of the
  // title itself, where = would find nothing.
  return [...titleValues(scope, identity), seasonNumber ?? null, episodeNumber ?? null];
}

export function progressReplacement(
  scope: UserScope,
  record: PlaybackProgressRecord,
): SqlStatement {
  return replaceRow('playback_progress', progressRow(scope, record));
}

export function progressRemoval(scope: UserScope, identity: ContentIdentity): SqlStatement {
  return {
    sql: `DELETE FROM playback_progress WHERE ${OF_IDENTITY}`,
    values: identityValues(scope, identity),
  };
}
