import { existsSync, readFileSync } from 'node:fs';
import { mkdir, readdir, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { refusal } from '../../../test/world/backend/answers.ts';
import type { BackendPartner } from '../../../test/world/backend/backend.ts';
import { StandInServer, type Trouble } from '../../../test/world/stand_in_server.ts';
import { candidateOf } from '../../catalog/candidates/testing/candidate_of.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { failedStreamsProvider } from '../../catalog/ranking/failed_streams.ts';
import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { syncQueueDatabaseProvider } from '../../core/outbox/sync_queue_database.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { damageRows } from '../../core/storage/testing/damage_rows.ts';
import { deleteSource } from '../../indexing/refresh/change_source.ts';
import { sourceChangeReactionsProvider } from '../../indexing/refresh/source_change_reactions.ts';
import { sourceIndexingCoordinatorProvider } from '../../indexing/source_indexing_coordinator.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { liveHistoryRepositoryProvider } from '../../live/history/live_history_repository.ts';
import { HostError } from '../../platform/host/errors.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { GUEST_KEY, OLDER_KEY, storageKeyOf } from '../../sources/store/storage_keys.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { epgBindingRepositoryProvider } from '../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { favoriteOf } from '../../watch_state/testing/records.ts';
import { watchStateDatabaseProvider } from '../../watch_state/watch_state_database.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { deviceSignInProvider } from '../auth/device_sign_in.ts';
import { sessionExpiredProvider } from '../auth/session_expired.ts';
import { profileSessionProvider } from '../profiles/profile_session.ts';
import { startupProfileSyncProvider } from '../sync/startup_profile_sync.ts';
import { syncEngineRunProvider } from '../sync/sync_runner.ts';
import { startAccountWorld } from '../testing/account_world.ts';
import { AppCore } from '../testing/app_core.ts';
import { leavingAccountProvider } from './leaving_account.ts';
import { maintenanceProvider } from './maintenance_notifier.ts';

const PLAYLIST = '/list.m3u';

/**
 * These are set anew before each test, and startAgain() replaces app in the middle of one.
 * Whatever reads providers must therefore go through app at the moment of use and not hold on to
 * an earlier one.
 */
let backend: BackendPartner;
let dataFolder: string;
let server: StandInServer;
let app: AppCore;

beforeEach(async () => {
  server = await StandInServer.start();
  const names = ['The Harbour 1080p.mp4', 'News 24'];
  // The password hunter2 stands in the stream addresses themselves, so indexing writes it into the
  // databases. encodeURI keeps the addresses valid: the first name ends up as
  // The%20Harbour%201080p.mp4.
  const entries = names.map(
    (name) => `#EXTINF:-1,${name}\n${server.origin}/hunter2/${encodeURI(name)}`,
  );
  server.serve(PLAYLIST, { body: ['#EXTM3U', ...entries, ''].join('\n') });

  ({ app, backend, dataFolder } = await startAccountWorld());
  // The profile comes first, because changes made without one are not queued for the backend, and
  // many tests count on the source and the favourite being sent.
  await app.providers.read(profileSessionProvider.notifier).select('anna');
  const source = sourceOf('s1', {
    type: 'm3u',
    configValues: { m3uUrl: server.origin + PLAYLIST },
  });
  await app.providers.read(sourcesRepositoryProvider).upsertSource(source);
  await app.providers.read(favoritesRepositoryProvider).toggle(favoriteOf('603'));
});

// The app stops first, so that nothing of it is still asking the playlist server when that closes.
afterEach(async () => {
  await app.stop();
  await server.close();
});

/**
 * A function, like the helpers below, since app doesn't exist yet when this line runs and may be
 * another one later in the test.
 */
const maintenance = () => app.providers.read(maintenanceProvider.notifier);
const index = () => app.providers.read(sourceIndexingCoordinatorProvider).syncNow('s1');
const sync = () => app.providers.read(syncEngineRunProvider)({ force: true });

const rename = (name: string) =>
  app.providers.read(sourcesRepositoryProvider).editSource('s1', (source) => ({ ...source, name }));

/**
 * Titles and channels are counted for s1 alone, while sources counts the whole list. A source with
 * another id therefore shows in the first number only.
 */
async function kept() {
  const { providers } = app;
  const favorites = await providers.read(favoritesRepositoryProvider).listFavorites();
  return {
    sources: (await providers.read(sourcesRepositoryProvider).listSources()).length,
    titles: (await providers.read(searchIndexRepositoryProvider).countsForSource('s1')).total,
    channels: await providers.read(liveCatalogDbProvider).countBySources(['s1']),
    favorites: favorites.map(({ contentId }) => contentId),
  };
}

/** Databases that still hold a password, if only in pages that were freed. */
async function databasesWithPassword(): Promise<string[]> {
  // The search goes through subfolders, and a name only has to contain .db, so side files such as
  // -wal and copies set aside as damaged are searched as well. Raw bytes are compared, since a
  // query would not show what stands in freed pages.
  const folder = join(dataFolder, 'support');
  const files = (await readdir(folder, { recursive: true })).filter((name) => name.includes('.db'));
  return files.filter((name) => readFileSync(join(folder, name)).includes('hunter2'));
}

/**
 * The playlist has two entries: the .mp4 counts as the one title and News 24 as the one channel.
 */
const everything = { sources: 1, titles: 1, channels: 1, favorites: ['603'] };
const nothing = { sources: 0, titles: 0, channels: 0, favorites: [] };

test.each(['resetLocalData', 'rebuildCatalogue'] as const)(
  'after %s all is there again, also a source that was being read, and no second one runs meanwhile',
  async (work) => {
    // Without the server's origin the playlist already has 114 bytes, so at 10 bytes a second the
    // first read would take over eleven seconds, and the work surely begins in the middle of it.
    // With times: 1 the read that follows runs at full speed.
    server.disturb(PLAYLIST, { bytesPerSecond: 10, times: 1 });
    const reading = index();
    await vi.waitFor(() => expect(server.requestsTo(PLAYLIST)).toHaveLength(1));
    // Not awaited, because the rebuild on the next line has to be asked for while this work is
    // still running. That second call is turned away with 'failed' and must not disturb the first.
    const outcome = maintenance()[work]();
    expect(await maintenance().rebuildCatalogue()).toBe('failed');
    expect(await outcome).toBe('success');
    // The interrupted read must end without an error, and it must have ended before the counting,
    // or it could still change the numbers.
    await reading;
    expect(await kept()).toEqual(everything);
    expect(app.providers.read(maintenanceProvider)).toBe(false);
  },
);

test.each(['resetLocalData', 'rebuildCatalogue'] as const)(
  'where a file can not be deleted, %s fails, and all is there again nevertheless',
  async (work) => {
    await index();
    const { databases } = app.host;
    // Bound before the spy takes the method's place; otherwise the mock would call itself for the
    // paths that are really to be deleted.
    const remove = databases.delete.bind(databases);
    vi.spyOn(databases, 'delete').mockImplementation(async (path) => {
      // Only the live catalogue resists. The other files do go, so the outcome is 'failed'
      // although most of the work was done.
      if (path.includes('live_catalog')) throw new Error('EBUSY: resource busy or locked');
      await remove(path);
    });
    expect(await maintenance()[work]()).toBe('failed');
    // One request is from index() at the start, the other from the reading that follows the
    // deletion. It has to take place even though a step before it failed.
    expect(server.requestsTo(PLAYLIST)).toHaveLength(2);
    expect(await kept()).toEqual(everything);
  },
);

test.each([
  ['a sign-out', () => app.providers.read(accountSessionProvider.notifier).signOut()],
  [
    'the deletion of the account',
    () => app.providers.read(accountSessionProvider.notifier).deleteAccount('correct horse'),
  ],
  ['a reset', () => maintenance().resetLocalData()],
])(
  '%s deletes the copies of damaged files, which hold passwords, and what has failed',
  async (_, leave) => {
    // The copies lie in three places: beside the preferences and secrets, in support, and one
    // folder deeper in support/orvy_epg. A hidden unfinished file and a -wal file are among them,
    // so a deletion that looks only for plain database names in one folder would leave some
    // behind.
    const copies = [
      'preferences.jsonl.damaged-1790000000000',
      '.preferences.jsonl.damaged-1790000000000.0.unfinished',
      'secrets.json.damaged-1790000000000',
      'support/orvy_live_catalog.db.damaged-2026-09-01T10-00-00.000Z-wal',
      'support/orvy_epg/epg.db.damaged-2026-09-01T10-00-00.000Z',
    ].map((name) => join(dataFolder, name));
    await mkdir(join(dataFolder, 'support/orvy_epg'), { recursive: true });
    for (const copy of copies) await writeFile(copy, 'http://panel.test/u/hunter2/1.ts');
    const [film, other] = [candidateOf('4k'), candidateOf('hd')].map((candidate) =>
      PlaybackRequest.fromCandidate(candidate),
    );
    await app.providers
      .read(failedStreamsProvider.notifier)
      .notePlaying(PlaybackRequest.insteadOf(film!, other!));
    const failures = async () => (await app.providers.read(failedStreamsProvider.future)).length;
    // Makes sure that something was noted at all, since the 0 expected after leaving would
    // otherwise prove nothing.
    expect(await failures()).not.toBe(0);
    await leave();
    // Comparing the remaining paths with an empty list, and not a mere yes or no, makes a failure
    // name the copies that stayed.
    expect(copies.filter((copy) => existsSync(copy))).toEqual([]);
    expect(await failures()).toBe(0);
  },
);

test('a reset also reads what another device has just changed', async () => {
  // The listener does nothing; listening is what keeps the reactions to changed sources at work
  // while the reset brings the source back.
  app.providers.listen(sourceChangeReactionsProvider, () => undefined);
  await sync();
  expect(await maintenance().resetLocalData()).toBe('success');
  expect(await kept()).toEqual(everything);
  // index() was not called here, so the single request is the whole reading: the reset and the
  // reactions together must not fetch the playlist twice.
  expect(server.requestsTo(PLAYLIST)).toHaveLength(1);
});

test.each<[string, Trouble]>([
  ['is away', { hangUp: true }],
  ['fails', { answer: refusal(503, 'INTERNAL_ERROR', 'Oh') }],
])('data that are reset while the backend %s come back with it', async (_, trouble) => {
  await index();
  // The pattern fits any path, so the whole backend is in trouble until works() is called.
  const works = backend.server.disturb(/./, trouble);
  expect(await maintenance().resetLocalData()).toBe('offline');
  // The local data are gone although nothing could be fetched in their place. This is why the
  // outcome has to be 'offline' and not 'success'.
  expect(await kept()).toEqual(nothing);
  works();
  await sync();
  // The sync brings back the source and the favourite; titles and channels come from the playlist,
  // which is read here.
  await index();
  expect(await kept()).toEqual(everything);
});

test.each([
  ['is still signed in', false],
  ['signed out since', true],
])(
  "a reset keeps what a guest added while the account can't be synchronised, for who %s",
  async (_, hasSignedOut) => {
    const session = app.providers.read(accountSessionProvider.notifier);
    await sync();
    await session.signOut();
    // Only the sync paths refuse. Signing in goes through /v1/auth and still works, so the guest's
    // source gets into an account that can't send it.
    const works = backend.server.disturb(/^\/v1\/sync/, { answer: refusal(503, 'DOWN', 'Oh') });
    const configValues = { baseUrl: server.origin, username: 'u', password: 'hunter2' };
    const add = (id: string) =>
      app.providers.read(sourcesRepositoryProvider).upsertSource(sourceOf(id, { configValues }));
    await add('guest');
    const enter = async () => {
      await app.signIn(backend);
      await app.providers.read(profileSessionProvider.notifier).select('anna');
    };
    await enter();
    if (hasSignedOut) await session.signOut();
    await maintenance().resetLocalData();
    // The preferences must not hold the password in plain text, and yet the last line of the test
    // expects the config values back whole, password included.
    expect(JSON.stringify(await app.host.preferences.readAll())).not.toContain('hunter2');
    works();
    if (hasSignedOut) await enter();
    await sync();
    const back = await app.providers.read(sourcesRepositoryProvider).findById('guest');
    expect(back?.configValues).toEqual(configValues);
  },
);

/** A reset that waits for the account, until the answer brings it. */
async function beginReset() {
  const BOOTSTRAP = '/v1/me/bootstrap';
  await sync();
  // The setup and the sync may have asked for the bootstrap before, so the wait below is for one
  // request more than there were.
  const asked = backend.server.requestsTo(BOOTSTRAP).length;
  const release = backend.server.hold(BOOTSTRAP);
  const outcome = maintenance().resetLocalData();
  await vi.waitFor(() => expect(backend.server.requestsTo(BOOTSTRAP)).toHaveLength(asked + 1));
  // The outcome is wrapped in an object on purpose. Returned by itself, the promise would be
  // awaited by the caller's await, and the reset could never end, since release would not have
  // been handed out yet.
  return { outcome, release };
}

test('a sign-out during a reset leaves nothing of the account, although its list comes after it', async () => {
  const { outcome, release } = await beginReset();
  await app.providers.read(accountSessionProvider.notifier).signOut();
  // Only now does the answer with the account's sources arrive, after the sign-out has deleted
  // them. Were it still written, the playlist's address would be in the preferences again.
  release();
  expect(await outcome).toBe('success');
  expect(JSON.stringify(await app.host.preferences.readAll())).not.toContain(PLAYLIST);
});

test.each([
  ['goes on answering', 'success', everything],
  ['is gone by then', 'offline', nothing],
] as const)(
  'a reset during which the session goes offline says what came back: the backend %s',
  async (_, said, left) => {
    const { outcome, release } = await beginReset();
    app.providers.read(accountSessionProvider.notifier).markServerLost();
    // Set before the held answer is let go, so that the requests the reset makes after it find no
    // backend.
    if (said === 'offline') backend.server.disturb(/./, { hangUp: true });
    release();
    expect(await outcome).toBe(said);
    expect(await kept()).toEqual(left);
  },
);

test.each<[string, () => Promise<unknown>, object[]]>([
  ['deleted', () => deleteSource(app.providers, 's1'), []],
  ['changed again', () => rename('Newest'), [{ name: 'Newest' }]],
])(
  'a source that was %s while a change of it waited is so after a reset',
  async (_, change, left) => {
    await sync();
    // The rename to New stays in the queue, while the change after it is made without a profile
    // and is not queued. The queue and the local list then disagree, and the later local state has
    // to win.
    const works = backend.server.disturb('/v1/sync/mutations', { hangUp: true });
    await rename('New');
    // Without a profile nothing is queued.
    app.providers.read(selectedProfileIdProvider.notifier).select(undefined);
    await change();
    works();
    await maintenance().resetLocalData();
    await app.providers.read(profileSessionProvider.notifier).select('anna');
    await sync();
    await sync();
    // toMatchObject compares the length of arrays, too, so the empty list of the deleted case
    // means that no source is left, and not just that nothing was looked at.
    expect(await app.providers.read(sourcesRepositoryProvider).listSources()).toMatchObject(left);
    const atBackend = backend.account.records.existing('', 'source').map(({ data }) => data);
    expect(atBackend).toMatchObject(left);
  },
);

test('a profile that is chosen while data are reset is the one that the app opens', async () => {
  const BOOTSTRAP = '/v1/profile/bootstrap';
  // The first answer takes 300 ms, which leaves time to choose ben while the reset is still
  // waiting for the data of anna.
  backend.server.disturb(BOOTSTRAP, { delayMs: 300, times: 1 });
  const outcome = maintenance().resetLocalData();
  await vi.waitFor(() => expect(backend.server.requestsTo(BOOTSTRAP)).toHaveLength(1));
  await app.providers.read(profileSessionProvider.notifier).select('ben');
  expect(await outcome).toBe('success');
  expect(app.providers.read(startupProfileSyncProvider)).toMatchObject({ profileKey: 'ben' });
});

test('a sign-out leaves nothing of the account, and what was never sent comes back with it', async () => {
  await index();
  expect(await databasesWithPassword()).not.toEqual([]);
  const preferences = app.providers.read(keyValueStoreProvider);
  // The key is for ben, who is not the selected profile, so a sign-out has to clear the profiles
  // that aren't open as well.
  const groups = (user: string) => `live.groupPreferences.v1.${user}.ben.s1`;
  await preferences.writeStoredString(groups('user-1'), '{"news":false}');
  // The id user-10 begins with user-1. A deletion that matches keys by the bare id would take this
  // one along, so it must be the only live. key left at the end.
  await preferences.writeStoredString(groups('user-10'), '{"news":false}');
  // The channel's id carries the password, so the last channel, the zap history and the guide
  // binding would each leave it behind.
  const channel = { channelId: 's1:m3u_http://h/u/hunter2', channelName: 'News', sourceId: 's1' };
  await app.providers.read(liveHistoryRepositoryProvider).saveLastChannel(channel);
  await app.providers.read(liveHistoryRepositoryProvider).addZapHistoryEntry(channel);
  const bindings = app.providers.read(epgBindingRepositoryProvider);
  await bindings.setBinding({ ...channel, guideId: 'g1', guideChannelKey: 'news.fr' });
  const settings = () => app.providers.read(appSettingsProvider.future);
  await app.providers.read(appSettingsProvider.notifier).save({ userAgent: 'VLC' });
  await sync();
  // What was saved so far has been sent by the sync above. From here on mutations fail, so
  // favourite 604 exists on this device alone.
  const works = backend.server.disturb('/v1/sync/mutations', { hangUp: true });
  await app.providers.read(favoritesRepositoryProvider).toggle(favoriteOf('604'));
  const damaged = join(dataFolder, 'support', 'orvy_live_catalog.db.damaged-1');
  await writeFile(damaged, 'http://panel.test/u/hunter2/1.ts');
  await app.providers.read(accountSessionProvider.notifier).signOut();
  expect(await kept()).toEqual(nothing);
  expect(existsSync(damaged)).toBe(false);
  expect(await databasesWithPassword()).toEqual([]);
  // Account and profile are given outright, since after the sign-out there is no current user
  // whose bindings could be listed.
  expect(await bindings.listStored({ accountId: 'user-1', profileId: 'anna' })).toEqual([]);
  const left = [...(await preferences.storedKeys())];
  expect(left.filter((key) => key.startsWith('live.'))).toEqual([groups('user-10')]);
  expect((await settings()).userAgent).toBe('IPTVSmartersPro');

  works();
  await app.signIn(backend);
  await app.providers.read(profileSessionProvider.notifier).select('anna');
  await sync();
  // The backend never received 604 before the sign-out, so it can come only from what was kept
  // here for the account. The names are sorted because their order doesn't matter.
  expect((await kept()).favorites.toSorted()).toEqual(['603', '604']);
  expect((await kept()).sources).toBe(1);
  expect((await settings()).userAgent).toBe('VLC');
  expect([...(await bindings.bindingsByChannel()).keys()]).toEqual([channel.channelId]);
});

test.each([
  ['correct horse', 'nothing is left of it'],
  ['wrong', 'the user is to sign in again'],
])('after a deletion with the password %j, during which it showed: %s', async (password, end) => {
  const isDeleted = end === 'nothing is left of it';
  const DELETION = '/v1/auth/account/delete';
  await sync();
  // Keeps s2 from being sent. It is the data at stake: it must survive a wrong password and vanish
  // with a deleted account.
  backend.server.disturb('/v1/sync/mutations', { hangUp: true });
  const configValues = { baseUrl: 'http://panel.test', username: 'u', password: 'hunter2' };
  await app.providers
    .read(sourcesRepositoryProvider)
    .upsertSource(sourceOf('s2', { configValues }));
  const release = backend.server.hold(DELETION);
  const session = app.providers.read(accountSessionProvider.notifier);
  // Both ends become a value at once. A refusal then doesn't count as an unhandled rejection if it
  // comes before the outcome is awaited.
  const outcome = session.deleteAccount(password).then(
    () => true,
    () => false,
  );
  await vi.waitFor(() => expect(backend.server.requestsTo(DELETION)).toHaveLength(1));
  // The sessions end while the deletion is still unanswered, so the sync meets a session that is
  // no longer valid. Whether that is an expiry to be shown depends on the answer to the deletion,
  // and nothing may be shown before it.
  backend.sessions.endAll();
  await sync();
  const isExpired = () => app.providers.read(sessionExpiredProvider);
  expect(isExpired()).toBe(false);

  release();
  expect(await outcome).toBe(isDeleted);
  expect(isExpired()).toBe(!isDeleted);
  expect(app.providers.read(accountSessionProvider).value).toBeUndefined();
  const { preferences, secrets } = app.host;
  const left = JSON.stringify([await preferences.readAll(), await secrets.readAll()]);
  // With the right password neither the user's id nor the password of s2 is left. With the wrong
  // one both stay, so that s2 can still be sent after the next sign-in.
  expect([left.includes('user-1'), left.includes('hunter2')]).toEqual([!isDeleted, !isDeleted]);
});

test('a deleted account leaves nothing, also where some of its data are damaged', async () => {
  backend.server.disturb('/v1/sync/mutations', { hangUp: true });
  const configValues = { baseUrl: 'http://panel.test', username: 'u', password: 'hunter2' };
  await app.providers
    .read(sourcesRepositoryProvider)
    .upsertSource(sourceOf('s2', { configValues }));
  // The favourites can no longer be read properly, and this must not stop the deletion of the
  // rest.
  await damageRows(app.providers.read(watchStateDatabaseProvider), 'favorites');
  await app.providers.read(accountSessionProvider.notifier).deleteAccount('correct horse');
  const { preferences, secrets } = app.host;
  const left = JSON.stringify([await preferences.readAll(), await secrets.readAll()]);
  expect(left).not.toMatch(/user-1|hunter2/);
});

test("a sign-out deletes the sources also where the outbox can't be read", async () => {
  await sync();
  const outbox = app.providers.read(syncQueueDatabaseProvider);
  // The outbox would tell what was never sent. Even when it can't be opened, the source list in
  // the preferences has to go.
  vi.spyOn(outbox, 'open').mockRejectedValue(new Error('disk I/O error'));
  await app.providers.read(accountSessionProvider.notifier).signOut();
  expect(JSON.stringify(await app.host.preferences.readAll())).not.toContain(PLAYLIST);
});

/** Has the deletion of what an account leaves stand still, until the answer lets it go on. */
function holdDeletion(): { readonly hasBegun: () => Promise<void>; readonly goOn: () => void } {
  // Holds a place only until the promise is made. The executor runs at once, so the goOn returned
  // below is already the real resolve.
  let goOn = (): void => undefined;
  const end = new Promise<void>((resolve) => {
    goOn = resolve;
  });
  const catalogue = app.providers.read(liveCatalogDbProvider);
  // The spy sits on the catalogue of the current app. After startAgain() the new app deletes
  // unhindered unless this helper is called again.
  const deletion = vi.spyOn(catalogue, 'deleteSourceChannels').mockReturnValue(end);
  return { hasBegun: () => vi.waitFor(() => expect(deletion).toHaveBeenCalled()), goOn };
}

async function startAgain(): Promise<void> {
  await app.stop();
  // The same folder and backend are handed over: what was written to disk survives, while memory,
  // running work and spies are lost, as when an app is closed.
  app = await AppCore.start({ dataFolder, backend });
}

test('what a sign-out had no time to delete is deleted by the next start', async () => {
  await index();
  const { hasBegun } = holdDeletion();
  // Not awaited, since the sign-out can't finish while its deletion is held.
  void app.providers.read(accountSessionProvider.notifier).signOut();
  await hasBegun();
  await startAgain();
  app.open();
  // The rest of the deletion runs in the background after the start, so the counts are asked for
  // until they reach zero.
  await vi.waitFor(async () => expect(await kept()).toEqual(nothing));
});

test('what a guest adds stays when the deletion before it is cut off twice', async () => {
  const storage = () => app.providers.read(sourceStorageProvider);
  const preferences = () => app.providers.read(keyValueStoreProvider);
  // This guest source exists when the sign-out lists its traces, so its id is written down for
  // deletion. The one called since is added later and is not on that list.
  await storage().change(GUEST_KEY, () => [sourceOf('before')]);
  await preferences().writeStoredString(OLDER_KEY, '[]');
  const first = vi.spyOn(storage(), 'removeGuestSources');
  // A promise that never settles: the first run stops for good at the guest sources and leaves its
  // record for the next start.
  first.mockReturnValue(new Promise(() => undefined));
  void app.providers.read(accountSessionProvider.notifier).signOut();
  await vi.waitFor(() => expect(first).toHaveBeenCalled());
  await startAgain();
  const second = holdDeletion();
  app.open();
  await second.hasBegun();
  await app.providers.read(sourcesRepositoryProvider).upsertSource(sourceOf('since'));
  await startAgain();
  app.open();
  // The session is awaited first, because whenGone is an already resolved promise until a deletion
  // has begun. Asked too early, it would say that all is gone.
  await app.providers.read(accountSessionProvider.future);
  await app.providers.read(leavingAccountProvider).whenGone;
  expect((await storage().readOwn(GUEST_KEY)).map(({ id }) => id)).toEqual(['since']);
  expect(await preferences().storedKeys()).not.toContain(OLDER_KEY);
});

test.each(['a reset', 'the rest of a sign-out'])(
  'while the key ring is locked, %s costs no source that was never sent',
  async (work) => {
    backend.server.disturb('/v1/sync/mutations', { hangUp: true });
    const configValues = { baseUrl: server.origin, username: 'u', password: 'hunter2' };
    const source = sourceOf('new', { configValues });
    await app.providers.read(sourcesRepositoryProvider).upsertSource(source);
    // For a sign-out, the held deletion leaves its record on disk, so the start below has
    // something to go on with. For a reset there is no such record.
    if (work !== 'a reset') {
      const { hasBegun } = holdDeletion();
      void app.providers.read(accountSessionProvider.notifier).signOut();
      await hasBegun();
    }
    await startAgain();
    const locked = new HostError('SECRETS_UNAVAILABLE', 'The key ring is locked');
    // The resumed deletion reads the secrets before it removes anything. When that fails it stops
    // there, and the record stays for a later start.
    const ring = vi.spyOn(app.host.secrets, 'readAll').mockRejectedValue(locked);
    app.open();
    await app.providers.read(leavingAccountProvider).whenGone;
    if (work === 'a reset') expect(await maintenance().resetLocalData()).toBe('failed');
    // The key ring must be readable again before the check, since the config values with the
    // password are to be compared.
    ring.mockRestore();
    const stored = await app.providers.read(sourceStorageProvider).readOwn(storageKeyOf('user-1'));
    expect(stored.find(({ id }) => id === 'new')?.configValues).toEqual(configValues);
  },
);

const newcomer = { email: 'mia@mail.example', password: 'long enough' };

test.each<[string, () => Promise<void>]>([
  [
    '/v1/auth/login',
    () =>
      app.providers
        .read(accountSessionProvider.notifier)
        .signIn({ email: 'anna@mail.example', password: backend.account.password }),
  ],
  [
    '/v1/auth/register',
    () => app.providers.read(accountSessionProvider.notifier).register(newcomer),
  ],
  [
    '/v1/auth/device/poll',
    async () => {
      app.providers.listen(deviceSignInProvider, () => undefined);
      // Read anew at each try: the code arrives only after the backend has answered, and until
      // then there is no authorization.
      const code = () => app.providers.read(deviceSignInProvider).authorization?.userCode;
      await vi.waitFor(() => expect(code()).toBeDefined());
      backend.deviceSignIns.settle(code()!, backend.account);
      // Moves the app's own clock on, so that the next poll falls due without two real seconds
      // going by.
      await app.time.pass(2000);
    },
  ],
])('%s is asked only when nothing is left of the last account', async (path, signIn) => {
  const { hasBegun, goOn } = holdDeletion();
  const session = app.providers.read(accountSessionProvider.notifier);
  void session.signOut();
  await hasBegun();
  // Started but not awaited: it can't end before goOn() is called, and awaiting it here would hang
  // the test.
  const signingIn = signIn();
  // Whoever doesn't wait is there before these.
  for (let count = 0; count < 10; count++) await fetch(backend.url);
  expect(backend.server.requestsTo(path)).toEqual([]);
  goOn();
  await signingIn;
  // With a device code, signIn() ends once the time has passed, and the session may appear a
  // little later. Hence the wait, although signingIn is done.
  await vi.waitFor(() => expect(app.providers.read(accountSessionProvider).value).toBeDefined());
});
