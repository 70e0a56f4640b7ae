import { type AccountUser, signedInSessionProvider } from '../../core/session/account_session.ts';
import { provider } from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from './account_bootstrap.ts';

/** The account's user as the backend told last; none for a guest. */
export const currentAccountUserProvider = provider<AccountUser | undefined>((ref) => {
  const signedIn = ref.watch(signedInSessionProvider, ({ value }) => value?.user);
  const known = ref.watch(accountBootstrapProvider, ({ value }) => value?.user);
  // While another account's data are on their way, the last one's still stand there.
  return known && known.id === signedIn?.id ? known : signedIn;
});
