import { provider } from '../../platform/providers/providers.ts';
import { signedInSessionProvider } from './account_session.ts';

/**
 * Aborted when whoever is signed in leaves: for work whose result the next one must not get. What a guest has
 * begun goes on for the account that he signs in to.
 */
export const signOutSignalProvider = provider((ref) => {
  const leaving = new AbortController();
  ref.listenTo(
    signedInSessionProvider,
    ({ value }) => value?.user.id,
    (_, previousId) => {
      if (previousId === undefined) return;
      leaving.abort();
      ref.invalidateSelf();
    },
  );
  return leaving.signal;
});
