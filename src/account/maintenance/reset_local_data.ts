import { failedStreamsProvider } from '../../catalog/ranking/failed_streams.ts';
import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { userScopeReaderProvider } from '../../core/session/user_scope.ts';
import { applicationSupportPathProvider } from '../../core/storage/application_support_path.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { sourceIndexingCoordinatorProvider } from '../../indexing/source_indexing_coordinator.ts';
import {
  liveGroupOrderProvider,
  liveGroupVisibilityProvider,
} from '../../live/groups/live_group_preferences.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { ACCOUNT_KEY_PREFIX } from '../../sources/store/storage_keys.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import {
  WATCH_STATE_FILE,
  watchStateDatabaseProvider,
} from '../../watch_state/watch_state_database.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { isServerAwayError } from '../auth/server_errors.ts';
import { profileSessionProvider } from '../profiles/profile_session.ts';
import { queueAllOfSources, queueUnsentProfileData } from '../sync/queue_unsent_ops.ts';
import { runPausedProvider } from '../sync/run_paused.ts';
import { syncEngineRunProvider } from '../sync/sync_runner.ts';
import { deleteCataloguesAndGuides } from './delete_catalogues_and_guides.ts';
import type { MaintenanceOutcome } from './maintenance_notifier.ts';
import { indexSources } from './rebuild_catalogue.ts';
import { removeGroupPreferences } from './remove_live_preferences.ts';
import { runEachStep } from './run_each_step.ts';

/** Begins everything that this device keeps anew, but for changes that the backend has yet to hear of. */
export async function resetLocalData(providers: Reader): Promise<MaintenanceOutcome> {
  // Without the passwords a list looks empty, and what was never sent would go with it.
  await providers.read(hostProvider).secrets.readAll();
  await providers
    .read(syncEngineRunProvider)({ force: true })
    .catch(() => undefined);
  const coordinator = providers.read(sourceIndexingCoordinatorProvider);
  const deletion = providers.read(runPausedProvider)(() =>
    coordinator.changeCatalogues(() => deleteLocalData(providers)),
  );
  // Also after a failure: what is gone by then comes back.
  await Promise.allSettled([deletion]);
  const isRestored = await restoreAccount(providers);
  await indexSources(providers);
  providers.invalidate(liveGroupVisibilityProvider);
  providers.invalidate(liveGroupOrderProvider);
  await deletion;
  return isRestored ? 'success' : 'offline';
}

function deleteLocalData(providers: Reader): Promise<void> {
  return runEachStep([
    () => deleteWatchState(providers),
    () => deleteCataloguesAndGuides(providers),
    () => providers.read(hostProvider).files.deleteDamagedCopies(),
    () => deleteSources(providers),
    () => removeGroupPreferences(providers.read(keyValueStoreProvider)),
    () => providers.read(failedStreamsProvider.notifier).clear(),
    () => providers.read(syncQueueStoreProvider).clearAllCursors(),
  ]);
}

/** Where what was never sent finds no place in the outbox, the lists stay. */
async function deleteSources(providers: Reader): Promise<void> {
  // Also of accounts that aren't signed in now.
  for (const key of await providers.read(keyValueStoreProvider).storedKeys()) {
    if (!key.startsWith(ACCOUNT_KEY_PREFIX)) continue;
    const accountId = key.slice(ACCOUNT_KEY_PREFIX.length);
    // The next profile in use takes it over.
    await queueAllOfSources(providers, { accountId, profileId: '' });
  }
  await providers.read(sourceStorageProvider).removeAllSources();
}

async function deleteWatchState(providers: Reader): Promise<void> {
  const scope = await providers.read(userScopeReaderProvider)();
  const queued = scope && queueUnsentProfileData(providers, scope);
  // It may be damaged, which is why it goes.
  await queued?.catch((error: unknown) =>
    reportHandledError(error, { message: 'Failed to queue unsent changes before a reset' }),
  );
  await providers.read(watchStateDatabaseProvider).close();
  const folder = await providers.read(applicationSupportPathProvider)();
  await providers.read(hostProvider).databases.delete(`${folder}/${WATCH_STATE_FILE}`);
  await providers.read(favoritesRepositoryProvider).emitChanged();
  await providers.read(playbackProgressRepositoryProvider).emitChanged();
}

/** Answers whether the backend gave back what it has. A guest has nothing there. */
async function restoreAccount(providers: Reader): Promise<boolean> {
  try {
    await providers.read(accountBootstrapProvider.notifier).refresh();
    await providers.read(profileSessionProvider.notifier).restoreData();
    return true;
  } catch (error) {
    // Whoever signed out meanwhile wants none of it on this device.
    if (!providers.read(signedInSessionProvider).value) return true;
    if (error instanceof OrvyApiException || isServerAwayError(error)) return false;
    throw error;
  }
}
