import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import type { Profile } from './profile.ts';

const NONE: readonly Profile[] = [];

/** The profiles of the account; none while it isn't known, or still another one's is. */
export const profileListProvider = provider((ref) => {
  const userId = ref.watch(signedInSessionProvider, ({ value }) => value?.user.id);
  const bootstrap = ref.watch(accountBootstrapProvider, ({ value }) => value);
  return bootstrap && bootstrap.user.id === userId ? bootstrap.profiles : NONE;
});

/** For whoever finds that another device changed the profiles. Without the backend they stay as they were. */
export async function refreshProfileList(providers: Reader): Promise<void> {
  const account = providers.read(accountBootstrapProvider.notifier);
  await account.refresh().catch(() => undefined);
}
