/*
 * Makes and changes profiles on the backend and then has the app read them again. The request
 * comes first, so if it fails, nothing is reloaded. After a change the session is refreshed, if it
 * is that profile's, and then the account.
 */
import type { Reader } from '../../platform/providers/providers.ts';
import { confirmedProfileProvider } from './confirmed_profile.ts';
import { reloadAccount } from './delete_profile.ts';
import { changeGuarded } from './guarded_profile.ts';
import { type ProfileEdit, profileEditingApiProvider } from './profile_editing_api.ts';
import { profileSessionProvider } from './profile_session.ts';

/** Makes a profile. Ends when the app shows it. */
export async function createProfile(providers: Reader, edit: ProfileEdit): Promise<void> {
  await providers.read(profileEditingApiProvider).createProfile(edit);
  await reloadAccount(providers);
}

/** Ends when the app shows the change. A new PIN for a guarded profile needs the account's password. */
export async function updateProfile(
  providers: Reader,
  profileId: string,
  edit: ProfileEdit,
  accountPassword?: string,
): Promise<void> {
  // Kept as a function, so that nothing is sent until the guarded or the plain way is chosen.
  const update = () => providers.read(profileEditingApiProvider).updateProfile(profileId, edit);
  if (edit.pin) await changeGuarded(providers, profileId, accountPassword, update);
  else await update();
  await reloadProfile(providers, profileId, edit.pin?.value);
  await reloadAccount(providers);
}

export async function removeProfilePin(
  providers: Reader,
  profileId: string,
  accountPassword: string,
): Promise<void> {
  await providers.read(profileEditingApiProvider).removeProfilePin(profileId, accountPassword);
  await reloadProfile(providers, profileId);
  await reloadAccount(providers);
}

async function reloadProfile(providers: Reader, profileId: string, newPin?: string): Promise<void> {
  // Comes before the check below, because a new PIN has to be learnt for a profile that is not
  // open as well, and before the refresh of one that is.
  if (newPin !== undefined) providers.read(confirmedProfileProvider).learnPin(profileId, newPin);
  if (providers.read(profileSessionProvider).value?.profile.id !== profileId) return;
  await providers.read(profileSessionProvider.notifier).refreshBootstrap();
}
