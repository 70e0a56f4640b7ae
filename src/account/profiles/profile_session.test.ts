/*
 * Runs the profile session of a whole app against a pretend backend and compares what the device
 * holds with what the backend was asked and has stored. Each test gets a new app and backend, then
 * disturbs, delays or holds back single answers to reach the awkward moments. A selection ends
 * before its start-up sync does, so results of background work are awaited with vi.waitFor, while
 * checks without it must hold at once.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { jsonAnswer, refusal } from '../../../test/world/backend/answers.ts';
import type { BackendPartner } from '../../../test/world/backend/backend.ts';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { requestFor } from '../../player/testing/player_stage.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { playbackLeaseProvider } from '../leases/playback_lease_notifier.ts';
import { startupProfileSyncProvider } from '../sync/startup_profile_sync.ts';
import { syncEngineRunProvider } from '../sync/sync_runner.ts';
import { startAccountWorld } from '../testing/account_world.ts';
import type { AppCore } from '../testing/app_core.ts';
import { confirmedProfileProvider } from './confirmed_profile.ts';
import { activeProfileProvider, profileSessionProvider } from './profile_session.ts';

/**
 * Matches the selection of whichever profile, so counts taken with it cover all of them together.
 */
const SELECT = /\/select$/;
const SETTINGS = '/v1/profile/settings';

let backend: BackendPartner;
let app: AppCore;

beforeEach(async () => {
  ({ app, backend } = await startAccountWorld());
});

afterEach(() => app.stop());

/**
 * These helpers are functions because app and backend are replaced before each test and the state
 * has to be read anew at each check.
 */
const profiles = () => app.providers.read(profileSessionProvider.notifier);
const present = () => app.providers.read(profileSessionProvider).value;
const selectedId = () => app.providers.read(selectedProfileIdProvider);
const startupSync = () => app.providers.read(startupProfileSyncProvider);
const settings = () => app.providers.read(appSettingsProvider).value;
const settingsOf = (id: string) => backend.account.records.existing(id, 'setting');
const confirmed = () => app.providers.read(confirmedProfileProvider);

/**
 * Stores films with the ids '1' up to count. The position of 12.9 seconds isn't a whole number on
 * purpose: it shows how fractions are read.
 */
function addFilms(kind: string, count: number, profileId = 'anna'): void {
  for (let film = 1; film <= count; film++) {
    const identity = { provider: 'tmdb', media_type: 'movie', content_id: String(film) };
    backend.account.records.put(profileId, { kind, identity, data: { position_seconds: 12.9 } });
  }
}

test.each(['told', 'absent', 'null'] as const)(
  'a profile comes with all its data, also where empty members are %s',
  async (emptyMembers) => {
    // With three entries to a page the seven places come as 3, 3 and 1, so a reader that stops
    // after the first page fails.
    Object.assign(backend.manner, { emptyMembers, isTalkative: true, pageSize: 3 });
    addFilms('progress', 7);
    addFilms('favorite', 2);
    await profiles().select('anna', { pin: '  ' });
    expect(present()).toMatchObject({ profile: { id: 'anna', name: 'Anna', isProtected: false } });
    // 12.9 seconds become 12 000 ms: the fraction is dropped, not rounded up to 13 000.
    expect(present()?.progress?.map(({ positionMs }) => positionMs)).toEqual(Array(7).fill(12_000));
    expect(present()?.favorites).toHaveLength(2);
    const [select] = backend.server.requestsTo(SELECT);
    expect(select?.body.toString()).toBe('{"pin":null}');
    await vi.waitFor(() => expect(startupSync()).toEqual({ status: 'ready', profileKey: 'anna' }));
  },
);

// In the first case one page of three gets through before the broken answer, so 3 of the 5 places
// remain. In the second the list is missing from the start and stays undefined, which differs from
// an empty list.
test.each([
  ['has no last page', { after: 1, answer: jsonAnswer({ items: null }) }, 3],
  ['is left out, which empties nothing', { answer: jsonAnswer({}) }, undefined],
])('a profile opens with its PIN also where its list of places %s', async (_, trouble, count) => {
  backend.manner.pageSize = 3;
  addFilms('progress', 5, 'paula');
  backend.server.disturb('/v1/profile/progress', trouble);
  await profiles().select('paula', { pin: '1234' });
  expect(selectedId()).toBe('paula');
  expect(present()?.progress?.length).toBe(count);
});

