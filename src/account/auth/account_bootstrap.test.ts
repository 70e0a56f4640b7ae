/*
 * Tests how the account's data reach this device and what they may change there, with the app's
 * real providers against a simulated backend. The tests change the backend's records or disturb
 * its answers, have the account read again, and then compare the list of sources, the profiles or
 * the stored copy. Much of it concerns order: answers that are overtaken, a sign-out or another
 * account in between, and changes that still wait to be sent.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { jsonAnswer, refusal } from '../../../test/world/backend/answers.ts';
import type { BackendPartner } from '../../../test/world/backend/backend.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { pendingSyncsProvider } from '../../sources/progress/pending_syncs.ts';
import type { SourceChange } from '../../sources/store/source_change.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { profileSessionProvider } from '../profiles/profile_session.ts';
import { refreshSyncAction } from '../profiles/refresh_sync_action.ts';
import { startupProfileSyncProvider } from '../sync/startup_profile_sync.ts';
import { syncEngineRunProvider } from '../sync/sync_runner.ts';
import { startAccountWorld } from '../testing/account_world.ts';
import type { AppCore } from '../testing/app_core.ts';
import { accountApiProvider } from './account_api.ts';
import { accountBootstrapProvider } from './account_bootstrap.ts';
import { accountSessionProvider } from './account_session.ts';

const BOOTSTRAP = '/v1/me/bootstrap';

let backend: BackendPartner;
let app: AppCore;

beforeEach(async () => {
  ({ app, backend } = await startAccountWorld());
});

afterEach(() => app.stop());

const sources = () => app.providers.read(sourcesRepositoryProvider);

/**
 * Throws the known account away and builds it anew, as a new session would. The notifier's refresh
 * differs: it asks while the known account stays in place.
 */
async function reload() {
  app.providers.invalidate(accountBootstrapProvider);
  return app.providers.read(accountBootstrapProvider.future);
}

/**
 * Putting the same source_id again replaces the record, which is how the tests change a source. A
 * put without data marks it as deleted.
 */
function keepSource(id: string, baseUrl: string): void {
  const data = { name: id, source_type: 'xtream', is_active: true, config_values: { baseUrl } };
  backend.account.records.put('', { kind: 'source', identity: { source_id: id }, data });
}

test('the account brings its sources, and tells which are reached in another way', async () => {
  // Known only to this device. The account's list doesn't name it, and that alone must not remove
  // it.
  await sources().upsertSource(sourceOf('own'));
  keepSource('a', 'http://old.test');
  keepSource('b', 'http://b.test');
  await reload();
  // Listening begins after the first reload, so only the differences that the second one brings
  // are collected.
  const changes: SourceChange[] = [];
  sources().changes.listen((change) => changes.push(change));
  keepSource('a', 'http://new.test');
  backend.account.records.put('', { kind: 'source', identity: { source_id: 'b' } });
  await reload();
  const shown = await app.providers.read(sourcesNotifierProvider.future);
  expect(shown.map(({ id }) => id).toSorted()).toEqual(['a', 'own']);
  expect(changes).toMatchObject([
    { type: 'updated', sourceId: 'a' },
    { type: 'deleted', sourceId: 'b' },
  ]);
});

test('an answer that leaves the sources out takes none away', async () => {
  keepSource('a', 'http://a.test');
  await reload();
  // The answer holds a user and nothing else. A missing list means that nothing was said about
  // sources, unlike a record that is marked as deleted.
  backend.server.disturb(BOOTSTRAP, { answer: jsonAnswer({ user: backend.account.user }) });
  expect((await reload())?.profiles).toEqual([]);
  expect(await sources().listSources()).toHaveLength(1);
});

test('an answer that comes after that of a later request brings nothing back', async () => {
  keepSource('a', 'http://a.test');
  keepSource('b', 'http://b.test');
  const account = app.providers.read(accountBootstrapProvider.notifier);
  const goOn = backend.server.hold(BOOTSTRAP);
  const first = account.refresh();
  // The held request must have reached the backend before the source is deleted; otherwise it
  // wouldn't be the older of the two.
  await vi.waitFor(() => expect(backend.server.requestsTo(BOOTSTRAP)).toHaveLength(2));
  backend.account.records.put('', { kind: 'source', identity: { source_id: 'b' } });
  await account.refresh();
  goOn();
  // Say the held request has number 2 and the later one 3. When the held answer arrives,
  // lastAnswered is 3, and since 2 < 3 fetchBootstrap drops it and asks again, so 'b' stays away.
  await first;
  expect((await sources().listSources()).map(({ id }) => id)).toEqual(['a']);
});

