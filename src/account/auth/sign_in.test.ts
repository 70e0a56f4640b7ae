import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { type BackendPartner, startBackend } from '../../../test/world/backend/backend.ts';
import { StandInServer, type Trouble } from '../../../test/world/stand_in_server.ts';
import { bootStateProvider } from '../../app/root/boot/boot_state_provider.ts';
import { surfaceDetectionProvider } from '../../core/environment/surface_detection.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { onboardingProgressProvider } from '../onboarding/onboarding_progress_notifier.ts';
import { profileListProvider } from '../profiles/profile_list.ts';
import { AppCore } from '../testing/app_core.ts';
import { accountMissingProvider } from './account_bootstrap.ts';
import { accountSessionProvider } from './account_session.ts';
import { deviceSignInProvider } from './device_sign_in.ts';

const INIT = '/v1/auth/device/init';
const POLL = '/v1/auth/device/poll';
const REGISTER = '/v1/auth/register';

let backend: BackendPartner;
let app: AppCore;
let dataFolder: string;

beforeEach(async () => {
  backend = startBackend(await StandInServer.start());
  dataFolder = await temporaryFolder();
  app = await AppCore.start({ dataFolder, surface: 'tv', backend });
  // The device name is built from the surface without waiting for it, so the detection has to be
  // over before a test registers.
  await app.providers.read(surfaceDetectionProvider.future);
});

afterEach(async () => {
  await app.stop();
  await backend.server.close();
});

const account = () => app.providers.read(accountSessionProvider.notifier);
const signedIn = () => app.providers.read(accountSessionProvider).value?.user.email;
const onboarding = () => app.providers.read(onboardingProgressProvider.future);
const newcomer = { email: 'mia@mail.example', password: 'long enough' };

test.each([true, false])(
  'who registers goes on at the sources; that the terms were accepted (%s) is told once',
  async (legalAccepted) => {
    await app.providers.read(appSettingsProvider.notifier).save({ legalAccepted });
    await account().register(newcomer);
    expect(signedIn()).toBe(newcomer.email);
    expect(await onboarding()).toMatchObject({ flowPath: 'signUp', sourcesVisited: false });
    const [request] = backend.server.requestsTo(REGISTER);
    // The comparison is exact, so without acceptance the body must not have a legal_version at
    // all.
    expect(JSON.parse(request!.body.toString())).toEqual({
      ...newcomer,
      device_id: expect.stringMatching(/^orvy-\d+$/) as string,
      device_name: 'Orvy TV',
      ...(legalAccepted && { legal_version: '2026-09-30' }),
    });
    // Nothing is sent here in either case: an acceptance already went along with the registration,
    // and without one there is nothing to tell.
    expect(backend.server.requestsTo('/v1/me/legal-acceptance')).toEqual([]);
  },
);

test('who signs in to an account with sources is through at once, a refused one stays where he is', async () => {
  const credentials = { email: 'anna@mail.example', password: backend.account.password };
  await expect(account().signIn({ ...credentials, password: 'wrong' })).rejects.toMatchObject({
    code: 'UNAUTHENTICATED',
  });
  expect(await onboarding()).toMatchObject({ flowPath: 'none', completed: false });
  const identity = { source_id: 's1' };
  const data = { name: 'Salon', source_type: 'm3u', config_values: {} };
  // The source is there before the successful sign-in, which is why the onboarding counts as
  // completed right after it.
  backend.account.records.put('', { kind: 'source', identity, data });
  await account().signIn(credentials);
  expect(await onboarding()).toMatchObject({ flowPath: 'signIn', completed: true });
});

