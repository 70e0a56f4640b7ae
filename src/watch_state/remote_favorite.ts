/*
 * Translates favourites between the backend's JSON and the local record. Reading fills gaps with
 * defaults and marks the record as synced, while a change sent out carries only the three
 * identifying values, for a put as well as for a delete.
 */
import type { SyncChange } from '../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../core/outbox/sync_identity.ts';
import { type JsonObject, optionalText, textMember } from '../platform/json/json_object.ts';
import type { FavoriteKey, FavoriteRecord } from './favorite_record.ts';
import { readRemoteTime } from './remote_progress.ts';

/** Reads a favourite as the backend sends it. It comes without a picture or a title. */
export function readRemoteFavorite(json: JsonObject): FavoriteRecord {
  const provider = textMember(json, 'provider', 'tmdb');
  const mediaType = textMember(json, 'media_type', 'movie');
  const contentId = textMember(json, 'content_id', '');
  // The content id doubles as the title, which hasPlaceholderTitle recognises later. A missing or
  // unreadable updated_at becomes the epoch, while createdAt may stay undefined. The snapshot
  // knows only two media types, so a live channel is shown as a movie.
  return {
    remoteId: optionalText(json, 'id'),
    provider,
    mediaType,
    contentId,
    createdAt: readRemoteTime(json, 'created_at'),
    updatedAt: readRemoteTime(json, 'updated_at') ?? new Date(0),
    syncState: 'synced',
    snapshot: { title: contentId, provider, mediaType: mediaType === 'tv' ? 'tv' : 'movie' },
  };
}

export function favoriteSyncIdentity(key: FavoriteKey): SyncIdentity {
  return SyncIdentity.fromValues({
    provider: key.provider,
    media_type: key.mediaType,
    content_id: key.contentId,
  });
}

/** Tells the backend nothing but which title it is. */
export function favoriteSyncChange(key: FavoriteKey, deleted: boolean): SyncChange {
  const identity = favoriteSyncIdentity(key);
  return { entity: 'favorite', action: deleted ? 'delete' : 'put', identity };
}
