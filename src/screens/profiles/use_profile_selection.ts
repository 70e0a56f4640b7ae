/*
 * Carries out the choice of a profile, whether somebody taps one or the page opens one by itself
 * at the start. Both ways run through `chooseProfile`, which lets one choice run at a time, may
 * ask for a PIN and afterwards reads the session to see whether the profile is open. The hook
 * hands back the busy id and the remember switch for the page to show.
 */
import { useEffect, useEffectEvent, useRef, useState } from 'react';
import type { Profile } from '../../account/profiles/profile.ts';
import { profileSessionProvider } from '../../account/profiles/profile_session.ts';
import { rememberedProfileProvider } from '../../account/profiles/remembered_profile.ts';
import { selectProfileInteractively } from '../../account/profiles/select_profile_interactively.ts';
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { useTexts } from '../../core/texts/use_texts.ts';
import { useAppSnackBar } from '../../orvy_design/notices/use_app_snack_bar.ts';
import { useIsShown } from '../../orvy_design/pages/use_is_shown.ts';
import { useLeavingSignal } from '../../orvy_design/pages/use_leaving_signal.ts';
import { useAfterNextFrame } from '../../platform/frames/use_after_next_frame.ts';
import { useRouter } from '../../platform/navigator/use_page.ts';
import { useProvider, useProviders } from '../../platform/providers/react.tsx';
import { promptPin } from './prompt_pin.tsx';

export const ProfileSelectionPageMode = enumeration('ProfileSelectionPageMode', [
  'startup',
  'inApp',
]);
export type ProfileSelectionPageMode = ValueOf<typeof ProfileSelectionPageMode>;

export interface ProfileSelectionProps {
  /** At the start, the app opens by itself once a profile is in use. */
  readonly mode: ProfileSelectionPageMode;
  /** The remembered profile whose PIN is asked first. */
  readonly pinProfileId?: string;
}

/** Opens the profile that somebody chooses, and the one that needs no choice. */
export function useProfileSelection(
  { mode, pinProfileId }: ProfileSelectionProps,
  profiles: readonly Profile[],
) {
  const { profiles: texts } = useTexts();
  const router = useRouter();
  const providers = useProviders();
  const showAppSnackBar = useAppSnackBar();
  const remembered = useProvider(rememberedProfileProvider, ({ value }) => value);
  // Undefined until the switch is touched; from then on it outweighs what was remembered.
  const [wish, setRemember] = useState<boolean>();
  const [busyId, setBusyId] = useState<string>();
  const later = useAfterNextFrame();
  const isShown = useIsShown();
  const leaving = useLeavingSignal();
  // A ref changes at once, whereas state waits for a render, so a second tap in between is stopped
  // too.
  const isChoosing = useRef(false);
  // On when a profile is remembered or nothing was declined; off when there is no remembered
  // profile and `declined` is true.
  const remember = wish ?? (remembered?.profileId !== undefined || !remembered?.declined);

  const chooseProfile = async (profile: Profile) => {
    if (isChoosing.current) return;
    isChoosing.current = true;
    setBusyId(profile.id);
    await selectProfileInteractively(
      providers,
      {
        isOpen: isShown,
        // At the start the page may go and come back while the account is read.
        leaving: mode === 'inApp' ? leaving() : undefined,
        promptProfilePin: (name, errorText) =>
          promptPin(providers, router, { title: texts.pinOf(name), errorText }),
        showError: showAppSnackBar,
      },
      { profile, mode: remembered?.mode, remember, updateRemembered: true },
    );
    isChoosing.current = false;
    // The page may have gone during the wait, and then it must not navigate any more.
    if (!isShown()) return;
    setBusyId(undefined);
    // Asks the session itself, since a choice can end without opening anything, as when the PIN is
    // given up. The page then stays, ready for another try.
    const isOpen = providers.read(profileSessionProvider).value?.profile.id === profile.id;
    if (mode === 'inApp' && isOpen && !router.pop()) router.go('/home');
  };

  // Reads the profiles of the latest render, although the effect that calls it does not list them.
  const chooseByItself = useEffectEvent(() => {
    if (mode === 'inApp') return;
    const [only] = profiles;
    const asked = profiles.find(({ id }) => id === pinProfileId);
    // The profile whose PIN is to be asked goes first. Failing that, a single profile opens if it
    // has no PIN; with two or more, somebody has to choose.
    if (asked) void chooseProfile(asked);
    else if (only && profiles.length === 1 && !only.isProtected) void chooseProfile(only);
  });
  // Only at first: whoever deletes the others goes on when he wants to.
  useEffect(() => later(() => chooseByItself()), [later]);
  return {
    busyId,
    remember,
    setRemember,
    chooseProfile: (one: Profile) => void chooseProfile(one),
  };
}