test('where the backend fails the app runs on the profile, but nothing is sent before it is selected there', async () => {
  await profiles().select('anna');
  // A 503 is no refusal of the profile. Ben has no PIN and is in the list, so the device opens him
  // from what it knows and keeps the error for the sync status.
  backend.server.disturb(SELECT, { answer: refusal(503, 'INTERNAL_ERROR', 'Oh'), times: 1 });
  await profiles().select('ben');
  expect([selectedId(), present()?.profile.name]).toEqual(['ben', 'Ben']);
  expect(startupSync()).toMatchObject({ status: 'failedUsable', profileKey: 'ben' });

  const change = (show: boolean) =>
    app.providers.read(appSettingsProvider.notifier).save({ adaptiveStreaming: show });
  await change(false);
  expect(backend.server.requestsTo(SETTINGS)).toEqual([]);
  // Selects Ben at the backend after all; from then on changes may be sent.
  await confirmed().ensure('ben');
  await change(true);
  await vi.waitFor(() => expect(settingsOf('ben')).not.toEqual([]));
  // Had the first change gone out too early, it would have landed with Anna, whom the backend
  // still had selected.
  expect(settingsOf('anna')).toEqual([]);
});

test('settings that are on their way reach the profile for which they were changed', async () => {
  await profiles().select('anna');
  backend.server.disturb(SETTINGS, { delayMs: 1000, times: 1 });
  await app.providers.read(appSettingsProvider.notifier).save({ adaptiveStreaming: false });
  // The request has to be under way before Ben is selected, or the test would not meet the
  // overlap.
  await vi.waitFor(() => expect(backend.server.requestsTo(SETTINGS)).toHaveLength(1));
  await profiles().select('ben');
  // Checked without waiting: the selection of Ben may not end before Anna's change has arrived.
  expect(settingsOf('anna')).not.toEqual([]);
  await vi.waitFor(() => expect(startupSync()).toMatchObject({ status: 'ready' }));
  expect(settingsOf('ben')).toEqual([]);
});

test('of two selections at once the later one counts, here and there', async () => {
  // The delay would let Anna's answer come last and win if the two selections did not run in turn.
  backend.server.disturb('/v1/me/profiles/anna/select', { delayMs: 100 });
  await Promise.all([profiles().select('anna'), profiles().select('ben')]);
  expect([selectedId(), present()?.profile.id]).toEqual(['ben', 'ben']);
  // Splitting '/v1/me/profiles/anna/select' at the slashes gives an empty first part, so the id is
  // at index 4.
  expect(backend.server.requestsTo(SELECT).map(({ path }) => path.split('/')[4])).toEqual([
    'anna',
    'ben',
  ]);
});

test('who goes back while a profile is being opened stays in the one before, here and there', async () => {
  await profiles().select('anna');
  await vi.waitFor(() => expect(startupSync()).toMatchObject({ status: 'ready' }));
  const letIn = backend.server.holdBack(SELECT);
  const page = new AbortController();
  const choice = profiles().select('ben', { signal: page.signal });
  const selects = () => backend.server.requestsTo(SELECT).map(({ path }) => path.split('/')[4]);
  // Ben's request must have reached the backend before the page gives up, since only then can the
  // two sides disagree.
  await vi.waitFor(() => expect(selects()).toEqual(['anna', 'ben']));
  page.abort();
  await expect(choice).rejects.toThrow();
  letIn();
  await vi.waitFor(() => expect(confirmed().is('anna')).toBe(true));
  expect([selectedId(), present()?.profile.id]).toEqual(['anna', 'anna']);
  // The third request takes the backend back to Anna, as the one for Ben may have taken effect
  // there although nobody waited for it.
  expect(selects()).toEqual(['anna', 'ben', 'anna']);
});

test('what one profile watches ends when another one comes into use, and only then', async () => {
  const playback = () => app.providers.read(currentPlaybackProvider);
  await profiles().select('anna');
  app.providers.read(currentPlaybackProvider.notifier).open(requestFor('harbour.ts'));
  const lease = { kind: 'live', sourceId: 's1', contentKey: 'harbour' } as const;
  // The lease makes the end visible at the backend too, as a stop request.
  await app.providers.read(playbackLeaseProvider.notifier).beginMainPlayback(lease);
  // Selecting the profile that is already in use must not interrupt what it plays.
  await profiles().select('anna');
  expect(playback()).toBeDefined();
  await profiles().select('ben');
  expect(playback()).toBeUndefined();
  const ends = () => backend.server.requestsTo(/\/lease\/.*\/stop$/);
  await vi.waitFor(() => expect(ends()).toHaveLength(1));
});

