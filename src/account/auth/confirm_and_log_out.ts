import type { Reader } from '../../platform/providers/providers.ts';
import { accountSessionProvider } from './account_session.ts';

/** Signs out if the question, which its caller asks, is answered with yes. */
export async function confirmAndLogOut(
  providers: Reader,
  confirm: () => Promise<boolean>,
): Promise<void> {
  if (await confirm()) await providers.read(accountSessionProvider.notifier).signOut();
}
