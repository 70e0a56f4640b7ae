/*
 * Applies the backend's favorite changes to the scope of the cycle. Inside one exclusive run it
 * lists what is stored, reads the pending keys and lets settleChanges split the changes into
 * written and removed records. Both go into a single store call, and only then is the change
 * announced.
 */
import type { Clock } from '../../../core/environment/clock.ts';
import { syncOpCoalesceKey } from '../../../core/outbox/sync_op.ts';
import type { FavoriteRecord } from '../../../watch_state/favorite_record.ts';
import type { FavoritesRepository } from '../../../watch_state/favorites_repository.ts';
import { favoriteSyncIdentity, readRemoteFavorite } from '../../../watch_state/remote_favorite.ts';
import { documentOf, type RecordForm, settleChanges } from './settle_changes.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';

const FORM: RecordForm<FavoriteRecord> = {
  read: (change) => readRemoteFavorite(documentOf(change)),
  keyOf,
};

export function favoritesHandler(favorites: FavoritesRepository, clock: Clock): SyncKindHandler {
  return {
    kind: 'favorite',
    applyChanges: (changes, cycle) =>
      favorites.runExclusive(async () => {
        const stored = await favorites.listStored(cycle.scope);
        const pendingKeys = await cycle.readPendingKeys();
        const { written, removed } = settleChanges(changes, pendingKeys, FORM, stored);
        // Found by the same key that settleChanges uses. A favorite that is stored keeps its own
        // snapshot, and only one that is new to this device takes the snapshot read from the
        // change.
        const known = new Map(stored.map((favorite) => [keyOf(favorite), favorite]));
        const taken = written.map((favorite) => ({
          ...favorite,
          // The backend knows it by its id alone.
          snapshot: known.get(keyOf(favorite))?.snapshot ?? favorite.snapshot,
          lastPushedAt: clock(),
        }));
        await favorites.store(cycle.scope, taken, removed);
        await favorites.emitChanged();
      }),
  };
}

function keyOf(favorite: FavoriteRecord): string {
  return syncOpCoalesceKey({ entity: 'favorite', identity: favoriteSyncIdentity(favorite) });
}