test('a protected profile opens with its PIN only, which the way back to the backend needs again', async () => {
  await profiles().select('anna');
  // A refusal is thrown before the session or the selected id is touched, so Anna stays in use.
  await expect(profiles().select('paula', { pin: '0000' })).rejects.toMatchObject({ status: 403 });
  expect([selectedId(), present()?.profile.id]).toEqual(['anna', 'anna']);
  await profiles().select('paula', { pin: '1234' });
  app.providers.read(accountSessionProvider.notifier).markServerLost();
  await app.time.pass(5000);
  // The four are Anna, Paula with the wrong PIN, Paula with the right one, and the selection
  // repeated after the connection was lost.
  await vi.waitFor(() => expect(backend.server.requestsTo(SELECT)).toHaveLength(4));
  expect(backend.server.requestsTo(SELECT)[3]?.body.toString()).toBe('{"pin":"1234"}');
  await vi.waitFor(() => expect(confirmed().is('paula')).toBe(true));
});

test('a PIN that another device changed is tried once; what is changed meanwhile waits for the new one', async () => {
  await profiles().select('paula', { pin: '1234' });
  await vi.waitFor(() => expect(startupSync().status).toBe('ready'));
  const paula = backend.account.profiles.find(({ id }) => id === 'paula')!;
  paula.pin = '5678';
  // Without the doubt the app would still count Paula as confirmed and never try the old PIN
  // again.
  confirmed().doubt();
  const { length } = backend.server.requestsTo(SELECT);
  await app.providers.read(appSettingsProvider.notifier).save({ showAdultContent: true });
  const sync = () => app.providers.read(syncEngineRunProvider)({ force: true });
  for (let minute = 0; minute < 3; minute++) await sync();
  await app.providers.read(accountSessionProvider.notifier).reselectLastProfile();
  // Three forced syncs and a reselection add just one request: after the refusal the old PIN isn't
  // sent again.
  expect(backend.server.requestsTo(SELECT)).toHaveLength(length + 1);
  expect(settingsOf('paula')).toEqual([]);

  await profiles().select('paula', { pin: '5678' });
  await sync();
  expect(settingsOf('paula')).not.toEqual([]);
});

test('a server in front of the backend that refuses once keeps no profile from its changes', async () => {
  await profiles().select('anna');
  await vi.waitFor(() => expect(startupSync().status).toBe('ready'));
  confirmed().doubt();
  // The HTML body shows that the answer isn't the backend's own, so this 403 must not count as a
  // refusal of the profile. The next attempt is free to succeed.
  backend.server.disturb(SELECT, { answer: { status: 403, body: '<html>' }, times: 1 });
  await expect(confirmed().ensure('anna')).rejects.toMatchObject({ status: 403 });
  await confirmed().ensure('anna');
  expect(confirmed().is('anna')).toBe(true);
});

test('the data of another profile are no refresh of this one', async () => {
  await profiles().select('anna');
  const before = present();
  backend.server.disturb('/v1/profile/bootstrap', {
    answer: { body: JSON.stringify({ profile: { id: 'ben' } }) },
  });
  await profiles().refreshBootstrap();
  // Compares identity: the failed refresh falls back to the very session object in use and builds
  // no new one.
  expect(present()).toBe(before);
  expect(startupSync()).toMatchObject({ status: 'failedUsable', profileKey: 'anna' });
  expect(confirmed().is('anna')).toBe(false);
});

test('each profile has its own settings', async () => {
  const notifier = app.providers.read(appSettingsProvider.notifier);
  await notifier.save({ showAdultContent: true, localeOverride: 'fr' });
  await profiles().select('anna');
  // The first profile takes over the language set before there was one, but not the consent to
  // adult content. Ben, who comes second, gets neither.
  expect(settings()).toMatchObject({ showAdultContent: false, localeOverride: 'fr' });
  await notifier.save({ showAdultContent: true });
  await profiles().select('ben');
  expect(settings()).toMatchObject({ showAdultContent: false, localeOverride: undefined });
  await profiles().select('anna');
  expect(settings()).toMatchObject({ showAdultContent: true, localeOverride: 'fr' });
  expect(settings()?.legalAccepted).toBe(true);
});

test('who signs out while a profile is being opened has none', async () => {
  backend.server.holdBack(SELECT);
  const selection = profiles().select('anna');
  // Attached before the sign-out, so that the rejection has a handler at the moment it occurs.
  const outcome = expect(selection).rejects.toThrow('The session ended');
  await vi.waitFor(() => expect(backend.server.requestsTo(SELECT)).toHaveLength(1));
  await app.providers.read(accountSessionProvider.notifier).signOut();
  await outcome;
  expect([selectedId(), present()]).toEqual([undefined, undefined]);
});

test('new data of a profile are no news for whoever shows it', async () => {
  await profiles().select('anna');
  const heard = vi.fn();
  // Listens to the profile as shown, without its data or the time of its selection, so a refresh
  // that changes only those has to stay silent.
  app.providers.listen(activeProfileProvider, heard);
  addFilms('favorite', 1);
  await profiles().refreshBootstrap();
  expect(present()?.favorites).toHaveLength(1);
  expect(heard).not.toHaveBeenCalled();
});
