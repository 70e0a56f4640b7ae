/*
 * Checks the two pure functions behind the boot state without any provider. The first table starts
 * from inputs for which all gates are open, changes a few of them per row and compares the
 * resulting state; many rows close two gates at once, to fix which one wins. The second table does
 * the same for the start-up sync, with the status and the profile it belongs to.
 */
import { expect, test } from 'vitest';
import { profileSessionOf } from '../../../account/profiles/testing/profile_of.ts';
import type { BootState } from './boot_state.ts';
import { startupSyncPending } from './boot_state_provider.ts';
import { type BootInputs, decideBootState } from './decide_boot_state.ts';

/** A guest who has passed all gates. */
const open: BootInputs = {
  settingsLoading: false,
  settingsHasValue: true,
  legalAccepted: true,
  updateLoading: false,
  updateRequired: false,
  secretsLocked: false,
  sessionLoading: false,
  signedIn: false,
  onboardingLoading: false,
  onboardingCompleted: true,
  signInUnfinished: false,
  profileSelected: false,
  bootstrapLoading: false,
  accountMissing: false,
  profileBootLoading: false,
  profileBootReady: true,
  syncPending: false,
};
/**
 * These fragments are spread into the rows. This one lets a row reach the loading or failed state,
 * since either needs the settings to be absent.
 */
const settingsMissing = { settingsHasValue: false };
/**
 * Closes two gates, the terms and the onboarding; the rows that use it expect the terms to come
 * first.
 */
const newcomer = { legalAccepted: false, onboardingCompleted: false };
/**
 * profileSelected stays false from the open inputs, so these rows get into the branch that looks
 * for a profile.
 */
const withoutProfile = { signedIn: true, profileBootReady: false };

// The rows follow the order of the gates. 'A retry after that' has an error and a running load
// together and expects the loader, while the two reloads with old settings expect 'ready', since
// settings that are there outweigh both.
test.each<[string, Partial<BootInputs>, BootState]>([
  ['a guest who is through', {}, { kind: 'ready' }],
  ['first load', { ...settingsMissing, settingsLoading: true }, { kind: 'loading' }],
  [
    'settings that cannot be read',
    { ...settingsMissing, settingsErrorText: 'disk' },
    { kind: 'failed', errorText: 'disk' },
  ],
  [
    'a retry after that',
    { ...settingsMissing, settingsLoading: true, settingsErrorText: 'disk' },
    { kind: 'loading' },
  ],
  ['a reload over old settings', { settingsLoading: true }, { kind: 'ready' }],
  ['a failed reload over old settings', { settingsErrorText: 'disk' }, { kind: 'ready' }],
  [
    'terms before a required update',
    { ...newcomer, updateRequired: true },
    { kind: 'legalRequired' },
  ],
  [
    'terms before an unknown update',
    { ...newcomer, updateLoading: true },
    { kind: 'legalRequired' },
  ],
  ['an unknown update', { updateLoading: true }, { kind: 'loading' }],
  [
    'a required update before the onboarding',
    { updateRequired: true, onboardingCompleted: false, sessionLoading: true },
    { kind: 'updateRequired' },
  ],
  [
    'a session being restored',
    { sessionLoading: true, onboardingCompleted: false },
    { kind: 'loading' },
  ],
  [
    'unknown progress',
    { onboardingLoading: true, onboardingCompleted: false },
    { kind: 'loading' },
  ],
  ['a newcomer', { onboardingCompleted: false, ...withoutProfile }, { kind: 'onboarding' }],
  ['no profile yet', withoutProfile, { kind: 'profileGate' }],
  [
    'a remembered profile with a PIN',
    { ...withoutProfile, pinProfileId: 'p1' },
    { kind: 'profileGate', pinProfileId: 'p1' },
  ],
  ['profiles being read', { ...withoutProfile, profileBootLoading: true }, { kind: 'loading' }],
  ['an account being read', { ...withoutProfile, bootstrapLoading: true }, { kind: 'loading' }],
  ['a profile being opened', { ...withoutProfile, profileSelected: true }, { kind: 'ready' }],
  ['a profile not yet in sync', { signedIn: true, syncPending: true }, { kind: 'loading' }],
])('%s', (_, inputs, state) => {
  // The row is spread last and so wins over the open inputs. toEqual ignores properties that are
  // undefined, so a profile gate without a PIN matches a plain { kind: 'profileGate' }.
  expect(decideBootState({ ...open, ...inputs })).toEqual(state);
});

/**
 * Its id 'b' is what the profileKey of the rows below is compared with.
 */
const active = profileSessionOf('b');

// In the second row the status alone would let the app in; only the foreign key 'a' makes it wait.
test.each([
  ['waits while it runs', { status: 'syncing', profileKey: 'b' }, true],
  ['waits while another profile’s is ready', { status: 'ready', profileKey: 'a' }, true],
  ['ends when it is ready', { status: 'ready', profileKey: 'b' }, false],
  ['ends when it failed with usable data', { status: 'failedUsable', profileKey: 'b' }, false],
] as const)('the start-up sync %s', (_, startupSync, isPending) => {
  const inputs = { waitForStartupSync: true, signedIn: true, activeProfile: active, startupSync };
  expect(startupSyncPending(inputs)).toBe(isPending);
  // Each switch is turned off alone, and either must end the waiting, also in the rows that have
  // just been pending.
  expect(startupSyncPending({ ...inputs, waitForStartupSync: false })).toBe(false);
  expect(startupSyncPending({ ...inputs, signedIn: false })).toBe(false);
});
