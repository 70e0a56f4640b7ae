import { AsyncValue, provider } from '../../platform/providers/providers.ts';
import type { AuthTokens } from './auth_tokens.ts';

export interface AccountUser {
  readonly id: string;
  readonly email: string;
  readonly emailVerified: boolean;
  readonly createdAt: Date;
}

export interface AccountSession {
  readonly user: AccountUser;
  readonly tokens: AuthTokens;
  /** The backend can't be reached: the app runs from what this device kept. */
  readonly offline: boolean;
  /** Taken from this device at the start, before the backend was asked. */
  readonly restoredFromDevice: boolean;
}

/** Who is signed in; none for a guest. A guest by itself: the app hands in what the account knows. */
export const signedInSessionProvider = provider<AsyncValue<AccountSession | undefined>>(() =>
  AsyncValue.data(undefined),
);
