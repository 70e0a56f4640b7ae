import { provider } from '../../platform/providers/providers.ts';
import { accountSessionProvider } from '../../account/auth/account_session.ts';

export const isSignedInProvider = provider((ref) =>
  ref.watch(accountSessionProvider, ({ value }) => value !== undefined),
);
