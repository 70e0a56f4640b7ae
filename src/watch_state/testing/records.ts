/*
 * Builds complete progress and favourite records from a content id and the few members a test
 * cares about. The changes are spread last and not merged deeply, so a snapshot or identity given
 * there replaces the default one as a whole.
 */
import type { FavoriteRecord } from '../favorite_record.ts';
import type { PlaybackProgressRecord } from '../playback_progress_record.ts';

const updatedAt = new Date('2026-12-24T19:00:00Z');

export function progressOf(
  contentId: string,
  changes: Partial<PlaybackProgressRecord> = {},
): PlaybackProgressRecord {
  return {
    identity: { provider: 'tmdb', mediaType: 'movie', contentId },
    positionMs: 0,
    completed: false,
    updatedAt,
    syncState: 'synced',
    snapshot: { title: `Film ${contentId}`, provider: 'tmdb', mediaType: 'movie' },
    generation: 0,
    ...changes,
  };
}

export function favoriteOf(
  contentId: string,
  changes: Partial<FavoriteRecord> = {},
): FavoriteRecord {
  return {
    provider: 'tmdb',
    mediaType: 'movie',
    contentId,
    updatedAt,
    syncState: 'pendingUpsert',
    snapshot: { title: `Film ${contentId}`, provider: 'tmdb', mediaType: 'movie' },
    ...changes,
  };
}
