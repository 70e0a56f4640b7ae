import type { Reader } from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { profileSessionProvider } from './profile_session.ts';

/** Loads the account and the profile in use anew. Fails when the backend refuses the account. */
export async function refreshSyncAction(providers: Reader): Promise<void> {
  providers.invalidate(accountBootstrapProvider);
  await providers.read(accountBootstrapProvider.future);
  await providers.read(profileSessionProvider.notifier).refreshBootstrap();
}
