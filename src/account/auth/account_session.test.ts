/*
 * Runs the account session against a test backend and a clock that moves only when a test passes
 * time, and checks what remains after starts, sign-ins, expiry and sign-outs. The setup gives each
 * test a signed-in account whose data lie in a folder on the device. A restart puts a new app on
 * the same folder and backend, so whatever it knows without asking was stored by the app before.
 * Trouble is set up at the backend first, then the session is driven through its notifier, and the
 * result is read from providers, the request log and the host's storage.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { refusal } from '../../../test/world/backend/answers.ts';
import type { BackendPartner } from '../../../test/world/backend/backend.ts';
import type { Trouble } from '../../../test/world/stand_in_server.ts';
import { bootStateProvider } from '../../app/root/boot/boot_state_provider.ts';
import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { HostError } from '../../platform/host/errors.ts';
import { pendingSyncsProvider } from '../../sources/progress/pending_syncs.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { onboardingProgressProvider } from '../onboarding/onboarding_progress_notifier.ts';
import { profileListProvider } from '../profiles/profile_list.ts';
import { profileSessionProvider } from '../profiles/profile_session.ts';
import { ProfileName } from '../profiles/profile_values.ts';
import { createProfile } from '../profiles/save_profile.ts';
import { startAccountWorld } from '../testing/account_world.ts';
import { AppCore } from '../testing/app_core.ts';
import { accountBootstrapProvider, accountMissingProvider } from './account_bootstrap.ts';
import { accountSessionProvider } from './account_session.ts';
import { sessionExpiredProvider } from './session_expired.ts';

const BOOTSTRAP = '/v1/me/bootstrap';
const REFRESH = '/v1/auth/refresh';
const LOGOUT = '/v1/auth/logout';

let backend: BackendPartner;
let dataFolder: string;
let app: AppCore;

beforeEach(async () => {
  ({ app, backend, dataFolder } = await startAccountWorld());
});

afterEach(async () => {
  // Spies go first, so that stopping the app runs the real functions again.
  vi.restoreAllMocks();
  await app.stop();
});

/**
 * These helpers look up the app when they are called, so they speak of the new app after a
 * restart.
 */
const session = () => app.providers.read(accountSessionProvider).value;
const restored = () => app.providers.read(accountSessionProvider.future);
const sent = (path: string) => backend.server.requestsTo(path).length;
const selects = () => sent('/v1/me/profiles/anna/select');

/** The next start on the same device; what the last one was doing is broken off. */
async function startAgain(trouble?: Trouble): Promise<() => void> {
  await app.stop();
  // Request counts after a restart cover the new app alone, because the log is emptied between the
  // stop and the start.
  backend.server.requests.length = 0;
  // The pattern matches every path and is in place before the app exists, so even its first
  // request meets the trouble. The returned function ends the trouble; without any it does
  // nothing.
  const works = trouble ? backend.server.disturb(/./, trouble) : () => undefined;
  app = await AppCore.start({ dataFolder, backend });
  app.open();
  return works;
}

/** The backend ends the session, which shows in the next request. */
async function expireSession(): Promise<void> {
  // Ending the session at the backend alone changes nothing in the app. The refresh makes it
  // notice, and its own failure is swallowed because only the raised flag counts here.
  backend.sessions.endAll();
  await app.providers
    .read(accountBootstrapProvider.notifier)
    .refresh()
    .catch(() => undefined);
  expect(app.providers.read(sessionExpiredProvider)).toBe(true);
}

/** Loses what the account has on this device beside its user, so that the start must ask. */
async function forgetBootstrapCopy(): Promise<void> {
  // With the copy gone, the start can't return the kept session at once and has to wait for the
  // backend's answer. Call it before the restart, as it writes through the running app's host.
  await app.host.preferences.remove('account.offline.bootstrap.v1.user-1');
}

