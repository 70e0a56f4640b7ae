import type { Reader } from '../../platform/providers/providers.ts';
import { confirmedProfileProvider } from './confirmed_profile.ts';
import { reloadAccount } from './delete_profile.ts';
import { type ProfileEdit, profileEditingApiProvider } from './profile_editing_api.ts';
import { profileSessionProvider } from './profile_session.ts';

/** Makes a profile, or changes the one with this id. Ends when the app shows it. */
export async function saveProfile(
  providers: Reader,
  profileId: string | undefined,
  edit: ProfileEdit,
): Promise<void> {
  const api = providers.read(profileEditingApiProvider);
  if (profileId === undefined) await api.createProfile(edit);
  else await api.updateProfile(profileId, edit);
  if (profileId !== undefined) await reloadProfile(providers, profileId, edit.pin?.value);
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
  if (newPin !== undefined) providers.read(confirmedProfileProvider).learnPin(profileId, newPin);
  if (providers.read(profileSessionProvider).value?.profile.id !== profileId) return;
  await providers.read(profileSessionProvider.notifier).refreshBootstrap();
}
