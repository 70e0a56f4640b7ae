import { clockProvider } from '../../core/environment/clock.ts';
import { syncOpOf, syncTriggerProvider } from '../../core/outbox/queue_sync_op.ts';
import { type SyncOp, syncOpCoalesceKey } from '../../core/outbox/sync_op.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import type { SyncState } from '../../core/outbox/sync_state.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { liveGroupPreferencesRepositoryProvider } from '../../live/groups/live_group_preferences_repository.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { SourceRecord } from '../../sources/records/source_record.ts';
import { sourceDelete, sourcePut } from '../../sources/records/source_sync_change.ts';
import { isUnsentCopy } from '../../sources/store/merge_remote_sources.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { storageKeyOf } from '../../sources/store/storage_keys.ts';
import { epgBindingRepositoryProvider } from '../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { favoriteSyncChange } from '../../watch_state/remote_favorite.ts';
import { progressSyncChange } from '../../watch_state/remote_progress.ts';
import { sourceRefreshRequestProvider } from '../auth/source_refresh_request.ts';
import { syncScopeProvider } from './sync_scope.ts';

/** Queues what was changed on this device and nothing waits to tell the backend. */
export async function queueUnsentOps(providers: Reader, scope: UserScope): Promise<void> {
  await queueUnsentSources(providers, scope);
  await queueUnsentProfileData(providers, scope);
}

export async function queueUnsentSources(providers: Reader, scope: UserScope): Promise<void> {
  await queueMissing(providers, scope, await unsentSourceOps(providers, scope));
}

/** For a list that is about to forget what was deleted: what waits of a source would bring it back. */
export async function queueDeletionsOfWaiting(providers: Reader, scope: UserScope): Promise<void> {
  const waitingKeys = await providers.read(syncQueueStoreProvider).pendingKeys(scope, ['put']);
  if (waitingKeys.size === 0) return;
  const ops = await unsentSourceOps(providers, scope);
  const isToGo = (op: SyncOp) => op.action === 'delete' && waitingKeys.has(syncOpCoalesceKey(op));
  await queueMissing(providers, scope, ops.filter(isToGo));
}

/** Also what was changed after a change that waits, for a list that goes: nothing else knows it. */
export async function queueAllOfSources(providers: Reader, scope: UserScope): Promise<void> {
  await queueUnsentSources(providers, scope);
  const now = providers.read(clockProvider)();
  const queue = providers.read(syncQueueStoreProvider);
  const refusedKeys = await queue.refusedKeys(scope, 'put');
  for (const record of await readSources(providers, scope)) {
    const isEdited = isUnsent(record) && SourceRecord.unsentFields(record)?.length !== 0;
    const change = isEdited && !isDeleted(record) ? sourcePut(record) : undefined;
    if (!change || refusedKeys.has(syncOpCoalesceKey(change))) continue;
    await queue.enqueue(scope, syncOpOf(change, now));
  }
}

/** Answers whether there was anything. */
export async function queueUnsentProfileData(
  providers: Reader,
  scope: UserScope,
): Promise<boolean> {
  return queueMissing(providers, scope, await unsentProfileOps(providers, scope));
}

/**
 * The same for sources that were changed while no profile was in use or the outbox had no room, and once
 * each time a profile comes into use for all else: positions that turned out to be further on this device,
 * and what a kill kept from the outbox. To be called when all that the backend has was read, or an old copy
 * would take the place of a newer one. Sources are sent next.
 */
export const queueForgottenOpsProvider = provider((ref) => {
  let isDone = false;
  ref.listen(syncScopeProvider, () => (isDone = false));
  return async (scope: UserScope): Promise<void> => {
    await queueUnsentSources(ref, scope);
    if (isDone) return;
    isDone = true;
    try {
      const isAny = await queueUnsentProfileData(ref, scope);
      if (isAny) ref.read(syncTriggerProvider).send();
    } catch (error) {
      isDone = false;
      throw error;
    }
  };
});

/** Leaves out what the backend refused once. Answers whether there was anything else. */
async function queueMissing(
  providers: Reader,
  scope: UserScope,
  unsent: readonly SyncOp[],
): Promise<boolean> {
  if (unsent.length === 0) return false;
  const queue = providers.read(syncQueueStoreProvider);
  const refusedKeys = {
    put: await queue.refusedKeys(scope, 'put'),
    delete: await queue.refusedKeys(scope, 'delete'),
  };
  const ops = unsent.filter((op) => !refusedKeys[op.action].has(syncOpCoalesceKey(op)));
  // What was changed or deleted since it was read here stays so.
  if (ops.length > 0) await queue.enqueueMissing(scope, ops);
  return ops.length > 0;
}

function readSources(
  providers: Reader,
  { accountId }: UserScope,
): Promise<readonly SourceRecord[]> {
  return providers.read(sourceStorageProvider).readOwn(storageKeyOf(accountId));
}

async function unsentSourceOps(providers: Reader, scope: UserScope): Promise<SyncOp[]> {
  const now = providers.read(clockProvider)();
  const records = await readSources(providers, scope);
  const known = records.filter((record) => !SourceRecord.isOnlyHere(record) && !isDeleted(record));
  // What a guest added again is left out when the account's list has been read after the sign-in.
  const isListAwaited = providers.read(sourceRefreshRequestProvider) > 0;
  const isCopy = (record: SourceRecord): boolean =>
    isListAwaited && SourceRecord.isOnlyHere(record) && isUnsentCopy(record, known);
  return records.filter(isUnsent).flatMap((record) => {
    if (isCopy(record)) return [];
    if (isDeleted(record)) return [syncOpOf(sourceDelete(record.id), now)];
    // What was sent of it may have arrived, also where the outbox was lost.
    const { sent, changedFields } = record;
    const change = sourcePut(record, sent ? sent.fields : changedFields);
    return change ? [{ ...syncOpOf(change, now), ...(sent && { opId: sent.opId }) }] : [];
  });
}

async function unsentProfileOps(providers: Reader, scope: UserScope): Promise<SyncOp[]> {
  const now = providers.read(clockProvider)();
  const favorites = await providers.read(favoritesRepositoryProvider).listStored(scope);
  const progress = await providers.read(playbackProgressRepositoryProvider).listStored(scope);
  const changes = [
    ...(await providers.read(epgBindingRepositoryProvider).unsentChanges(scope)),
    ...(await providers.read(liveGroupPreferencesRepositoryProvider).unsentChanges(scope)),
  ];
  return [
    ...changes.map((change) => syncOpOf(change, now)),
    // In the order in which they were made: a title may have been removed whole, and watched again.
    ...favorites
      .filter(isUnsent)
      .map((record) => syncOpOf(favoriteSyncChange(record, isDeleted(record)), record.updatedAt)),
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