test('without the backend the app starts signed in at once, and finds back to it', async () => {
  const works = await startAgain({ hangUp: true });
  expect(await restored()).toMatchObject({ offline: true, restoredFromDevice: true });
  // The first attempt is planned with a delay of 0 ms, but the clock stands still, so nothing has
  // been sent yet.
  expect(backend.server.requests).toEqual([]);
  await app.providers.read(accountBootstrapProvider.future);
  await app.providers.read(profileSessionProvider.notifier).select('anna');
  expect(app.providers.read(selectedProfileIdProvider)).toBe('anna');

  let attempts = 0;
  // The first delay is the immediate attempt after the start, the rest come from the backoff,
  // which stays at 30 seconds once it gets there. The count is checked before time passes: 0
  // refreshes before the first delay, 1 before the 5 seconds, 5 before the last 30.
  for (const delayMs of [0, 5000, 10_000, 20_000, 30_000, 30_000]) {
    await vi.waitFor(() => expect(app.time.delaysMs).toContain(delayMs));
    expect(sent(REFRESH)).toBe(attempts++);
    await app.time.pass(delayMs);
  }
  // The sixth attempt has to fail and plan the next one before the trouble ends, or it might
  // succeed itself.
  await vi.waitFor(() => expect(app.time.delaysMs).toContain(30_000));
  works();
  // Anna was selected while offline, which the backend never heard of. Coming back selects her
  // there once more, hence exactly one request after the next attempt.
  expect(selects()).toBe(0);
  await app.time.pass(30_000);
  await vi.waitFor(() => expect(selects()).toBe(1));
  expect(session()).toMatchObject({ offline: false });
});

// The last column lists the origins of the reported errors. Only a failure in the backend's own
// format is reported; a gateway, a firewall or a portal is treated like no connection. A 401 with
// a web page as its body therefore doesn't end the session.
test.each<[string, Trouble, object, string[]]>([
  ['nobody answers', { hangUp: true }, { offline: true }, []],
  ['only a gateway answers', { answer: { status: 502 } }, { offline: true }, []],
  [
    'the backend fails',
    { answer: refusal(503, 'INTERNAL_ERROR', 'Oh') },
    { offline: true },
    ['auth_restore_session_refresh'],
  ],
  ['a firewall refuses', { answer: { status: 403, body: '<h1>No</h1>' } }, { offline: true }, []],
  ['a portal refuses', { answer: { status: 401, body: '<h1>Hotel</h1>' } }, { offline: true }, []],
  ['the answer is cut short', { breakOffAfter: 9 }, { offline: true }, []],
])('a start that must ask goes on offline when %s', async (_, trouble, expected, reports) => {
  // The session is restored during the start, so the spy has to be there before it.
  const report = vi.spyOn(AppErrorReporter, 'report');
  await forgetBootstrapCopy();
  await startAgain(trouble);
  expect(await restored()).toMatchObject({ ...expected, restoredFromDevice: false });
  expect(report.mock.calls.map(([, origin]) => origin)).toEqual(reports);
});

test("a start that must ask for the account's data reads no source again", async () => {
  await app.providers.read(sourcesRepositoryProvider).upsertSource(sourceOf('s1'));
  await forgetBootstrapCopy();
  await startAgain();
  const started = vi.fn();
  // The source stored above would show up here if the start asked for it to be read anew, as a
  // sign-in does.
  app.providers.listen(pendingSyncsProvider, started);
  await app.providers.read(accountBootstrapProvider.future);
  expect(sent('/v1/me/bootstrap')).toBe(1);
  expect(started).not.toHaveBeenCalled();
});

test('a refused session ends: the user is to sign in again, and nothing of it is left', async () => {
  await forgetBootstrapCopy();
  // The running app isn't told, unlike in expireSession, so it is the next start that learns of
  // the refusal.
  backend.sessions.endAll();
  await startAgain();
  expect(await restored()).toBeUndefined();
  expect(app.providers.read(sessionExpiredProvider)).toBe(true);
  expect(await app.host.secrets.readAll()).toEqual({});
  expect(Object.keys(await app.host.preferences.readAll()).join()).not.toContain('offline');
});

