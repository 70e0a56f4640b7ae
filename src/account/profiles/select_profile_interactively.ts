import { appSurfaceOf } from '../../core/environment/surface_detection.ts';
import { describeErrorMessage } from '../../core/errors/describe_error.ts';
import { uiLocaleProvider } from '../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { confirmedProfileProvider, isProfileRefusal } from './confirmed_profile.ts';
import type { Profile } from './profile.ts';
import { profileBootProvider } from './profile_boot.ts';
import { profileListProvider, refreshProfileList } from './profile_list.ts';
import { profileSessionProvider } from './profile_session.ts';
import { rememberedProfileProvider } from './remembered_profile.ts';
import type { RememberedProtectedProfileMode } from './remembered_profile_store.ts';

/** The view in which somebody chose a profile. */
export interface ProfilePicker {
  readonly isOpen: () => boolean;
  /** Aborted when somebody goes back, and so keeps the profile in use. */
  readonly leaving?: AbortSignal;
  /** Asks for the PIN, and says what was wrong with the last one. None: the user gave up. */
  readonly promptProfilePin: (
    profileName: string,
    errorText: string | undefined,
  ) => Promise<string | undefined>;
  readonly showError: (text: string) => void;
}

export interface ProfileChoice {
  readonly profile: Profile;
  readonly mode?: RememberedProtectedProfileMode;
  /** The device opens it by itself from now on. */
  readonly remember?: boolean;
  /** Whether `remember` is the user's word. */
  readonly updateRemembered?: boolean;
}

/** Opens the profile that somebody chose. Ends when it is open, or when that was given up. */
export async function selectProfileInteractively(
  providers: Reader,
  picker: ProfilePicker,
  choice: ProfileChoice,
): Promise<void> {
  const { id, name } = choice.profile;
  let { isProtected } = choice.profile;
  for (let errorText: string | undefined; ;) {
    if (isProtected && !picker.isOpen()) return;
    const pin = isProtected ? await picker.promptProfilePin(name, errorText) : undefined;
    if (isProtected && pin === undefined) return;
    try {
      await providers
        .read(profileSessionProvider.notifier)
        .select(id, { pin, forceStartupSync: true, signal: picker.leaving });
      break;
    } catch (error) {
      // A wrong PIN is no news.
      if (isProfileRefusal(error) && !(isProtected && error.isRefusal)) {
        isProtected = await hasPinNow(providers, id);
        if (isProtected) continue;
      }
      if (!picker.isOpen()) return;
      const texts = lookupOrvyL10n(providers.read(uiLocaleProvider));
      errorText = describeErrorMessage(texts, error);
      if (isProtected && appSurfaceOf(providers) !== 'mobile') continue;
      picker.showError(errorText);
      return;
    }
  }
  if (choice.updateRemembered) await remember(providers, choice);
}

/** Another device may have set a PIN, or deleted the profile, since the list was read. */
async function hasPinNow(providers: Reader, profileId: string): Promise<boolean> {
  await refreshProfileList(providers);
  const isListed = providers.read(profileListProvider).some(({ id }) => id === profileId);
  return isListed && providers.read(confirmedProfileProvider).needsPin(profileId);
}

async function remember(providers: Reader, choice: ProfileChoice): Promise<void> {
  const { profile, mode = 'promptPin' } = choice;
  const word = choice.remember ? { profileId: profile.id, mode } : { declined: true };
  await providers.read(rememberedProfileProvider.notifier).setRemembered(word);
  providers.invalidate(profileBootProvider);
}
