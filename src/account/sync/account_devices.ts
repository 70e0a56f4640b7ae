import { asyncProvider } from '../../platform/providers/providers.ts';
import type { AccountDevice } from './account_device.ts';
import { syncApiProvider } from './sync_api.ts';
import { syncScopeProvider } from './sync_scope.ts';

/** Where the account is open, or was. None while the backend can't tell. */
export const accountDevicesProvider = asyncProvider<readonly AccountDevice[]>(async (ref) => {
  if (!ref.watch(syncScopeProvider)) return [];
  return ref
    .watch(syncApiProvider)
    .devices()
    .catch(() => []);
});
