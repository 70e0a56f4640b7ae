/*
 * Changes and deletes profiles in a signed-in app against a backend that the test runs, then
 * compares what that backend holds with what the app knows. The tests act through the app, and
 * alter the backend's account directly where another device is to have done something. Whether the
 * account's password is needed depends on who is in use, so the middle group selects Ben first and
 * goes through updateProfile and deleteProfile, which decide about the password.
 */
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { type BackendPartner, startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { bootStateProvider } from '../../app/root/boot/boot_state_provider.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { syncEngineRunProvider } from '../sync/sync_runner.ts';
import { AppCore } from '../testing/app_core.ts';
import { deleteProfile } from './delete_profile.ts';
import { isGuardedProfile, PinLostError } from './guarded_profile.ts';
import { profileEditingApiProvider } from './profile_editing_api.ts';
import { profileListProvider } from './profile_list.ts';
import { profileSessionProvider } from './profile_session.ts';
import { ProfileName, ProfilePin } from './profile_values.ts';
import { rememberedProfileProvider } from './remembered_profile.ts';
import { updateProfile } from './save_profile.ts';

let backend: BackendPartner;
let app: AppCore;

// The account is awaited because the tests read the profile list without waiting and look up
// profiles in it at once.
beforeEach(async () => {
  backend = startBackend(await StandInServer.start());
  app = await AppCore.startSignedIn({ dataFolder: await temporaryFolder(), backend });
  await app.providers.read(accountBootstrapProvider.future);
});

// The app stops first, so that it sends nothing to a server that is already closed.
afterEach(async () => {
  await app.stop();
  await backend.server.close();
});

const boot = () => app.providers.read(bootStateProvider(true)).kind;

test('a PIN goes with the password of the account', async () => {
  const api = app.providers.read(profileEditingApiProvider);
  const name = ProfileName.parse('Mia');
  const mia = await api.createProfile({ name, avatarKey: ' ' });
  // The blank avatar key is left out of the request instead of being sent as a space.
  expect(JSON.parse(backend.server.requests.at(-1)!.body.toString())).toEqual({ name: 'Mia' });
  // A PIN is text: as a number, 0042 would shrink to 42.
  const pin = ProfilePin.parse('0042');
  expect(await api.updateProfile(mia.id, { name, avatarKey: 'mint_01', pin })).toMatchObject({
    avatarKey: 'mint_01',
    isProtected: true,
  });
  await expect(api.removeProfilePin(mia.id, 'wrong')).rejects.toMatchObject({ status: 403 });
  const { password } = backend.account;
  expect(await api.removeProfilePin(mia.id, password)).toMatchObject({ isProtected: false });
});

describe('from another profile', () => {
  const PAULA = '/v1/me/profiles/paula';
  const paula = () => backend.account.profiles.find(({ id }) => id === 'paula');
  const edit = { name: ProfileName.parse('Paula'), avatarKey: '', pin: ProfilePin.parse('9999') };
  // By row: the name, the change, and the PIN that Paula has afterwards. After the deletion that
  // is undefined, because paula() finds nobody.
  const changes: [string, (password?: string) => Promise<void>, string | undefined][] = [
    ['a new PIN', (password) => updateProfile(app.providers, 'paula', edit, password), '9999'],
    [
      'the end',
      (password) => {
        // Read when the change runs, not when the table is built: at that time no app has been
        // started.
        const profiles = app.providers.read(profileListProvider);
        return deleteProfile(
          app.providers,
          profiles.find(({ id }) => id === 'paula')!,
          password,
        );
      },
      undefined,
    ],
  ];

  // With Ben in use, Paula's PIN makes her guarded. If she were in use with her PIN accepted, no
  // password would be asked.
  beforeEach(() => app.providers.read(profileSessionProvider.notifier).select('ben'));

  test.each(changes)('%s of a protected one takes the password', async (_, change, pin) => {
    // A missing password is sent as an empty one and refused like a wrong one. The removal of the
    // PIN comes before the change, so its failure leaves 1234 in place.
    for (const password of [undefined, 'wrong']) {
      await expect(change(password)).rejects.toMatchObject({ status: 403 });
      expect(paula()?.pin).toBe('1234');
    }
    await change(backend.account.password);
    expect(paula()?.pin).toBe(pin);
  });

  test('one that another device protected a moment ago takes the password, too', async () => {
    const anna = app.providers.read(profileListProvider).find(({ id }) => id === 'anna')!;
    // Only the backend learns of this PIN. The app's list still calls Anna unprotected, so
    // changeGuarded has to refresh the account to find out.
    backend.account.profiles.find(({ id }) => id === 'anna')!.pin = '4321';
    await expect(deleteProfile(app.providers, anna)).rejects.toMatchObject({ status: 403 });
    expect(backend.account.profiles.some(({ id }) => id === 'anna')).toBe(true);
    // The refresh has reached the app's own list as well.
    expect(isGuardedProfile(app.providers, 'anna')).toBe(true);
  });

  test.each(['a new PIN', 'the end'])(
    '%s of such a one does, also while the list is read anew',
    async (change) => {
      const anna = app.providers.read(profileListProvider).find(({ id }) => id === 'anna')!;
      const { profiles } = backend.account;
      profiles.find(({ id }) => id === 'anna')!.pin = '4321';
      const asked = () => backend.server.requestsTo('/v1/me/bootstrap').length;
      const before = asked();
      // Holds back the answer to the refresh that changeGuarded starts, so that a second read can
      // begin meanwhile.
      const answer = backend.server.hold('/v1/me/bootstrap');
      const changing =
        change === 'the end'
          ? deleteProfile(app.providers, anna)
          : updateProfile(app.providers, 'anna', edit);
      await vi.waitFor(() => expect(asked()).toBe(before + 1));
      // Set up only after the first request has arrived, so that this hold catches the second one.
      const answerAgain = backend.server.hold('/v1/me/bootstrap');
      app.providers.invalidate(accountBootstrapProvider);
      await vi.waitFor(() => expect(asked()).toBe(before + 2));
      // Lets the first answer go while the second is still held: the change has to notice the PIN
      // without waiting for the newer read.
      answer();
      await expect(changing).rejects.toMatchObject({ status: 403 });
      expect(profiles.find(({ id }) => id === 'anna')?.pin).toBe('4321');
      // Released at the end, so that no request is left hanging when the app and the server stop.
      answerAgain();
    },
  );

  test('a change that fails behind the password says that the PIN is gone', async () => {
    // Disturbs the change itself, but not the removal of the PIN before it, which succeeds as the
    // last expectation shows.
    backend.server.disturb(PAULA, { answer: { status: 500 } });
    const [[, change]] = changes as [(typeof changes)[number]];
    await expect(change(backend.account.password)).rejects.toBeInstanceOf(PinLostError);
    // Paula still exists, but nothing brings her old PIN back: hence an error of its own for this
    // case.
    expect(paula()).toMatchObject({ pin: undefined });
  });

  test('the one in use takes a new PIN from whoever uses it', async () => {
    // Selecting her with 1234 counts as accepted by the backend, so the update below needs no
    // password although she is protected.
    await app.providers.read(profileSessionProvider.notifier).select('paula', { pin: '1234' });
    await updateProfile(app.providers, 'paula', edit);
    expect(paula()?.pin).toBe('9999');
  });
});

test('a deleted profile is neither in use nor remembered', async () => {
  const session = app.providers.read(profileSessionProvider.notifier);
  await session.select('ben');
  // Ben is now both in use and remembered, so that deleteProfile has to clear both.
  await app.providers.read(rememberedProfileProvider.notifier).setRemembered({ profileId: 'ben' });
  const ben = app.providers.read(profileListProvider).find(({ id }) => id === 'ben');
  await deleteProfile(app.providers, ben!);
  expect(app.providers.read(profileSessionProvider).value).toBeUndefined();
  const remembered = await app.providers.read(rememberedProfileProvider.future);
  expect(remembered.profileId).toBeUndefined();
  // No waiting is needed here: deleteProfile ends only after the account has been read again.
  expect(app.providers.read(profileListProvider).map(({ id }) => id)).toEqual(['anna', 'paula']);
});

test('a profile that is deleted on another device is in use here no longer', async () => {
  await app.providers.read(profileSessionProvider.notifier).select('ben');
  await vi.waitFor(() => expect(boot()).toBe('ready'));
  // Without what this device does for a profile that is deleted here.
  await app.providers.read(profileEditingApiProvider).deleteProfile('ben');
  // The session here still holds Ben; the forced run asks the backend and so finds out that he is
  // gone.
  await app.providers.read(syncEngineRunProvider)({ force: true });
  await vi.waitFor(() => expect(boot()).toBe('profileGate'));
  expect(app.providers.read(profileSessionProvider).value).toBeUndefined();
});
