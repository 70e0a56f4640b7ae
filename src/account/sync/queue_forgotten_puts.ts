import { clockProvider } from '../../core/environment/clock.ts';
import { type SyncChange, syncOpOf, syncTriggerProvider } from '../../core/outbox/queue_sync_op.ts';
import { syncOpCoalesceKey } from '../../core/outbox/sync_op.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourcePut } from '../../sources/records/source_sync_change.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { storageKeyOf } from '../../sources/store/storage_keys.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { progressSyncChange } from '../../watch_state/remote_progress.ts';

/**
 * Queues what the backend still has to hear of although nothing waits to tell it: sources that were
 * added before a profile was chosen, and positions that turned out to be further on this device.
 */
export async function queueForgottenPuts(providers: Reader, scope: UserScope): Promise<void> {
  const sources = await providers
    .read(sourceStorageProvider)
    .readOwn(storageKeyOf(scope.accountId));
  const progress = await providers.read(playbackProgressRepositoryProvider).listStored(scope);
  const puts = [
    ...sources.filter(isUnsent).map(sourcePut),
    ...progress
      .filter(isUnsent)
      .map((record) => progressSyncChange({ identity: record.identity, action: 'put', record })),
  ].filter((change): change is SyncChange => change !== undefined);
  if (puts.length === 0) return;
  const queue = providers.read(syncQueueStoreProvider);
  const refusedKeys = await queue.refusedKeys(scope);
  const now = providers.read(clockProvider)();
  const ops = puts
    // What the backend refused once it would refuse at each start.
    .filter((put) => !refusedKeys.has(syncOpCoalesceKey(put)))
    .map((put) => syncOpOf(put, now));
  if (ops.length === 0) return;
  // What was changed or deleted since it was read here stays so.
  await queue.enqueueMissing(scope, ops);
  providers.read(syncTriggerProvider).send();
}

function isUnsent({ syncState }: { readonly syncState: string }): boolean {
  return syncState === 'pendingUpsert';
}
