import { signedInSessionProvider } from '../../../core/session/account_session.ts';
import { provider } from '../../../platform/providers/providers.ts';

/** Somebody is signed in, but the backend can't be reached. Not yet asked doesn't count. */
export const homeOfflineSessionProvider = provider((ref) =>
  ref.watch(
    signedInSessionProvider,
    ({ value }) => value !== undefined && value.offline && !value.restoredFromDevice,
  ),
);
