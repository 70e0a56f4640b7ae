/*
 * Checks what a start makes of the remembered profile: open it, ask for its PIN or show the
 * picker. The first table feeds computeBoot with plain facts; the rest runs a whole app against a
 * backend of the test and restarts it on the same data folder to see what lasts. Tests change the
 * backend's profiles directly, as another device would, and the app learns of it once time passes,
 * a sync is forced or the account is read again.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import type { BackendPartner } from '../../../test/world/backend/backend.ts';
import type { Trouble } from '../../../test/world/stand_in_server.ts';
import { bootStateProvider } from '../../app/root/boot/boot_state_provider.ts';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { surfaceDetectionProvider } from '../../core/environment/surface_detection.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { requestFor } from '../../player/testing/player_stage.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { startupProfileSyncProvider } from '../sync/startup_profile_sync.ts';
import { syncEngineRunProvider } from '../sync/sync_runner.ts';
import { startAccountWorld } from '../testing/account_world.ts';
import { AppCore } from '../testing/app_core.ts';
import { confirmedProfileProvider } from './confirmed_profile.ts';
import { isGuardedProfile } from './guarded_profile.ts';
import { computeBoot, profileBootProvider } from './profile_boot.ts';
import { profileListProvider } from './profile_list.ts';
import { ProfileName, ProfilePin } from './profile_values.ts';
import { rememberedProfileProvider } from './remembered_profile.ts';
import type { RememberedProfile } from './remembered_profile_store.ts';
import { updateProfile } from './save_profile.ts';
import { selectProfileInteractively } from './select_profile_interactively.ts';

let backend: BackendPartner;
let dataFolder: string;
let app: AppCore;

/**
 * Of the two profiles only p has a PIN. The x in the table below is in neither list and so counts
 * as gone.
 */
const facts = { hasActiveSession: false, profileIds: ['a', 'p'], protectedProfileIds: ['p'] };
/**
 * Changes come last and win: with the mode returnToSelector, p leads to the picker instead of to
 * its PIN.
 */
const remembering = (profileId?: string, changes: Partial<RememberedProfile> = {}) => ({
  ...facts,
  remembered: { profileId, mode: 'promptPin', declined: false, ...changes } as const,
});

test.each([
  ['an open profile', { ...remembering(), hasActiveSession: true }, { status: 'ready' }],
  ['no remembered profile', remembering(), { status: 'selectionRequired' }],
  ['one that is gone', remembering('x'), { status: 'selectionRequired' }],
  ['one without a PIN', remembering('a'), { status: 'ready' }],
  ['one with a PIN', remembering('p'), { status: 'pinRequired', profileId: 'p' }],
  [
    'one with a PIN that is not asked for',
    remembering('p', { mode: 'returnToSelector' }),
    { status: 'selectionRequired' },
  ],
])('the start with %s', (_, given, boot) => {
  expect(computeBoot(given)).toEqual(boot);
});