test.each<[string, Trouble]>([
  ['fails', { answer: refusal(503, 'INTERNAL_ERROR', 'Oh') }],
  ['hangs up', { hangUp: true }],
  ['gives half an answer', { breakOffAfter: 40 }],
])(
  'who signs in again after an expired session is in although the backend %s then, also without it',
  async (_, trouble) => {
    await app.providers.read(sourcesRepositoryProvider).upsertSource(sourceOf('s1'));
    await expireSession();
    // Only the bootstrap is disturbed; the sign-in itself gets its answer.
    backend.server.disturb(BOOTSTRAP, trouble);
    const credentials = { email: 'anna@mail.example', password: backend.account.password };
    await app.providers.read(accountSessionProvider.notifier).signIn(credentials);
    const boot = () => app.providers.read(bootStateProvider(true)).kind;
    await vi.waitFor(() => expect(boot()).toBe('profileGate'));
    // The three profiles come from the copy on the device, which an expired session leaves in
    // place.
    expect(app.providers.read(profileListProvider)).toHaveLength(3);

    // Now nothing answers at all, so the list proves that the failed bootstrap didn't damage the
    // stored copy.
    await startAgain({ hangUp: true });
    await vi.waitFor(() => expect(boot()).toBe('profileGate'));
    expect(app.providers.read(profileListProvider)).toHaveLength(3);
  },
);

test('who went on from the copy gets what other devices changed once the backend can tell it', async () => {
  await expireSession();
  // Nina is added after the app last got the list, so the copy still has three profiles and only a
  // fresh answer can give four.
  backend.account.addProfile('nina', 'Nina');
  const works = backend.server.disturb(BOOTSTRAP, { hangUp: true });
  const credentials = { email: 'anna@mail.example', password: backend.account.password };
  await app.providers.read(accountSessionProvider.notifier).signIn(credentials);
  expect(app.providers.read(profileListProvider)).toHaveLength(3);
  works();
  // Each poll moves the clock on by 30 seconds, so that planned retries come due however many it
  // takes.
  await vi.waitFor(async () => {
    await app.time.pass(30_000);
    expect(app.providers.read(profileListProvider)).toHaveLength(4);
  });
});

test('who signs in again goes on after five seconds of silence; a profile made then is waited for', async () => {
  await expireSession();
  const speak = backend.server.hold(BOOTSTRAP);
  const credentials = { email: 'anna@mail.example', password: backend.account.password };
  // Not awaited yet: the sign-in ends only when the bootstrap has settled, and that needs the
  // clock to be moved below.
  const signingIn = app.providers.read(accountSessionProvider.notifier).signIn(credentials);
  await vi.waitFor(() => expect(app.time.delaysMs).toContain(5000));
  await app.time.pass(5000);
  await signingIn;
  const names = () => app.providers.read(profileListProvider).map(({ name }) => name);
  expect(names()).toEqual(['Anna', 'Ben', 'Paula']);

  const speakAgain = backend.server.hold(BOOTSTRAP);
  const making = createProfile(app.providers, {
    name: ProfileName.parse('Nina'),
    avatarKey: 'profile_red',
  });
  // Nothing empties the log in this test, so the four include requests from before the sign-in.
  await vi.waitFor(() => expect(sent(BOOTSTRAP)).toBe(4));
  // Four times the five seconds that were enough for the sign-in: creating a profile must not fall
  // back to the copy, which lacks the new one.
  await app.time.pass(20_000);
  speak();
  speakAgain();
  await making;
  expect(names()).toEqual(['Anna', 'Ben', 'Paula', 'Nina']);
});

test('who signs in again and gets no answer to anything else is soon in the known profile', async () => {
  await expireSession();
  // Paths under /v1/auth don't match, so the sign-in is answered while the account's data,
  // profiles and syncs are kept waiting.
  backend.server.disturb(/^\/v1\/(me|profile|sync)/, { delayMs: 60_000 });
  const credentials = { email: 'anna@mail.example', password: backend.account.password };
  const opening = app.providers
    .read(accountSessionProvider.notifier)
    .signIn(credentials)
    .then(() => app.providers.read(profileSessionProvider.notifier).select('anna'));
  await vi.waitFor(async () => {
    await app.time.pass(2000);
    expect(app.providers.read(selectedProfileIdProvider)).toBe('anna');
  });
  // Lets a failure of the sign-in or the selection fail the test.
  await opening;
});

