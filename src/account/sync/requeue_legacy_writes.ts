import { clockProvider } from '../../core/environment/clock.ts';
import { type SyncChange, syncOpOf } from '../../core/outbox/queue_sync_op.ts';
import { requeueFlagKey } from '../../core/outbox/requeue_flag.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { sourceDelete } from '../../sources/records/source_sync_change.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { storageKeyOf } from '../../sources/store/storage_keys.ts';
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
  if ((await preferences.readStoredBool(flag)) === true) return;
  const now = providers.read(clockProvider)();
  const changes = await unsentChanges(providers, scope);
  await queue.enqueueMissing(
    scope,
    changes.map((change) => syncOpOf(change, now)),
  );
  await preferences.writeStoredBool(flag, true);
}

async function unsentChanges(providers: Reader, scope: UserScope): Promise<SyncChange[]> {
  const favorites = await providers.read(favoritesRepositoryProvider).listStored(scope);
  const progress = await providers.read(playbackProgressRepositoryProvider).listStored(scope);
  const sources = await providers
    .read(sourceStorageProvider)
    .readOwn(storageKeyOf(scope.accountId));
  return [
    ...favorites
      .filter(({ syncState }) => syncState !== 'synced')
      .map((record) => favoriteSyncChange(record, record.syncState === 'pendingDelete')),
    ...progress
      .filter(({ syncState }) => syncState !== 'synced')
      .map((record) =>
        progressSyncChange({
          identity: record.identity,
          action: record.syncState === 'pendingDelete' ? 'delete' : 'put',
          record,
        }),
      ),
    ...sources
      .filter(({ syncState }) => syncState === 'pendingDelete')
      .map(({ id }) => sourceDelete(id)),
  ];
}