describe('the app of somebody signed in', () => {
  beforeEach(async () => {
    ({ app, backend, dataFolder } = await startAccountWorld());
    await app.providers.read(profileBootProvider.future);
  });

  afterEach(() => app.stop());

  // Undefined until the boot has its first result, which is why some tests wait for it to be
  // defined.
  const boot = () => app.providers.read(profileBootProvider).value;
  const selectedId = () => app.providers.read(selectedProfileIdProvider);
  const startupSync = () => app.providers.read(startupProfileSyncProvider);
  const remembered = () => app.providers.read(rememberedProfileProvider);
  // Counts since the last start, because startAgain empties the log of requests.
  const selects = () => backend.server.requestsTo(/\/select$/).length;

  // Chooses a profile as somebody at the picker would, handing out the PINs in order. Answers what
  // was said: one entry for a prompt, undefined if it came without an error, and one for an error
  // shown. With 0000 and then 1234 for Paula on desktop that gives undefined and 'Invalid
  // credentials.'.
  async function choose(id: string, remember: boolean, pins: string[] = []) {
    const profile = app.providers.read(profileListProvider).find((one) => one.id === id)!;
    const said: (string | undefined)[] = [];
    const picker = {
      // The picker counts as open throughout, so no choice is dropped because somebody left it.
      isOpen: () => true,
      promptProfilePin: async (_: string, errorText?: string) => {
        said.push(errorText);
        return pins.shift();
      },
      showError: (text: string) => void said.push(text),
    };
    await selectProfileInteractively(app.providers, picker, {
      profile,
      remember,
      updateRemembered: true,
    });
    return said;
  }

  /** The next start on this device, or on another kind of one. */
  async function startAgain(surface?: AppSurface): Promise<void> {
    // The old app ends before the new one starts, since both use the same data folder.
    await app.stop();
    backend.server.requests.length = 0;
    app = await AppCore.start({ dataFolder, backend, surface });
    app.open();
    // Waits for the sign-in only, not for the boot, so that a test can still watch what follows.
    await app.providers.read(accountSessionProvider.future);
  }

  test('a remembered profile is opened by the next start, once, and nobody sees the picker', async () => {
    expect(boot()).toEqual({ status: 'selectionRequired' });
    await choose('ben', true);
    await startAgain();
    const shown: string[] = [];
    // Listens before time passes, so that a picker that flashes up in between would be recorded.
    app.providers.listen(bootStateProvider(true), ({ kind }) => shown.push(kind));
    // Comes back to the backend while the profile is being opened from this device.
    await app.time.pass(0);
    await vi.waitFor(() => expect(shown.at(-1)).toBe('ready'));
    expect(selectedId()).toBe('ben');
    // Opening the profile from the device needs no request; the one that is counted comes once the
    // backend is asked.
    await vi.waitFor(() => expect(selects()).toBe(1));
    // States may repeat, so only the kinds are compared. A profileGate among them would mean that
    // the picker was seen.
    expect(new Set(shown)).toEqual(new Set(['loading', 'ready']));
  });

  test('whoever is choosing a profile goes on when the backend comes back', async () => {
    await startAgain();
    const shown: string[] = [];
    app.providers.listen(bootStateProvider(true), ({ kind }) => shown.push(kind));
    await vi.waitFor(() => expect(shown.at(-1)).toBe('profileGate'));
    await app.time.pass(0);
    await vi.waitFor(() => expect(backend.server.requestsTo('/v1/me/bootstrap')).toHaveLength(1));
    await app.providers.read(accountBootstrapProvider.future);
    await app.providers.read(profileBootProvider.future);
    // Compares the whole list: even a short return to loading would take the picker away from
    // whoever is choosing.
    expect(shown).toEqual(['profileGate']);
  });

  test('a remembered profile that is gone is forgotten, and whoever declined is asked no more', async () => {
    await choose('ben', true);
    // Takes out the second profile, Ben, who has just been remembered.
    backend.account.profiles.splice(1, 1);
    app.providers.invalidate(accountBootstrapProvider);
    await app.providers.read(accountBootstrapProvider.future);
    await startAgain();
    await app.time.pass(0);
    await vi.waitFor(() => expect(boot()).toEqual({ status: 'selectionRequired' }));
    await choose('anna', false);
    // The missing profileId is part of the check: an id left over from Ben would fail it.
    expect(remembered().value).toEqual({ mode: 'promptPin', declined: true });
    await startAgain();
    // Read by a new app, so the answer comes from what the last one stored.
    expect((await remembered().future).declined).toBe(true);
  });

  // Both surfaces say the same, but on desktop the second text belongs to a new prompt, which
  // takes 1234 and opens Paula. On mobile she stays closed.
  test.each([
    ['desktop', [undefined, 'Invalid credentials.'], 'paula'],
    ['mobile', [undefined, 'Invalid credentials.'], undefined],
  ] as const)('a wrong PIN on %s', async (surface, said, opened) => {
    await startAgain(surface);
    await app.time.pass(0);
    await vi.waitFor(() => expect(boot()).toBeDefined());
    // The surface decides how a wrong PIN is handled, so it has to be known before somebody
    // chooses.
    await app.providers.read(surfaceDetectionProvider).future;
    expect(await choose('paula', false, ['0000', '1234'])).toEqual(said);
    expect(selectedId()).toBe(opened);
  });

  describe('whose profile got a PIN elsewhere while this device was off', () => {
    const root = () => app.providers.read(bootStateProvider(true));
    const playback = () => app.providers.read(currentPlaybackProvider);
    const profileOf = (id: string) => backend.account.profiles.find((one) => one.id === id)!;

    /** Opens what this device knows, with a film. The backend is asked next. */
    async function startOnAnna(): Promise<void> {
      await choose('anna', true);
      // Set after the choice, so that what the device has stored still calls Anna unprotected and
      // the next start opens her.
      profileOf('anna').pin = '4321';
      await startAgain();
      await vi.waitFor(() => expect(root().kind).toBe('ready'));
      // The film shows whether playback ends together with the profile.
      app.providers.read(currentPlaybackProvider.notifier).open(requestFor('harbour.ts'));
    }

    test('is asked for it as soon as the backend answers, and can change nothing before', async () => {
      await startOnAnna();
      const edit = {
        name: ProfileName.parse('Anna'),
        avatarKey: '',
        pin: ProfilePin.parse('9999'),
      };
      // Anna is in use, but since this start the backend hasn't accepted her. The refreshed list
      // shows her PIN, so she counts as guarded, and the change without a password is refused.
      await expect(updateProfile(app.providers, 'anna', edit)).rejects.toMatchObject({
        status: 403,
      });
      expect(profileOf('anna').pin).toBe('4321');
      await app.time.pass(0);
      // The gate names Anna, so that her PIN is asked for instead of showing the bare list.
      await vi.waitFor(() => expect(root()).toEqual({ kind: 'profileGate', pinProfileId: 'anna' }));
      expect([selectedId(), playback()]).toEqual([undefined, undefined]);
      expect(await choose('anna', true, ['0000', '4321'])).toEqual([
        undefined,
        'Invalid credentials.',
      ]);
      expect(selectedId()).toBe('anna');
      // She is still protected, but the backend has now accepted her PIN from here, so whoever
      // uses her may change her.
      expect(isGuardedProfile(app.providers, 'anna')).toBe(false);
    });

    test('sees the list where the profile is gone', async () => {
      await startOnAnna();
      backend.account.profiles.shift();
      await app.time.pass(0);
      // No pinProfileId here: there is no profile left whose PIN could be asked for.
      await vi.waitFor(() => expect(root()).toEqual({ kind: 'profileGate' }));
      expect([selectedId(), playback()]).toEqual([undefined, undefined]);
    });

    // None of these is a refusal by the backend itself. The 403 with a web page shows why the
    // status alone must not close a profile.
    test.each<[string, Trouble]>([
      ['nobody answers', { hangUp: true }],
      ['a server in front of the backend refuses', { answer: { status: 403, body: '<html>' } }],
      ['the backend fails', { answer: { status: 500 } }],
    ])('goes on while %s', async (_, trouble) => {
      await startOnAnna();
      // Only select requests are disturbed; the other requests get through.
      const end = backend.server.disturb(/\/select$/, trouble);
      await app.time.pass(0);
      await vi.waitFor(() =>
        expect(startupSync()).toMatchObject({
          status: 'failedUsable',
          errorCode: expect.not.stringContaining('at launch') as string,
        }),
      );
      expect(selectedId()).toBe('anna');
      expect(playback()).toBeDefined();
      // From here on the backend answers for itself and refuses Anna for her PIN, so the same sync
      // now leads to the gate.
      end();
      await app.providers.read(syncEngineRunProvider)({ force: true });
      await vi.waitFor(() => expect(root().kind).toBe('profileGate'));
    });
  });

  test('a PIN that is younger than the list is asked, at first without a reproach', async () => {
    const anna = backend.account.profiles.find(({ id }) => id === 'anna')!;
    anna.pin = '4321';
    // The app's list knows of no PIN, so the first try goes without one. The prompt after its
    // refusal has no error text, as nobody has typed anything wrong yet; only 0000 earns one.
    expect(await choose('anna', false, ['0000', '4321'])).toEqual([
      undefined,
      'Invalid credentials.',
    ]);
    expect(selectedId()).toBe('anna');
  });

  test('a remembered profile that got a PIN since the list was read is asked for it, not forgotten', async () => {
    backend.account.profiles.find(({ id }) => id === 'anna')!.pin = '4321';
    // Remembered without being opened, so that the running app itself has to find out that Anna
    // needs a PIN.
    await app.providers
      .read(rememberedProfileProvider.notifier)
      .setRemembered({ profileId: 'anna' });
    await vi.waitFor(() => expect(boot()).toEqual({ status: 'pinRequired', profileId: 'anna' }));
    expect(remembered().value?.profileId).toBe('anna');
  });

  test('a profile that the backend has opened stays open, but what is changed waits until it has no PIN again', async () => {
    await choose('anna', false);
    const anna = backend.account.profiles.find(({ id }) => id === 'anna')!;
    const sync = () => app.providers.read(syncEngineRunProvider)({ force: true });
    await sync();
    anna.pin = '4321';
    // Makes the next sync select Anna again; while her choice was certain, it wouldn't meet the
    // new PIN.
    app.providers.read(confirmedProfileProvider).doubt();
    await app.providers.read(appSettingsProvider.notifier).save({ showAdultContent: true });
    await sync();
    await app.providers.read(accountBootstrapProvider.future);
    // The refusal doesn't close her, because the backend had opened her before and no other
    // profile since.
    expect(selectedId()).toBe('anna');
    // The refusal is kept, and while it stands she counts as guarded even though she is in use.
    expect(isGuardedProfile(app.providers, 'anna')).toBe(true);
    const stored = () => backend.account.records.existing('anna', 'setting');
    anna.pin = undefined;
    // This run still sends nothing: the kept refusal is thrown without asking the backend again.
    // It is dropped when a list arrives that shows Anna without a PIN.
    await sync();
    expect(stored()).toEqual([]);
    // Waits for that list, so that the following run may select her and send the setting.
    await app.providers.read(accountBootstrapProvider.future);
    await sync();
    expect(stored()).not.toEqual([]);
  });

  test('a profile that was left, and chosen again without the backend, closes when it refuses', async () => {
    await choose('anna', false);
    // From here both choices are opened from the device alone. Going to Ben drops the earlier
    // acceptance of Anna, and coming back to her doesn't renew it.
    const works = backend.server.disturb(/\/select$/, { hangUp: true });
    await choose('ben', false);
    await choose('anna', false);
    expect(selectedId()).toBe('anna');
    backend.account.profiles.find(({ id }) => id === 'anna')!.pin = '4321';
    works();
    await app.providers.read(syncEngineRunProvider)({ force: true });
    // Unlike in the test before, no acceptance stands against the refusal, so the profile closes.
    expect(selectedId()).toBeUndefined();
  });

  test('for a guest there is no profile to choose', async () => {
    await app.providers.read(accountSessionProvider.notifier).signOut();
    // A guest is ready at once, with neither a picker nor a PIN.
    await vi.waitFor(() => expect(boot()).toEqual({ status: 'ready' }));
    expect(remembered().value).toMatchObject({ declined: false });
  });
});
