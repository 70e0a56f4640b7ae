import type { AccountUser } from '../../core/session/account_session.ts';
import { provider } from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from './account_bootstrap.ts';
import { accountSessionProvider } from './account_session.ts';

/** The account's user as the backend told last; none for a guest. */
export const currentAccountUserProvider = provider<AccountUser | undefined>(
  (ref) =>
    ref.watch(accountBootstrapProvider, ({ value }) => value?.user) ??
    ref.watch(accountSessionProvider, ({ value }) => value?.user),
);
