import { clockProvider } from '../../core/environment/clock.ts';
import { syncOpOf } from '../../core/outbox/queue_sync_op.ts';
import { requeueFlagKey } from '../../core/outbox/requeue_flag.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import type { SyncState } from '../../core/outbox/sync_state.ts';
import { unqueuedOpsProvider } from '../../core/outbox/unqueued_ops.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { liveGroupPreferencesRepositoryProvider } from '../../live/groups/live_group_preferences_repository.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { sourceDelete, sourcePut } from '../../sources/records/source_sync_change.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { storageKeyOf } from '../../sources/store/storage_keys.ts';
import { epgBindingRepositoryProvider } from '../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { favoriteSyncChange } from '../../watch_state/remote_favorite.ts';
import { progressSyncChange } from '../../watch_state/remote_progress.ts';

/**
 * Queues what stands in a profile's rows and never found its way into the outbox: earlier versions had
 * none, and a damaged one is begun anew. Once it has come to its end it does nothing more. It never fails.
 */
export type RequeueLegacyWrites = (scope: UserScope) => Promise<void>;

export const requeueLegacyWritesProvider = provider<RequeueLegacyWrites>((ref) => async (scope) => {
  try {
    await requeue(ref, scope);
  } catch (error) {
    reportHandledError(error, { message: 'Failed to requeue writes left unsent by 1.3.0' });
  }
});

async function requeue(providers: Reader, scope: UserScope): Promise<void> {
  const preferences = providers.read(keyValueStoreProvider);
  const queue = providers.read(syncQueueStoreProvider);
  const flag = requeueFlagKey(scope);
  // Only its opening shows that the outbox is damaged, and that takes the flag back.
  await queue.loadCursor(scope);
  await providers.read(unqueuedOpsProvider).queueAll(scope);
  if ((await preferences.readStoredBool(flag)) === true) return;
  await queue.enqueueMissing(scope, await unsentOps(providers, scope));
  await preferences.writeStoredBool(flag, true);
}

async function unsentOps(providers: Reader, scope: UserScope): Promise<SyncOp[]> {
  const now = providers.read(clockProvider)();
  const favorites = await providers.read(favoritesRepositoryProvider).listStored(scope);
  const progress = await providers.read(playbackProgressRepositoryProvider).listStored(scope);
  const sources = await providers
    .read(sourceStorageProvider)
    .readOwn(storageKeyOf(scope.accountId));
  const changes = [
    ...favorites.filter(isUnsent).map((record) => favoriteSyncChange(record, isDeleted(record))),
    ...sources
      .filter(isUnsent)
      .map((record) => (isDeleted(record) ? sourceDelete(record.id) : sourcePut(record))),
    ...(await providers.read(epgBindingRepositoryProvider).unsentChanges(scope)),
    ...(await providers.read(liveGroupPreferencesRepositoryProvider).unsentChanges(scope)),
  ];
  return [
    ...changes.filter((change) => change !== undefined).map((change) => syncOpOf(change, now)),
    // In the order in which they were made: a title may have been removed whole, and watched again.
    ...progress.filter(isUnsent).map((record) => {
      const action = isDeleted(record) ? 'delete' : 'put';
      const change = progressSyncChange({ identity: record.identity, action, record });
      return syncOpOf(change, record.updatedAt);
    }),
  ];
}

interface Tracked {
  readonly syncState: SyncState;
}

function isUnsent({ syncState }: Tracked): boolean {
  return syncState !== 'synced';
}

function isDeleted({ syncState }: Tracked): boolean {
  return syncState === 'pendingDelete';
}
