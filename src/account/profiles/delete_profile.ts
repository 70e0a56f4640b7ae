import type { Reader } from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { changeGuarded } from './guarded_profile.ts';
import type { Profile } from './profile.ts';
import { profileEditingApiProvider } from './profile_editing_api.ts';
import { profileSessionProvider } from './profile_session.ts';
import { rememberedProfileProvider } from './remembered_profile.ts';

/** Deletes a profile for good, a guarded one with the account's password. Where it was in use, another one is to be chosen. */
export async function deleteProfile(
  providers: Reader,
  { id }: Profile,
  accountPassword?: string,
): Promise<void> {
  const api = providers.read(profileEditingApiProvider);
  await changeGuarded(providers, id, accountPassword, () => api.deleteProfile(id));
  const remembered = await providers.read(rememberedProfileProvider.future);
  if (remembered.profileId === id)
    await providers.read(rememberedProfileProvider.notifier).forget();
  if (providers.read(profileSessionProvider).value?.profile.id === id) {
    providers.read(profileSessionProvider.notifier).clear();
  }
  await reloadAccount(providers);
}

/** Ends when the app knows the account as the backend has it now. */
export async function reloadAccount(providers: Reader): Promise<void> {
  providers.invalidate(accountBootstrapProvider);
  await providers.read(accountBootstrapProvider.future);
}
