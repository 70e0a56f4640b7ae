/*
 * Names the first profile of an account, then selects and remembers it. The onboarding is
 * completed last, so a failure in an earlier step leaves it open.
 */
import type { Reader } from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { onboardingProgressProvider } from '../onboarding/onboarding_progress_notifier.ts';
import { reloadAccount } from './delete_profile.ts';
import { type ProfileEdit, profileEditingApiProvider } from './profile_editing_api.ts';
import { profileSessionProvider } from './profile_session.ts';
import { rememberedProfileProvider } from './remembered_profile.ts';

/** Gives the only profile of a new account its name, and lets its owner in. */
export async function openFirstProfile(providers: Reader, edit: ProfileEdit): Promise<void> {
  // An account that failed to load counts as unknown here and is asked for once more; a second
  // failure reaches the caller.
  const known = await providers.read(accountBootstrapProvider.future).catch(() => undefined);
  if (!known) await reloadAccount(providers);
  const bootstrap = await providers.read(accountBootstrapProvider.future);
  const [first] = bootstrap?.profiles ?? [];
  if (!first) throw new Error('The account has no profile.');
  await providers.read(profileEditingApiProvider).updateProfile(first.id, edit);
  // Brings the new name into the app's account data before the profile is selected.
  await reloadAccount(providers);
  await providers.read(profileSessionProvider.notifier).select(first.id);
  await providers.read(rememberedProfileProvider.notifier).setRemembered({ profileId: first.id });
  await providers.read(onboardingProgressProvider.notifier).completeOnboarding();
}
