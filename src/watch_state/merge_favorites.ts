import { sameValue } from '../platform/providers/same_value.ts';
import type { FavoriteKey, FavoriteRecord } from './favorite_record.ts';

type Favorites = readonly FavoriteRecord[];

interface FavoriteChanges {
  readonly written: Favorites;
  readonly removed: Favorites;
}

/** Settles the stored favourites of a profile against the backend's whole list. */
export function mergeFavorites(
  stored: Favorites,
  remote: Favorites,
  askedAt?: Date,
): FavoriteChanges {
  const own = new Map(stored.map((record) => [keyOf(record), record]));
  const listed = new Set(remote.map(keyOf));
  const written = remote.flatMap((record) => {
    const local = own.get(keyOf(record));
    if (local && local.syncState !== 'synced') return [];
    // The backend knows it by its id alone.
    const next = local
      ? { ...record, snapshot: local.snapshot, lastPushedAt: local.lastPushedAt }
      : record;
    return sameValue(next, local) ? [] : [next];
  });
  const removed = stored.filter((record) => !listed.has(keyOf(record)) && isGone(record, askedAt));
  return { written, removed };
}

/** What the backend has heard of and doesn't list was deleted elsewhere. */
function isGone({ syncState, lastPushedAt }: FavoriteRecord, askedAt?: Date): boolean {
  return syncState === 'synced' && !(askedAt && lastPushedAt && lastPushedAt >= askedAt);
}

function keyOf({ provider, mediaType, contentId }: FavoriteKey): string {
  return `${provider}|${mediaType}|${contentId}`;
}
