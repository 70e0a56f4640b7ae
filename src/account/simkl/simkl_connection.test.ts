/*
 * Checks the link between an account and Simkl as the app shows it, from reading the connection
 * through the PIN and its polls to history and pauses. Every test gets a fresh backend and app in
 * backend and app, which the small helpers below read at each call. The notifier's state moves
 * between notConnected, pinPending, connected, failed and error. Time is simulated: the tests move
 * it with app.time.pass to trigger polls and expiry, and use the server's hold and disturb to
 * place answers and failures exactly.
 */
import { beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import type { BackendPartner } from '../../../test/world/backend/backend.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { profileSessionProvider } from '../profiles/profile_session.ts';
import { startAccountWorld } from '../testing/account_world.ts';
import type { AppCore } from '../testing/app_core.ts';
import { simklApiProvider } from './simkl_api.ts';
import { simklConnectionProvider } from './simkl_connection_notifier.ts';

const CONNECTION = '/v1/simkl/connection';
const POLL = '/v1/simkl/pin/poll';
const link = { userName: 'anna', features: { scrobbling: true }, seen: [] };

let backend: BackendPartner;
let app: AppCore;

beforeEach(async () => {
  ({ backend, app } = await startAccountWorld());
  // Registered for each test anew, so that no poll of one test runs on into the next.
  onTestFinished(() => app.stop());
});

const simkl = () => app.providers.read(simklConnectionProvider.notifier);
const shown = () => app.providers.read(simklConnectionProvider).value;
/** As a page does it, which shows the link. */
async function openPage(): Promise<() => void> {
  // The listener does what an open page does: it keeps the provider in use. Calling the returned
  // function is leaving the page.
  const leave = app.providers.listen(simklConnectionProvider, () => undefined);
  await app.providers.read(simklConnectionProvider.future);
  return leave;
}
async function showPin(): Promise<string> {
  await simkl().startPin();
  const state = shown();
  return state?.kind === 'pinPending' ? state.userCode : '';
}

/**
 * The features that are off when the answer names none. Anything but an exact true counts as off
 * too, such as 'true' or 1.
 */
const NOTHING_ON = {
  scrobbling: false,
  historyImport: false,
  historyExport: false,
  playbackImport: false,
  watchlist: false,
  ratings: false,
};

test.each([
  [
    { connected: true },
    { userName: '', features: NOTHING_ON, isLegacy: false, needsReauth: false },
  ],
  [
    {
      connected: true,
      user_name: 'anna',
      features: { watchlist: true, scrobbling: 'true', ratings: 1 },
      is_legacy: true,
      needs_reauth: 'true',
      last_sync_at: '2026-12-16T10:05:00+01:00',
    },
    {
      userName: 'anna',
      features: { ...NOTHING_ON, watchlist: true },
      isLegacy: true,
      needsReauth: false,
      lastSyncAt: new Date('2026-12-16T09:05:00Z'),
    },
  ],
  [{ connected: 'true', user_name: 'anna' }, undefined],
  [{ connected: true, features: ['scrobbling'] }, undefined],
])('the answer %j is read with care', async (answer, connection) => {
  backend.server.disturb(CONNECTION, { answer: jsonAnswer(answer) });
  await openPage();
  // The last two rows must end as no link at all: connected has to be exactly true, and a list in
  // place of the features spoils the whole answer.
  expect(shown()).toEqual(
    connection ? { kind: 'connected', connection } : { kind: 'notConnected' },
  );
});

test('a confirmed PIN connects once, however many polls hear of it', async () => {
  await openPage();
  const code = await showPin();
  // Nobody has confirmed the PIN yet, so this poll must leave it on show.
  await simkl().pollPin(code);
  expect(shown()?.kind).toBe('pinPending');
  backend.simklLinks.settle(code, 'approved');
  // Both polls may hear of the approval, but only one connection may come of it.
  await Promise.all([simkl().pollPin(code), simkl().pollPin(code)]);
  expect(shown()).toMatchObject({
    connection: { userName: 'anna', features: { scrobbling: true } },
  });
  // Taking the news uses it up, so the greeting appears once.
  expect([simkl().takeJustConnected(), simkl().takeJustConnected()]).toEqual([true, false]);

  await simkl().setFeature('watchlist', true);
  expect(shown()).toMatchObject({
    connection: { features: { scrobbling: true, watchlist: true } },
  });
  backend.server.disturb('/v1/simkl/settings', { answer: { status: 500 } });
  await expect(simkl().setFeature('watchlist', false)).rejects.toThrow();
  // The backend refused the change, so the feature must still be shown as it was before.
  expect(shown()).toMatchObject({ connection: { features: { watchlist: true } } });
  await simkl().disconnect();
  expect(shown()).toEqual({ kind: 'notConnected' });
});

test('a PIN that is confirmed after its page was left connects as soon as that is opened again', async () => {
  const leave = await openPage();
  const code = await showPin();
  leave();
  // The page is closed for a minute, and the pending PIN has to outlast that.
  await app.time.pass(60_000);
  backend.simklLinks.settle(code, 'approved');
  await openPage();
  await vi.waitFor(() => expect(shown()?.kind).toBe('connected'));
});

test('a PIN connects wherever its user is, and greets them when they come back', async () => {
  const leave = await openPage();
  const code = await showPin();
  leave();
  backend.simklLinks.settle(code, 'approved');
  // The first poll fails. A 502 says nothing about the PIN, so polling has to go on.
  backend.server.disturb(POLL, { answer: { status: 502 }, times: 1 });
  await app.time.pass(5000);
  await vi.waitFor(() => expect(backend.server.requestsTo(POLL)).toHaveLength(1));
  // Each try moves the time on by another five seconds, until a later poll has made the link on
  // the backend. No page is open all the while.
  await vi.waitFor(async () => {
    await app.time.pass(5000);
    expect(backend.account.simkl).toBeDefined();
  });
  await openPage();
  await vi.waitFor(() => expect(shown()?.kind).toBe('connected'));
  // The link was made unseen, so the news of it has to be kept until a page takes it.
  expect([simkl().takeJustConnected(), simkl().takeJustConnected()]).toEqual([true, false]);
});

test('one poll waits for the other, and nobody asks after a PIN that was given up', async () => {
  await openPage();
  await showPin();
  const answer = backend.server.hold(POLL);
  // Long enough for several polls of five seconds each, but the first one is still unanswered, so
  // no second may start.
  await app.time.pass(20_000);
  await vi.waitFor(() => expect(backend.server.requestsTo(POLL)).toHaveLength(1));
  answer();
  // Given up while an answer is on its way. That answer must not start another round.
  simkl().cancelPin();
  await app.time.pass(60_000);
  // No timer is left behind, so nothing can wake the polling up again.
  expect(app.time.delaysMs).toEqual([]);
  expect(backend.server.requestsTo(POLL)).toHaveLength(1);
});

test('a PIN that is confirmed right before it expires connects the account, although its page was left', async () => {
  const leave = await openPage();
  const code = await showPin();
  leave();
  backend.simklLinks.settle(code, 'approved');
  // The whole life of the PIN goes by in one step, and the approval has to be noticed before the
  // PIN is dropped.
  await app.time.pass(15 * 60_000);
  // With the PIN settled and no page open, nothing keeps the provider any longer.
  await vi.waitFor(() => expect(app.providers.exists(simklConnectionProvider)).toBe(false));
  await openPage();
  expect(shown()).toMatchObject({ connection: { userName: 'anna' } });
});

test.each([
  ['it has expired', () => app.time.pass(15 * 60_000)],
  [
    'it has expired while its device was in standby',
    () => {
      // The PIN runs out while the device sleeps, so that has to be noticed within the five
      // seconds after it wakes.
      app.time.standBy(15 * 60_000);
      return app.time.pass(5000);
    },
  ],
  ['its user has left', () => app.providers.read(accountSessionProvider.notifier).signOut()],
])('a PIN goes when %s', async (_, end) => {
  const leave = await openPage();
  await showPin();
  leave();
  await app.time.pass(60_000);
  // No page listens any more, so only the pending PIN keeps the provider here. Without this check
  // the test would also pass if leaving the page were enough to end it.
  expect(app.providers.exists(simklConnectionProvider)).toBe(true);
  await end();
  await vi.waitFor(() => expect(app.providers.exists(simklConnectionProvider)).toBe(false));
});

test('a refused PIN fails while it is shown, and giving up brings the former link back', async () => {
  backend.account.simkl = { ...link, isLegacy: true };
  await openPage();
  const former = shown();
  const old = await showPin();
  backend.simklLinks.settle(old, 'expired');
  const code = await showPin();
  // The answer is about the first PIN, which has expired. It must not take down the second one
  // that is on show.
  await simkl().pollPin(old);
  expect(simkl().isShowingPin(code)).toBe(true);
  // A fault of the backend is no verdict on the PIN, unlike the refusal further down, which ends
  // in failed.
  backend.server.disturb('/v1/simkl/pin/poll', { answer: { status: 502 }, times: 1 });
  await simkl().pollPin(code);
  expect(simkl().isShowingPin(code)).toBe(true);
  backend.simklLinks.settle(code, 'refused');
  await simkl().pollPin(code);
  expect(shown()?.kind).toBe('failed');
  backend.server.disturb('/v1/simkl/pin/start', { hangUp: true, times: 1 });
  await simkl().startPin();
  expect(shown()?.kind).toBe('error');
  simkl().cancelPin();
  // The link from before the first PIN has outlasted two PINs, a refusal and a failed start.
  expect(shown()).toEqual(former);
});

test('a reload keeps the PIN that somebody is typing, and a failed one the link', async () => {
  await openPage();
  const code = await showPin();
  const reload = async () => {
    // Makes the provider read again, as a reload does, while its former state is still there to be
    // kept.
    app.providers.invalidate(simklConnectionProvider);
    await app.providers.read(simklConnectionProvider.future);
  };
  backend.account.simkl = link;
  await reload();
  expect(simkl().isShowingPin(code)).toBe(true);
  simkl().cancelPin();
  // The reload did read the new link, but kept it behind the PIN until that was given up.
  expect(shown()?.kind).toBe('connected');
  // The JSON breaks off in the middle, so the answer cannot be read. That must not be taken for a
  // lost link.
  backend.server.disturb(CONNECTION, { answer: { body: '{"connected":' } });
  await reload();
  expect(shown()?.kind).toBe('connected');
});

test('what the backend finds on Simkl has the link read again', async () => {
  backend.account.simkl = link;
  // Only the first check finds something. The second one finds nothing new, which ends the round.
  const check = { answer: jsonAnswer({ imported: 3 }), times: 1 };
  backend.server.disturb('/v1/simkl/sync/check', check);
  await openPage();
  await vi.waitFor(() => expect(backend.server.requestsTo(/check$/)).toHaveLength(2));
  // Once for the opened page, and once more because the first check brought three titles.
  expect(backend.server.requestsTo(CONNECTION)).toHaveLength(2);
});

test('a history is imported for the profile in use only', async () => {
  const seen = [{ provider: 'tmdb', media_type: 'movie', content_id: '603' }];
  backend.account.simkl = { ...link, seen };
  const profiles = app.providers.read(profileSessionProvider.notifier);
  const importHistory = () => app.providers.read(simklApiProvider).importHistory();
  const imported = (id: string) => backend.account.records.existing(id, 'progress').length;
  await profiles.select('anna');
  // The app moves on to ben, but the backend does not hear of it and still has anna chosen.
  backend.server.disturb(/select$/, { answer: { status: 502 }, times: 1 });
  await profiles.select('ben');
  // Before it imports, the API runs a sync that begins with the choice of the profile. Without
  // that, the film would land in anna's history.
  expect(await importHistory()).toBe(1);
  expect([imported('anna'), imported('ben')]).toEqual([0, 1]);
});

test('a long import keeps nobody from another profile', async () => {
  backend.account.simkl = link;
  const IMPORT = '/v1/simkl/sync/import';
  const profiles = app.providers.read(profileSessionProvider.notifier);
  await profiles.select('anna');
  const release = backend.server.hold(IMPORT);
  const imported = app.providers.read(simklApiProvider).importHistory();
  await vi.waitFor(() => expect(backend.server.requestsTo(IMPORT)).toHaveLength(1));
  // Has to end while the import is still unanswered, or this line would wait for the release below
  // it.
  await profiles.select('paula', { pin: '1234' });
  release();
  expect(await imported).toBe(0);
});

test('a pause names the episode, and failing it disturbs nobody', async () => {
  const api = app.providers.read(simklApiProvider);
  const film = { provider: 'tmdb', mediaType: 'movie', contentId: 'movie:603' };
  await api.scrobblePause(film, 49);
  backend.server.disturb(/pause$/, { hangUp: true });
  // Resolves although the connection breaks. A progress of 0 is a real value and must be sent, not
  // left out as if it were missing.
  await api.scrobblePause({ ...film, seasonNumber: 2, episodeNumber: 5 }, 0);
  const told = backend.server.requestsTo(/pause$/).map(({ body }) => JSON.parse(body.toString()));
  const title = { provider: 'tmdb', media_type: 'movie', content_id: 'movie:603' };
  expect(told).toEqual([
    { ...title, progress: 49 },
    { ...title, progress: 0, season_number: 2, episode_number: 5 },
  ]);
});
