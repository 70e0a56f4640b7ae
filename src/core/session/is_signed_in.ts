/*
 * Reduces the session to a yes or no: an undefined value means no.
 */
import { provider } from '../../platform/providers/providers.ts';
import { signedInSessionProvider } from './account_session.ts';

export const isSignedInProvider = provider((ref) =>
  ref.watch(signedInSessionProvider, ({ value }) => value !== undefined),
);
