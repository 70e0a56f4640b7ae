import { AsyncNotifier, asyncNotifierProvider } from '../../platform/providers/providers.ts';
import type { AuthTokens } from '../../core/session/auth_tokens.ts';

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

/** Who is signed in; none for a guest. */
export class AccountSessionNotifier extends AsyncNotifier<AccountSession | undefined> {
  build(): AccountSession | undefined {
    return undefined;
  }
}

export const accountSessionProvider = asyncNotifierProvider(AccountSessionNotifier);
