/*
 * Gathers the state of settings, updates, session, onboarding, profiles and sync into the plain
 * flags from which decideBootState picks what to show. Reading and deciding are kept apart:
 * readInputs watches the providers, and a change in what it watched computes the boot state again.
 * Results are compared by value, so a recomputation that ends in the same state doesn't disturb
 * those who listen. Much of the work here is telling a first load, which must hold the app up,
 * from a reload, which must not.
 */
import {
  accountBootstrapProvider,
  accountMissingProvider,
} from '../../../account/auth/account_bootstrap.ts';
import { accountSessionProvider } from '../../../account/auth/account_session.ts';
import { onboardingProgressProvider } from '../../../account/onboarding/onboarding_progress_notifier.ts';
import {
  type ProfileBootState,
  profileBootProvider,
} from '../../../account/profiles/profile_boot.ts';
import { profileSessionProvider } from '../../../account/profiles/profile_session.ts';
import type { ProfileSession } from '../../../account/profiles/read_profile_session.ts';
import { rememberedProfileProvider } from '../../../account/profiles/remembered_profile.ts';
import {
  type StartupProfileSyncState,
  startupProfileSyncProvider,
} from '../../../account/sync/startup_profile_sync.ts';
import { hasBackendProvider } from '../../../core/backend/backend_url.ts';
import { surfaceDetectionProvider } from '../../../core/environment/surface_detection.ts';
import { errorText } from '../../../core/errors/error_text.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import { isHostFailure } from '../../../platform/host/errors.ts';
import {
  type AsyncValue,
  family,
  provider,
  type Ref,
  sameValue,
} from '../../../platform/providers/providers.ts';
import { appUpdateControllerProvider } from '../../../updates/app_update_controller.ts';
import type { BootState } from './boot_state.ts';
import { type BootInputs, decideBootState } from './decide_boot_state.ts';
import { requiredUpdateProvider } from './required_update.ts';
import { updatePatienceProvider } from './update_patience.ts';

/** The argument tells whether the app waits for the profile's start-up sync. */
export const bootStateProvider = family((waitForStartupSync: boolean) =>
  provider<BootState>((ref) => decideBootState(readInputs(ref, waitForStartupSync)), {
    equals: sameValue,
  }),
);

function readInputs(ref: Ref, waitForStartupSync: boolean): BootInputs {
  // Without settings, legalAccepted falls back to true. That doesn't skip the terms: while the
  // settings load or after they failed, decideBootState has returned before it asks for them.
  const settings = ref.watch(appSettingsProvider);
  const session = ref.watch(accountSessionProvider);
  const onboarding = ref.watch(onboardingProgressProvider);
  const profileBoot = ref.watch(profileBootProvider);
  const activeProfile = ref.watch(profileSessionProvider).value;
  // Also false while the session is still being read, so it means something only together with
  // sessionLoading, which is checked earlier.
  const signedIn = session.value !== undefined;
  // Unknown progress counts as not through; onboardingLoading keeps this from showing the
  // onboarding too early.
  const isThrough = onboarding.value?.completed ?? false;
  // Also for whoever is through: a sign-out leads back without a loader.
  const hasBackend = ref.watch(hasBackendProvider);
  // Watched for the dependency alone; the value isn't used here.
  ref.watch(rememberedProfileProvider);
  return {
    settingsLoading: settings.isLoading,
    settingsHasValue: settings.hasValue,
    settingsErrorText: settings.hasError ? errorText(settings.error) : undefined,
    legalAccepted: settings.value?.legalAccepted ?? true,
    ...readUpdate(ref),
    // A mere reload must take no page down.
    secretsLocked: !session.hasValue && isHostFailure(session.error, 'SECRETS_UNAVAILABLE'),
    sessionLoading: isFirstLoad(session),
    signedIn,
    // The onboarding begins elsewhere where there is no server for accounts.
    onboardingLoading: isFirstLoad(onboarding) || (!isThrough && isFirstLoad(hasBackend)),
    onboardingCompleted: isThrough,
    signInUnfinished: signedIn && !isThrough && onboarding.value?.flowPath === 'none',
    profileSelected:
      ref.watch(selectedProfileIdProvider) !== undefined || activeProfile !== undefined,
    // Whoever is choosing a profile goes on with it while the account is read again.
    bootstrapLoading: ref.watch(
      accountBootstrapProvider,
      ({ isLoading, value }) => isLoading && !value,
    ),
    accountMissing: ref.watch(accountMissingProvider),
    profileBootLoading: profileBoot.isLoading && !isChoosing(profileBoot.value),
    profileBootReady: profileBoot.value?.status === 'ready',
    pinProfileId: profileBoot.value?.profileId,
    syncPending: startupSyncPending({
      waitForStartupSync,
      signedIn,
      activeProfile,
      startupSync: ref.watch(startupProfileSyncProvider),
    }),
  };
}

/**
 * A reload that still has its old value yields false: isLoading true with hasValue true leaves the
 * page standing.
 */
function isFirstLoad({ isLoading, hasValue }: AsyncValue<unknown>): boolean {
  return isLoading && !hasValue;
}

/**
 * True only for a known state other than 'ready'. With no state yet, a load of the profile boot
 * counts as loading; while a profile is being chosen, the same load is passed over and the choice
 * stays on screen.
 */
function isChoosing(boot: ProfileBootState | undefined): boolean {
  return boot !== undefined && boot.status !== 'ready';
}

/** An app that doesn't know its surface can't tell which updates are its own. */
function readUpdate(ref: Ref): Pick<BootInputs, 'updateLoading' | 'updateRequired'> {
  // Until the surface is known both flags are false, so updates hold nobody up, and the update
  // controller isn't watched from here. The flags are computed again when the surface arrives.
  const isSurfaceKnown = ref.watch(surfaceDetectionProvider, ({ hasValue }) => hasValue);
  if (!isSurfaceKnown) return { updateLoading: false, updateRequired: false };
  // A running check closes the gate only as long as updatePatienceProvider is true as well; after
  // that the app goes on without the answer, and a required update can still close its own gate
  // later.
  const isLoading = ref.watch(appUpdateControllerProvider, (update) => update.isLoading);
  return {
    updateLoading: isLoading && ref.watch(updatePatienceProvider),
    updateRequired: ref.watch(requiredUpdateProvider) !== undefined,
  };
}

/**
 * The profile is all that is needed of the session, which lets the function be tested without
 * providers.
 */
interface StartupSyncInputs {
  readonly waitForStartupSync: boolean;
  readonly signedIn: boolean;
  readonly activeProfile: Pick<ProfileSession, 'profile'> | undefined;
  readonly startupSync: StartupProfileSyncState;
}

/** A sync that failed but left usable data lets the app in. */
export function startupSyncPending(inputs: StartupSyncInputs): boolean {
  const { activeProfile, startupSync } = inputs;
  // With no signed-in user or no active profile there is no sync to wait for, whatever the status
  // says.
  if (!inputs.waitForStartupSync || !inputs.signedIn || !activeProfile) return false;
  // The status may still belong to the profile before. With 'a' synced and 'b' active, 'ready'
  // says nothing about 'b', so this comes before the status is looked at.
  if (startupSync.profileKey !== activeProfile.profile.id) return true;
  // Any other status, 'syncing' among them, keeps the app waiting.
  return startupSync.status !== 'ready' && startupSync.status !== 'failedUsable';
}