test('where the backend fails behind a sign-in, also across a restart, nobody is asked for sources he has', async () => {
  await app.providers.read(appSettingsProvider.notifier).save({ legalAccepted: true });
  const data = { name: 'Salon', source_type: 'm3u', config_values: {} };
  backend.account.records.put('', { kind: 'source', identity: { source_id: 's1' }, data });
  // The returned function ends the disturbance; until it is called, each bootstrap request gets a
  // 502.
  const works = backend.server.disturb('/v1/me/bootstrap', { answer: { status: 502 } });
  const shown: string[] = [];
  const watch = () =>
    app.providers.listen(bootStateProvider(true), ({ kind }) => void shown.push(kind), {
      immediate: true,
    });
  watch();
  const credentials = { email: 'anna@mail.example', password: backend.account.password };
  // Not awaited, as the test goes on while the account's data are still missing.
  void account().signIn(credentials);
  const asksLater = () =>
    vi.waitFor(() => {
      expect(app.providers.read(accountMissingProvider)).toBe(true);
      // 5000 ms is the first wait of the backoff, so the next try is scheduled.
      expect(app.time.delaysMs).toContain(5000);
    });
  await asksLater();

  await app.stop();
  // The same data folder lets the second start find the session and the note of the unfinished
  // sign-in.
  app = await AppCore.start({ dataFolder, surface: 'tv', backend });
  // Emptied so that the checks below speak of the second start alone.
  shown.length = 0;
  watch();
  await asksLater();
  expect(shown.at(-1)).toBe('profileGate');
  works();
  await app.time.pass(5000);
  await vi.waitFor(() => expect(app.providers.read(profileListProvider)).toHaveLength(3));
  await vi.waitFor(async () => expect(await onboarding()).toMatchObject({ completed: true }));
  expect(shown).not.toContain('onboarding');
});

test('whoever logs out while the account is waited for is a guest, and it is asked for no more', async () => {
  backend.server.disturb('/v1/me/bootstrap', { hangUp: true });
  const credentials = { email: 'anna@mail.example', password: backend.account.password };
  app.open();
  const signingIn = account().signIn(credentials);
  await vi.waitFor(() => expect(app.providers.read(accountMissingProvider)).toBe(true));
  await account().signOut();
  // The sign-in has to settle after the sign-out, or this would hang.
  await signingIn;
  expect(await onboarding()).toMatchObject({ flowPath: 'none' });
  expect(app.time.delaysMs).not.toContain(5000);
});

test('somebody who used the app as a guest keeps going, and names the profile of a new account', async () => {
  await app.providers.read(onboardingProgressProvider.notifier).completeOnboarding('guest');
  // With a source of his own the guest has the sources step behind him, but the onboarding of the
  // new account is still open.
  await app.providers.read(sourcesRepositoryProvider).upsertSource(sourceOf('s1'));
  await account().register(newcomer);
  expect(await onboarding()).toMatchObject({ sourcesVisited: true, completed: false });
});

test.each([
  ['tokens', { user: { id: 'user-1' } }],
  ['user', { tokens: { access_token: 'a', refresh_token: 'b' } }],
])('an answer without "%s" signs nobody in', async (_, answer) => {
  backend.server.disturb('/v1/auth/login', { answer: jsonAnswer(answer) });
  await expect(account().signIn(newcomer)).rejects.toThrow(TypeError);
  expect(signedIn()).toBeUndefined();
  // Nothing may be stored either, or half a session would be left on the device.
  expect(await app.host.secrets.readAll()).toEqual({});
});

const device = () => app.providers.read(deviceSignInProvider);
const shownCode = async () => {
  await vi.waitFor(() => expect(device().phase).toBe('waiting'));
  return device().authorization!.userCode;
};

test('a TV is let in on a phone, also when it no longer shows the code', async () => {
  const leave = app.providers.listen(deviceSignInProvider, () => undefined);
  const code = await shownCode();
  await app.time.pass(2000);
  // The first poll found the code pending. The next timer must be set before time moves on,
  // otherwise the step below would pass without a poll.
  await vi.waitFor(() => expect(app.time.delaysMs).toContain(2000));
  backend.deviceSignIns.settle(code, backend.account);
  // The delay keeps the answer on its way while the page is left, so the approval arrives when
  // nobody listens any more.
  backend.server.disturb(POLL, { delayMs: 100 });
  await app.time.pass(2000);
  leave();
  await vi.waitFor(() => expect(signedIn()).toBe('anna@mail.example'));
});

