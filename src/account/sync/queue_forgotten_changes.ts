import { clockProvider } from '../../core/environment/clock.ts';
import { type SyncChange, syncOpOf, syncTriggerProvider } from '../../core/outbox/queue_sync_op.ts';
import { syncOpCoalesceKey } from '../../core/outbox/sync_op.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourceDelete, sourcePut } from '../../sources/records/source_sync_change.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { storageKeyOf } from '../../sources/store/storage_keys.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { progressSyncChange } from '../../watch_state/remote_progress.ts';
import { profileListProvider } from '../profiles/profile_list.ts';

/**
 * Queues what the backend still has to hear of although nothing waits to tell it: sources that were
 * added before a profile was chosen, and positions that turned out to be further on this device.
 */
export async function queueForgottenPuts(providers: Reader, scope: UserScope): Promise<void> {
  const sources = await readSources(providers, scope);
  const progress = await providers.read(playbackProgressRepositoryProvider).listStored(scope);
  const puts = [
    ...sources.filter(isUnsent).map(sourcePut),
    ...progress
      .filter(isUnsent)
      .map((record) => progressSyncChange({ identity: record.identity, action: 'put', record })),
  ];
  if (await queueMissing(providers, scope, puts)) providers.read(syncTriggerProvider).send();
}

/**
 * The same for what was done to the account: deletions that a kill kept from the outbox, and whatever
 * waits there for a profile that is gone. Before each pull, which would bring it back.
 */
export async function queueForgottenAccountChanges(
  providers: Reader,
  scope: UserScope,
): Promise<void> {
  const profileIds = providers.read(profileListProvider).map(({ id }) => id);
  // An empty list may be one that was left out.
  if (profileIds.includes(scope.profileId)) {
    await providers.read(syncQueueStoreProvider).takeOverAccountOps(scope, profileIds);
  }
  const sources = await readSources(providers, scope);
  const deleted = sources.filter(({ syncState }) => syncState === 'pendingDelete');
  await queueMissing(
    providers,
    scope,
    deleted.map(({ id }) => sourceDelete(id)),
  );
}

function readSources(providers: Reader, { accountId }: UserScope) {
  return providers.read(sourceStorageProvider).readOwn(storageKeyOf(accountId));
}

/** Answers whether there was anything to queue. */
async function queueMissing(
  providers: Reader,
  scope: UserScope,
  found: readonly (SyncChange | undefined)[],
): Promise<boolean> {
  const changes = found.filter((change) => change !== undefined);
  if (changes.length === 0) return false;
  const queue = providers.read(syncQueueStoreProvider);
  const refusedKeys = await queue.refusedKeys(scope);
  const now = providers.read(clockProvider)();
  const ops = changes
    // What the backend refused once it would refuse at each start.
    .filter((change) => !refusedKeys.has(syncOpCoalesceKey(change)))
    .map((change) => syncOpOf(change, now));
  // What was changed or deleted since it was read here stays so.
  if (ops.length > 0) await queue.enqueueMissing(scope, ops);
  return ops.length > 0;
}

function isUnsent({ syncState }: { readonly syncState: string }): boolean {
  return syncState === 'pendingUpsert';
}
