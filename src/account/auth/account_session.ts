import type { AccountSession } from '../../core/session/account_session.ts';
import { AsyncNotifier, asyncNotifierProvider } from '../../platform/providers/providers.ts';

export class AccountSessionNotifier extends AsyncNotifier<AccountSession | undefined> {
  build(): AccountSession | undefined {
    return undefined;
  }
}

export const accountSessionProvider = asyncNotifierProvider(AccountSessionNotifier);
