import type { AccountUser } from '../../core/session/account_session.ts';
import { asyncNotifierProvider, AsyncNotifier } from '../../platform/providers/providers.ts';

/** What the backend tells of an account at once. */
export interface AccountBootstrap {
  readonly user: AccountUser;
  /** Devices that used the account lately. */
  readonly recentDeviceCount?: number;
}

export class AccountBootstrapNotifier extends AsyncNotifier<AccountBootstrap | undefined> {
  build(): AccountBootstrap | undefined {
    return undefined;
  }
}

export const accountBootstrapProvider = asyncNotifierProvider(AccountBootstrapNotifier);
