/*
 * Wires the update classes to the host, the backend client and the storage, so that they get what
 * they need through their constructors and know nothing of providers. The service draws on most of
 * it: the api to ask, the store to remember, and two functions that reach the host during a check.
 */
import { apiClientProvider } from '../core/backend/api_client_provider.ts';
import { hasBackendProvider } from '../core/backend/backend_url.ts';
import { hostProvider } from '../core/environment/host_provider.ts';
import { keyValueStoreProvider } from '../core/storage/key_value_store.ts';
import { asyncProvider, provider } from '../platform/providers/providers.ts';
import { AppUpdateApi } from './app_update_api.ts';
import { AppUpdateInstaller } from './app_update_installer.ts';
import { AppUpdateService } from './app_update_service.ts';
import { AppUpdateStateStore } from './app_update_state_store.ts';
import { loadInstallContext } from './install_context.ts';

/** Whether anybody tells this app of new versions; if not, no page speaks of them. */
export const hearsOfUpdatesProvider = asyncProvider(async (ref) => {
  // Both must hold. Without keys the backend is not even looked up, as && stops at the first
  // false.
  const hasKeys = await ref.watch(hostProvider).updates.hasKeys();
  return hasKeys && (await ref.watch(hasBackendProvider.future));
});

export const appUpdateStateStoreProvider = provider(
  (ref) => new AppUpdateStateStore(ref.watch(keyValueStoreProvider)),
);

export const appUpdateApiProvider = provider(
  (ref) => new AppUpdateApi(ref.watch(apiClientProvider)),
);

/**
 * Gives a function instead of a loaded context, so each check loads it anew and a failure to load
 * ends just that check.
 */
export const appUpdateContextLoaderProvider = provider((ref) => {
  const { device } = ref.watch(hostProvider);
  return () => loadInstallContext(device);
});

/**
 * The signature function runs during a check, long after this was built, so it reads the host
 * instead of watching it.
 */
export const appUpdateServiceProvider = provider(
  (ref) =>
    new AppUpdateService(
      ref.watch(appUpdateApiProvider),
      ref.watch(appUpdateStateStoreProvider),
      ref.watch(appUpdateContextLoaderProvider),
      (manifest) => ref.read(hostProvider).updates.isSigned(manifest),
    ),
);

export const appUpdateInstallerProvider = provider(
  (ref) => new AppUpdateInstaller(ref.watch(hostProvider)),
);
