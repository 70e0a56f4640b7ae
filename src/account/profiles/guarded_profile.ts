import type { Reader } from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { confirmedProfileProvider } from './confirmed_profile.ts';
import { profileEditingApiProvider } from './profile_editing_api.ts';
import { profileListProvider } from './profile_list.ts';
import { profileSessionProvider } from './profile_session.ts';

/** A change took the PIN of a profile away, and then it failed. */
export class PinLostError extends Error {
  override readonly name = 'PinLostError';

  constructor(cause: unknown) {
    super('The profile has lost its PIN', { cause });
  }
}

/** Whether a new PIN, or the end of the profile, is a matter for whoever knows the account's password. */
export function isGuardedProfile(
  providers: Reader,
  profileId: string,
  profiles = providers.read(profileListProvider),
): boolean {
  const profile = profiles.find(({ id }) => id === profileId);
  const isInUse = providers.read(profileSessionProvider).value?.profile.id === profileId;
  const confirmed = providers.read(confirmedProfileProvider);
  // Opened from this device alone, it may be in use by whoever doesn't know its PIN.
  const isTheirs = isInUse && confirmed.hasAccepted(profileId) && !confirmed.needsPin(profileId);
  return profile?.isProtected === true && !isTheirs;
}

/**
 * Changes a profile, a guarded one only for the right password. It loses its PIN first: nowhere else
 * does the backend check the password.
 */
export async function changeGuarded(
  providers: Reader,
  profileId: string,
  accountPassword: string | undefined,
  change: () => Promise<unknown>,
): Promise<void> {
  if (!isGuardedProfile(providers, profileId) && !(await isGuardedByNow(providers, profileId))) {
    await change();
    return;
  }
  const api = providers.read(profileEditingApiProvider);
  await api.removeProfilePin(profileId, accountPassword ?? '');
  try {
    await change();
  } catch (error) {
    providers.invalidate(accountBootstrapProvider);
    throw new PinLostError(error);
  }
}

/** Another device may have set its PIN a moment ago, and the list of this one may still be on its way. */
async function isGuardedByNow(providers: Reader, profileId: string): Promise<boolean> {
  const account = await providers.read(accountBootstrapProvider.notifier).refresh();
  return isGuardedProfile(providers, profileId, account?.profiles);
}
