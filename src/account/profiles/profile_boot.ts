/*
 * Works out at start-up whether the app may open on a profile or must first ask for a choice or a
 * PIN. build gathers the account's session, its profile list, the profile in use and the
 * remembered one, and leaves the decision to the pure computeBoot. Where that says ready and no
 * profile is in use yet, build selects the remembered one through selectOnce and answers ready
 * only when this has worked. Selecting changes a provider that build watches, so runs can overlap:
 * they share one selection, and an outdated run changes nothing after computeBoot.
 */
import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { AsyncNotifier, asyncNotifierProvider } from '../../platform/providers/providers.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { confirmedProfileProvider, isProfileRefusal } from './confirmed_profile.ts';
import { endPlaybackProvider } from './end_playback.ts';
import { refreshProfileList } from './profile_list.ts';
import { profileSessionProvider } from './profile_session.ts';
import { rememberedProfileProvider } from './remembered_profile.ts';
import type { RememberedProfile } from './remembered_profile_store.ts';

export const ProfileBootStatus = enumeration('ProfileBootStatus', [
  'ready',
  'selectionRequired',
  'pinRequired',
]);
export type ProfileBootStatus = ValueOf<typeof ProfileBootStatus>;

/** Whether a profile must be chosen before the app opens. */
export interface ProfileBootState {
  readonly status: ProfileBootStatus;
  /** With `pinRequired`: the remembered profile whose PIN is asked. */
  readonly profileId?: string;
}

interface BootFacts {
  readonly hasActiveSession: boolean;
  readonly profileIds: readonly string[];
  /**
   * Holds the profiles that the list marks as protected and also those whose PIN is wanted since,
   * so the list alone doesn't decide.
   */
  readonly protectedProfileIds: readonly string[];
  readonly remembered: RememberedProfile;
}

const READY: ProfileBootState = { status: 'ready' };
const SELECTION_REQUIRED: ProfileBootState = { status: 'selectionRequired' };

/** Opens the remembered profile by itself, if it may. */
export class ProfileBootNotifier extends AsyncNotifier<ProfileBootState> {
  /** The selection changes what this watches, so it may be asked for again on the way. */
  private selecting?: { readonly profileId: string; readonly isSelected: Promise<boolean> };
  /**
   * Outlives the session of the profile: once that is closed, this still tells whose PIN to ask.
   */
  private lastActiveId?: string;

  async build(): Promise<ProfileBootState> {
    const { ref } = this;
    const confirmed = ref.watch(confirmedProfileProvider);
    const session = await ref.watch(signedInSessionProvider, ({ future }) => future);
    // Signed out there is no profile to choose, so nothing here may hold the app back.
    if (!session) return READY;
    const bootstrap = await ref.watch(accountBootstrapProvider, ({ future }) => future);
    if (!bootstrap) return SELECTION_REQUIRED;
    const active = ref.watch(profileSessionProvider);
    if (active.isLoading) return SELECTION_REQUIRED;
    const remembered = await ref.watch(rememberedProfileProvider, ({ future }) => future);
    const { profiles } = bootstrap;
    const { profileId } = remembered;
    const isListed = (wanted: string) => profiles.some(({ id }) => id === wanted);
    this.lastActiveId = active.value?.profile.id ?? this.lastActiveId;
    // The PIN that is asked first is that of the profile which was in use.
    const isClosed = this.lastActiveId !== undefined && confirmed.needsPin(this.lastActiveId);
    // If paula was in use and now needs her PIN, she takes the place of a remembered anna and also
    // counts as protected: the result is pinRequired for paula, or selectionRequired in the mode
    // returnToSelector.
    const boot = computeBoot({
      hasActiveSession: active.value !== undefined,
      profileIds: profiles.map(({ id }) => id),
      protectedProfileIds: profiles
        .filter(({ id, isProtected }) => isProtected || confirmed.needsPin(id))
        .map(({ id }) => id),
      remembered: isClosed ? { ...remembered, profileId: this.lastActiveId } : remembered,
    });
    // The awaits above give time for a newer run to start. From here on come the side effects,
    // which belong to that run alone.
    if (!ref.isCurrent) return boot;
    // Another device deleted it. An empty list may be one that was left out.
    if (active.value && profiles.length > 0 && !isListed(active.value.profile.id)) {
      ref.read(endPlaybackProvider)();
      ref.read(profileSessionProvider.notifier).clear();
      return SELECTION_REQUIRED;
    }
    if (profileId !== undefined && !isListed(profileId) && boot.status === 'selectionRequired') {
      await ref.read(rememberedProfileProvider.notifier).forget();
    }
    if (boot.status !== 'ready' || active.value || profileId === undefined) return boot;
    return (await this.selectOnce(profileId)) ? READY : SELECTION_REQUIRED;
  }

  /**
   * Runs that ask for the same profile while it is being selected get the same promise, so one
   * request is made. The entry goes when the selection ends, which lets a later run try again.
   */
  private selectOnce(profileId: string): Promise<boolean> {
    if (this.selecting?.profileId !== profileId) {
      const isSelected = this.select(profileId).finally(() => {
        this.selecting = undefined;
      });
      this.selecting = { profileId, isSelected };
    }
    return this.selecting.isSelected;
  }

  /**
   * Turns failure into false, so that build ends in the chooser and not in an error. No PIN is
   * passed, as only profiles without one get here.
   */
  private async select(profileId: string): Promise<boolean> {
    const { ref } = this;
    const confirmed = ref.read(confirmedProfileProvider);
    try {
      await ref.read(profileSessionProvider.notifier).select(profileId);
      return true;
    } catch (error) {
      // The app ends.
      if (!this.ref.isCurrent) return false;
      console.warn('[Orvy] Auto-select remembered profile failed:', error);
      if (isProfileRefusal(error)) await refreshProfileList(ref);
      // Another device has set a PIN since the list was read: it is asked next.
      if (!this.ref.isCurrent || confirmed.needsPin(profileId)) return false;
      await this.ref.read(rememberedProfileProvider.notifier).forget();
      return false;
    }
  }
}

export const profileBootProvider = asyncNotifierProvider(ProfileBootNotifier);

/**
 * The order of the checks matters: a profile in use wins over all else, and one that isn't listed
 * is never asked for its PIN. With anna and a protected paula listed, a remembered anna gives
 * ready in either mode, paula gives pinRequired, and an unknown id gives selectionRequired.
 */
export function computeBoot(facts: BootFacts): ProfileBootState {
  const { profileId, mode } = facts.remembered;
  if (facts.hasActiveSession) return READY;
  if (profileId === undefined || !facts.profileIds.includes(profileId)) return SELECTION_REQUIRED;
  if (!facts.protectedProfileIds.includes(profileId)) return READY;
  return mode === 'returnToSelector' ? SELECTION_REQUIRED : { status: 'pinRequired', profileId };
}
