/*
 * Runs the account flow of an app core against a test backend while the device has no room to
 * store. The first test fills the whole disk through a helper and goes through profiles, sign-out
 * and sign-in; the second lets only database batches fail and then restarts on the same data
 * folder. The small readers look through the shared variable `app`, which the second test
 * replaces, so they work for whichever core runs at the moment.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { BackendPartner } from '../../test/world/backend/backend.ts';
import { bootStateProvider } from '../app/root/boot/boot_state_provider.ts';
import { appSettingsProvider } from '../core/settings/app_settings_notifier.ts';
import { liveGroupPreferencesRepositoryProvider } from '../live/groups/live_group_preferences_repository.ts';
import { HostError } from '../platform/host/errors.ts';
import { accountSessionProvider } from './auth/account_session.ts';
import { onboardingProgressProvider } from './onboarding/onboarding_progress_notifier.ts';
import { profileListProvider } from './profiles/profile_list.ts';
import { profileSessionProvider } from './profiles/profile_session.ts';
import { selectProfileInteractively } from './profiles/select_profile_interactively.ts';
import { startAccountWorld } from './testing/account_world.ts';
import { AppCore } from './testing/app_core.ts';
import { fillDisk } from './testing/fill_disk.ts';

let backend: BackendPartner;
let app: AppCore;

let dataFolder: string;

beforeEach(async () => {
  ({ app, backend, dataFolder } = await startAccountWorld());
});

// Stops the core that `app` holds by then: in the second test that is the restarted one, as the
// first was stopped within the test.
afterEach(() => app.stop());

/**
 * These read anew on every call, so they can be polled in a waitFor.
 */
const boot = () => app.providers.read(bootStateProvider(true)).kind;
const profile = () => app.providers.read(profileSessionProvider).value?.profile.id;
const settings = () => app.providers.read(appSettingsProvider).value;

async function choose(id: string): Promise<void> {
  // The list fills after the start. Without this wait the lookup below could give undefined, which
  // its `!` would hide.
  await vi.waitFor(() => expect(app.providers.read(profileListProvider)).toHaveLength(3));
  const chosen = app.providers.read(profileListProvider).find((one) => one.id === id)!;
  const picker = {
    isOpen: () => true,
    promptProfilePin: async () => '1234',
    // An error meant for the screen is thrown instead, so that a choice that went wrong doesn't
    // pass unnoticed.
    showError(text: string) {
      throw new Error(text);
    },
  };
  const choice = { profile: chosen, remember: true, updateRemembered: true };
  await selectProfileInteractively(app.providers, picker, choice);
}

test('a full disk keeps nobody out: profiles open, each with its own settings, and so does the next login', async () => {
  await choose('anna');
  // Saved while there is still room. Ben's `false` further down then shows that he doesn't get
  // Anna's value.
  await app.providers.read(appSettingsProvider.notifier).save({ showAdultContent: true });
  const makeRoom = fillDisk(app.host);
  await choose('ben');
  expect([profile(), settings()?.showAdultContent]).toEqual(['ben', false]);
  await vi.waitFor(() => expect(boot()).toBe('ready'));
  await choose('paula');
  expect(profile()).toBe('paula');

  // The disk is still full here: room is made only at the end, so signing out, signing in and
  // onboarding all happen without it.
  await app.providers.read(accountSessionProvider.notifier).signOut();
  await vi.waitFor(() => expect(boot()).toBe('onboarding'));
  const credentials = { email: 'anna@mail.example', password: backend.account.password };
  await app.providers.read(accountSessionProvider.notifier).signIn(credentials);
  await app.providers.read(onboardingProgressProvider.notifier).completeOnboarding();
  await choose('anna');
  expect(profile()).toBe('anna');
  await vi.waitFor(() => expect(boot()).toBe('ready'));
  makeRoom();
});

test('what was still stored when the outbox had no room is sent after the next start', async () => {
  await choose('anna');
  await vi.waitFor(() => expect(boot()).toBe('ready'));
  const full = new HostError('DISK_FULL', 'The disk is full');
  // Only `batch` is refused, with the same error each time; the other calls of the host work as
  // before.
  vi.spyOn(app.host.databases, 'batch').mockRejectedValue(full);
  await app.providers
    .read(liveGroupPreferencesRepositoryProvider)
    .setGroupVisible('s1', 'x', false);
  await app.providers.read(appSettingsProvider.notifier).save({ showAdultContent: true });
  await app.stop();

  // The same folder and backend, but a new core: what it sends can only come from what the stopped
  // one left stored.
  app = await AppCore.start({ dataFolder, backend });
  app.open();
  // The timer of 0 ms has to be set before time is passed, or passing it would set nothing off.
  await vi.waitFor(() => expect(app.time.delaysMs).toContain(0));
  await app.time.pass(0);
  const sent = (kind: string) => backend.account.records.existing('anna', kind);
  await vi.waitFor(() => expect(sent('live_group')).toHaveLength(1));
  expect(sent('live_group')[0]?.data).toEqual({ preferences: { x: false } });
  // Not waited for by itself: the setting has to be there as soon as the group preference is.
  expect(sent('setting')).toHaveLength(1);
  expect(settings()?.showAdultContent).toBe(true);
});