test('a TV that shows another page for a moment keeps its code, and is let in when people come back', async () => {
  const open = () => app.providers.listen(deviceSignInProvider, () => undefined);
  const leave = open();
  const code = await shownCode();
  leave();
  backend.deviceSignIns.settle(code, backend.account);
  await app.time.pass(60_000);
  // The timer went off during this minute, but a code that isn't shown only sets its timer again
  // and asks nothing.
  expect(backend.server.requestsTo(POLL)).toEqual([]);
  open();
  expect(await shownCode()).toBe(code);
  await app.time.pass(2000);
  await vi.waitFor(() => expect(signedIn()).toBe('anna@mail.example'));
});

test.each([
  ['was left for long', () => app.time.pass(5 * 60_000)],
  ['is not needed any more', () => account().register(newcomer)],
])('a code that %s is forgotten', async (_, end) => {
  const leave = app.providers.listen(deviceSignInProvider, () => undefined);
  await shownCode();
  leave();
  await end();
  await vi.waitFor(() => expect(app.providers.exists(deviceSignInProvider)).toBe(false));
});

test('a refused code gives way to another one', async () => {
  app.providers.listen(deviceSignInProvider, () => undefined);
  const code = await shownCode();
  backend.deviceSignIns.settle(code, 'denied');
  await app.time.pass(2000);
  await vi.waitFor(() => expect(device().phase).toBe('denied'));
  // Restarting invalidates the provider, so it builds anew and asks for another code.
  app.providers.read(deviceSignInProvider.notifier).restart();
  expect(await shownCode()).not.toBe(code);
});

test.each<[string, Trouble, number]>([
  [INIT, { hangUp: true, times: 2 }, 5000],
  [POLL, { answer: { status: 502 }, times: 2 }, 5000],
  [POLL, { answer: jsonAnswer({ status: 'slow_down' }), times: 1 }, 7000],
])('where %s answers with %j the device waits and goes on', async (path, trouble, delayMs) => {
  backend.server.disturb(path, trouble);
  app.providers.listen(deviceSignInProvider, () => undefined);
  // The poll starts only after the code is there and its interval has passed; the request for the
  // code goes out by itself.
  if (path === POLL) {
    await shownCode();
    await app.time.pass(2000);
  }
  await vi.waitFor(() => expect(app.time.delaysMs).toContain(delayMs));
  // Two failures in a row take two waits, 5000 and then the doubled 10000 ms, before the third try
  // succeeds. Slowing down is a proper answer and doesn't count as offline.
  if (trouble.times === 2) {
    expect(device().isOffline).toBe(true);
    await app.time.pass(5000);
    await vi.waitFor(() => expect(app.time.delaysMs).toContain(10_000));
    await app.time.pass(10_000);
  }
  await vi.waitFor(() => expect(device()).toMatchObject({ phase: 'waiting' }));
  // A successful answer replaces the whole state, and the offline mark goes with it.
  await vi.waitFor(() => expect(device().isOffline).toBeFalsy());
});

test('a backend that was away before the code does not make the device slow after it', async () => {
  backend.server.disturb(INIT, { hangUp: true, times: 1 });
  backend.server.disturb(POLL, { hangUp: true, times: 1 });
  app.providers.listen(deviceSignInProvider, () => undefined);
  await vi.waitFor(() => expect(app.time.delaysMs).toContain(5000));
  await app.time.pass(5000);
  await shownCode();
  await app.time.pass(2000);
  await vi.waitFor(() => expect(device().isOffline).toBe(true));
  // The code's arrival reset the backoff. Without that, this second failure would wait 10000 ms.
  expect(app.time.delaysMs).toContain(5000);
});

test.each([
  [{ device_code: 'd', user_code: 'u', verification_uri: 'orvy.example' }, 'verification_uri'],
  [{ device_code: ' ', user_code: 'u', verification_uri: 'https://orvy.example' }, 'device_code'],
])('an answer like %j is no code', async (answer, field) => {
  backend.server.disturb(INIT, { answer: jsonAnswer(answer) });
  app.providers.listen(deviceSignInProvider, () => undefined);
  await vi.waitFor(() => expect(device().phase).toBe('error'));
  expect(String(device().error)).toContain(`Missing device authorization field: ${field}`);
});
