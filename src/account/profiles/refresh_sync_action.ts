import type { Reader } from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { startupProfileSyncProvider } from '../sync/startup_profile_sync.ts';
import { profileSessionProvider } from './profile_session.ts';

/** Loads the account and the profile in use anew. What this device knows already is no success. */
export async function refreshSyncAction(providers: Reader): Promise<void> {
  await providers.read(accountBootstrapProvider.notifier).refresh();
  await providers.read(profileSessionProvider.notifier).restoreData();
  const { status, errorCode } = providers.read(startupProfileSyncProvider);
  if (status === 'failedUsable') throw new Error(errorCode);
}
