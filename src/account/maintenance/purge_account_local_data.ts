import { failedStreamsProvider } from '../../catalog/ranking/failed_streams.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { syncOpCoalesceKey } from '../../core/outbox/sync_op.ts';
import { syncQueueDatabaseProvider } from '../../core/outbox/sync_queue_database.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { localSettingsStoreProvider } from '../../core/settings/local_settings_store.ts';
import { forgetDeletedRows } from '../../core/storage/forget_deleted_rows.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { purgeSourceDerivedData } from '../../indexing/refresh/purge_source_derived_data.ts';
import { sourceIndexingCoordinatorProvider } from '../../indexing/source_indexing_coordinator.ts';
import { epgRepositoryProvider } from '../../live/epg/epg_repository.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { SourceRecord } from '../../sources/records/source_record.ts';
import { sourceDelete } from '../../sources/records/source_sync_change.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { storageKeyOf } from '../../sources/store/storage_keys.ts';
import { epgBindingRepositoryProvider } from '../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { watchStateDatabaseProvider } from '../../watch_state/watch_state_database.ts';
import { rememberedProfileStoreProvider } from '../profiles/remembered_profile_store.ts';
import type { AccountTraces } from './leaving_account.ts';
import { removeLivePreferences } from './remove_live_preferences.ts';
import { runEachStep } from './run_each_step.ts';

/** Deletes what an account, and guests before it, left on this device. To be called when it is signed out. */
export async function purgeAccountLocalData(
  providers: Reader,
  { accountId, sourceIds, isAccountDeleted }: AccountTraces,
): Promise<void> {
  const id = accountId.trim();
  if (id === '') return;
  const sources = providers.read(sourceStorageProvider);
  // Nobody comes back for the rest when one of them fails.
  await runEachStep([
    // Not what a guest has added since, where the app ended in the middle of this.
    () => sources.removeGuestSources(sourceIds),
    () => (isAccountDeleted ? sources.removeAccountSources(id) : keepUntoldSources(providers, id)),
    // After the lists, or a source that is to be read would be kept.
    () => purgeCatalogues(providers, sourceIds),
    () => providers.read(hostProvider).files.deleteDamagedCopies(),
    // Or the backend's changes up to now would never come back.
    () => providers.read(syncQueueStoreProvider).clearAllCursors(),
    () => providers.read(favoritesRepositoryProvider).deleteAllForAccount(id),
    () => providers.read(playbackProgressRepositoryProvider).deleteAllForAccount(id),
    () => providers.read(epgBindingRepositoryProvider).deleteAllForAccount(id),
    () => removeLivePreferences(providers.read(keyValueStoreProvider), id),
    () => providers.read(failedStreamsProvider.notifier).clear(),
    () => providers.read(rememberedProfileStoreProvider).forget(id),
    () => resetPersonalSettings(providers, id),
    ...(isAccountDeleted ? [() => forgetDeletedAccount(providers, id)] : []),
    () => overwriteDeletedRows(providers),
  ]);
}

/** Ids of channels and films may hold the password of their playlist. */
async function overwriteDeletedRows(providers: Reader): Promise<void> {
  for (const shared of [syncQueueDatabaseProvider, watchStateDatabaseProvider]) {
    await forgetDeletedRows(await providers.read(shared).open());
  }
  await forgetDeletedRows(await providers.read(epgRepositoryProvider).database());
}

/** Nobody signs in to it again: what it never sent goes, and whatever bears its name. */
async function forgetDeletedAccount(providers: Reader, accountId: string): Promise<void> {
  await providers.read(syncQueueStoreProvider).forgetAccount(accountId);
  const preferences = providers.read(keyValueStoreProvider);
  for (const key of await preferences.storedKeys()) {
    if (`${key}.`.includes(`.${accountId}.`)) await preferences.removeStoredKey(key);
  }
}

/** What the backend never heard of is there again when the account is: nobody else knows it. */
async function keepUntoldSources(providers: Reader, accountId: string): Promise<void> {
  const sources = providers.read(sourceStorageProvider);
  const queue = providers.read(syncQueueStoreProvider);
  const scope = { accountId, profileId: '' };
  const told = [queue.pendingKeys(scope, ['delete']), queue.refusedKeys(scope, 'delete')];
  // An outbox that can't be read keeps no password here.
  const toldKeys = await Promise.all(told).catch(() => []);
  const toldDeletions = new Set(toldKeys.flatMap((keys) => [...keys]));
  const key = storageKeyOf(accountId);
  const untold = (await sources.readOwn(key)).flatMap((record) => {
    if (SourceRecord.isUntold(record)) return [SourceRecord.neverIndexed(record)];
    const isForgotten =
      record.syncState === 'pendingDelete' &&
      !toldDeletions.has(syncOpCoalesceKey(sourceDelete(record.id)));
    // Its id is enough: nobody needs its address and password any more.
    return isForgotten ? [SourceRecord.deleted(SourceRecord.fromJson({ id: record.id }))] : [];
  });
  if (untold.length === 0) await sources.removeAccountSources(accountId);
  else await sources.change(key, () => untold);
}

async function purgeCatalogues(providers: Reader, sourceIds: readonly string[]): Promise<void> {
  if (sourceIds.length === 0) return;
  await providers.read(sourceIndexingCoordinatorProvider).changeCatalogues(async () => {
    for (const sourceId of sourceIds) await purgeSourceDerivedData(providers, sourceId);
  });
}

async function resetPersonalSettings(providers: Reader, accountId: string): Promise<void> {
  const settings = providers.read(localSettingsStoreProvider);
  await settings.forgetProfiles(accountId);
  await settings.saveAndQueueSync({
    localeOverride: undefined,
    preferredAudioLanguageCode: undefined,
    autoplayNextEpisode: true,
    subtitleMode: 'off',
    // The next one's sources may refuse it.
    userAgent: '',
  });
  providers.invalidate(appSettingsProvider);
}