test('a source stays deleted when the account is read while an older change of it waits', async () => {
  keepSource('a', 'http://a.test');
  const profile = app.providers.read(profileSessionProvider.notifier);
  await profile.select('anna');
  const isReady = () => app.providers.read(startupProfileSyncProvider).status === 'ready';
  await vi.waitFor(() => expect(isReady()).toBe(true));
  // With the connection cut, the change that adds 'new' can't be sent and goes on waiting.
  const works = backend.server.disturb('/v1/sync/mutations', { hangUp: true });
  await sources().upsertSource(sourceOf('new', { configValues: { password: 'p' } }));
  // Without a profile nothing is queued.
  app.providers.read(selectedProfileIdProvider.notifier).select(undefined);
  // This deletion has no entry in the queue, while the older change that adds the source still has
  // one. Sent later as it stands, that change would bring the source back.
  await sources().deleteSource('new');
  await reload();
  works();
  await profile.select('anna');
  const sync = app.providers.read(syncEngineRunProvider);
  await sync({ force: true });
  await sync({ force: true });
  // Both ends are checked: 'new' must neither have reached the backend nor have returned to this
  // device.
  const atBackend = backend.account.records.existing('', 'source');
  expect(atBackend.map(({ identity }) => identity.source_id)).toEqual(['a']);
  expect((await sources().listSources()).map(({ id }) => id)).toEqual(['a']);
});

test("an answer for another account changes nothing in this one's list", async () => {
  await sources().upsertSource(sourceOf('own'));
  const mia = backend.accounts.add('mia@mail.example', 'long enough');
  const identity = { source_id: 'hers' };
  mia.records.put('', { kind: 'source', identity, data: { source_type: 'm3u' } });
  const client = app.providers.read(apiClientProvider);
  // Only the tokens are exchanged; the session still names the first user. The backend therefore
  // answers for Mia, and ask compares the ids and throws before any source is taken over.
  await client.setTokens(client.parseTokens({ ...backend.sessions.start(mia) }));
  const refreshing = app.providers.read(accountBootstrapProvider.notifier).refresh();
  await expect(refreshing).rejects.toMatchObject({ code: 'SESSION_REPLACED' });
  expect((await sources().listSources()).map(({ id }) => id)).toEqual(['own']);
});

test('the copy of this device stands in for a backend that fails, not for one that refuses', async () => {
  // After a 500 load turns to the copy, whose three profiles show that it was used. A 403 counts
  // as a refusal and is thrown, although the same copy is there.
  const works = backend.server.disturb(BOOTSTRAP, { answer: refusal(500, 'INTERNAL_ERROR', 'Oh') });
  expect((await reload())?.profiles).toHaveLength(3);
  works();
  backend.server.disturb(BOOTSTRAP, { answer: refusal(403, 'FORBIDDEN', 'No') });
  await expect(reload()).rejects.toMatchObject({ status: 403 });
});

// Runs once for the account's data and once for the profile's, as either failure must reach
// whoever asked.
test.each([BOOTSTRAP, '/v1/profile/bootstrap'])(
  'whoever asks for the newest hears that %s fails, and keeps what was known',
  async (path) => {
    await app.providers.read(profileSessionProvider.notifier).select('anna');
    // Succeeds once undisturbed, so the failure below can only come from the path that is
    // disturbed next.
    await refreshSyncAction(app.providers);
    backend.server.disturb(path, { answer: { status: 502 } });
    await expect(refreshSyncAction(app.providers)).rejects.toMatchObject({ code: 'HTTP_502' });
    // A failed refresh leaves the state alone, because it is assigned only after an answer.
    expect(app.providers.read(accountBootstrapProvider).value?.profiles).toHaveLength(3);
    expect(app.providers.read(profileSessionProvider).value?.profile.id).toBe('anna');
  },
);

test('an answer that comes after the sign-out leaves nothing on this device', async () => {
  const client = app.providers.read(apiClientProvider);
  // Fetched while still signed in, to be handed out later as the late answer.
  const answer = await client.getJson(BOOTSTRAP, { authenticated: true });
  // Puts the sign-out exactly between question and answer. fetchBootstrap then finds no matching
  // stored user and skips writing the copy, yet still returns what it read.
  vi.spyOn(client, 'getJson').mockImplementationOnce(async () => {
    await app.providers.read(accountSessionProvider.notifier).signOut();
    return answer;
  });
  await app.providers.read(accountApiProvider).fetchBootstrap();
  const kept = Object.keys(await app.host.preferences.readAll());
  expect(kept.filter((key) => key.startsWith('account.offline'))).toEqual([]);
});

// The second case checks that sources still owed from a sign-in that never reached the account are
// read once, not twice and not never.
test.each([
  ['one sign-in', false],
  ['two sign-ins, the first of which never got the account,', true],
])('after %s all sources are read again, once', async (_, isSecond) => {
  keepSource('a', 'http://127.0.0.1:1');
  const started = vi.fn();
  // Counts each change that leaves syncs pending. With one source, one round of reading gives one
  // call.
  app.providers.listen(pendingSyncsProvider, (ids) => ids.size > 0 && started());
  if (isSecond) {
    const works = backend.server.disturb(BOOTSTRAP, { hangUp: true });
    await app.signIn(backend);
    // Ends although the backend hangs up, because load falls back on the copy of this device.
    await app.providers.read(accountBootstrapProvider.future);
    works();
  }
  await app.signIn(backend);
  await app.providers.read(accountBootstrapProvider.future);
  expect(started).toHaveBeenCalledTimes(1);
  // The first round has to be over, or a second one started by the reload could hide behind it.
  await vi.waitFor(() => expect(app.providers.read(pendingSyncsProvider).size).toBe(0));
  // A reload without a sign-in must not read the sources again, so the count stays at one.
  await reload();
  expect(started).toHaveBeenCalledTimes(1);
});