test('another one who signs in after an expired session finds nothing of the one before', async () => {
  await expireSession();
  // Without an answer for the newcomer, anything in the profile list could only come from the
  // account before.
  backend.server.disturb(BOOTSTRAP, { hangUp: true });
  const newcomer = { email: 'mia@mail.example', password: 'long enough' };
  await app.providers.read(accountSessionProvider.notifier).register(newcomer);
  await vi.waitFor(() => expect(app.providers.read(accountMissingProvider)).toBe(true));
  expect(app.providers.read(profileListProvider)).toEqual([]);
  const kept = Object.entries(await app.host.preferences.readAll());
  const ofAccounts = kept.filter(([key]) => key.startsWith('account.offline'));
  // The entries are turned into text with keys and values, so the name is found in either.
  expect(JSON.stringify(ofAccounts)).not.toContain('anna');
});

test('a key ring that is still locked at the start makes nobody a guest', async () => {
  await app.stop();
  // The app is started but not opened, which startAgain would do at once, because the secrets must
  // already be locked when the session is first built.
  app = await AppCore.start({ dataFolder, backend });
  const locked = new HostError('SECRETS_UNAVAILABLE', 'The key ring does not answer');
  const readAll = vi.spyOn(app.host.secrets, 'readAll').mockRejectedValue(locked);
  app.open();
  const boot = () => app.providers.read(bootStateProvider(true)).kind;
  await vi.waitFor(() => expect(boot()).toBe('secretsLocked'));
  readAll.mockRestore();
  // The failed build plans another one after the first backoff delay of 5 seconds, and by then the
  // secrets can be read.
  await app.time.pass(5000);
  await vi.waitFor(() => expect(session()?.user.id).toBe('user-1'));
  await vi.waitFor(() => expect(boot()).toBe('profileGate'));
});

test('whoever was signed in is asked to do so again when the secrets are lost', async () => {
  // The bootstrap copy stays on the device, but without the token it doesn't count as being signed
  // in.
  await app.host.secrets.change({ 'session.refreshToken': null });
  await startAgain();
  expect(await restored()).toBeUndefined();
  expect(app.providers.read(sessionExpiredProvider)).toBe(true);
  await vi.waitFor(() =>
    expect(app.providers.read(bootStateProvider(true)).kind).toBe('onboarding'),
  );
});

test('whoever signs out while the backend is silent is a guest, also after a crash', async () => {
  await app.providers.read(profileSessionProvider.notifier).select('anna');
  backend.server.disturb(LOGOUT, { delayMs: 60_000 });
  const signingOut = app.providers.read(accountSessionProvider.notifier).signOut();
  // The crash ends it in the middle.
  signingOut.catch(() => undefined);
  // The logout request is still unanswered here: the session is forgotten on the device before the
  // backend is told.
  await vi.waitFor(() => expect(session()).toBeUndefined());
  expect(app.providers.read(selectedProfileIdProvider)).toBeUndefined();
  await startAgain();
  expect(await restored()).toBeUndefined();
  // No tokens were left to the new app, so it has nothing to ask the backend about.
  expect(backend.server.requests).toEqual([]);
});

test('whoever signs out stands before the welcome page, and sees no home on the way', async () => {
  const shown: string[] = [];
  app.providers.listen(bootStateProvider(true), ({ kind }) => void shown.push(kind), {
    immediate: true,
  });
  await vi.waitFor(() => expect(shown.at(-1)).toBe('profileGate'));
  await app.providers.read(accountSessionProvider.notifier).signOut();
  // The states before the first profile gate belong to the start and are cut off. The exact list
  // rules out any state in between.
  expect(shown.slice(shown.indexOf('profileGate'))).toEqual(['profileGate', 'onboarding']);
});

test('a sign-out with an old token ends the session at the backend and keeps no new one', async () => {
  backend.sessions.expireAll();
  await app.providers.read(accountSessionProvider.notifier).signOut();
  expect(backend.server.requests.at(-1)?.path).toBe(LOGOUT);
  // The session can't be renewed with this token either, so the logout reached the session itself
  // and not just the old token.
  expect(backend.sessions.renew('refresh-3')).toBeUndefined();
  // Tokens renewed for the sake of the logout must not be stored after the session was forgotten.
  expect(await app.host.secrets.readAll()).toEqual({});
  const onboarding = await app.providers.read(onboardingProgressProvider.future);
  expect(onboarding).toMatchObject({ flowPath: 'none', completed: false });
});
