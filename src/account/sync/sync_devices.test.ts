/*
 * Runs whole devices against a test backend and checks what arrives in their repositories, in
 * their outboxes and in the backend's records. Each test gets a new world, and the helpers read
 * from it whenever they are called. To hit a certain moment, a test slows or breaks a route, waits
 * until the request has reached the server, makes its change and then calls the function that
 * `disturb` returned to restore the route.
 */
import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { buildProgram } from '../../../test/build_program.ts';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { localSettingsStoreProvider } from '../../core/settings/local_settings_store.ts';
import { damageRows } from '../../core/storage/testing/damage_rows.ts';
import { liveGroupPreferencesRepositoryProvider } from '../../live/groups/live_group_preferences_repository.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { epgBindingRepositoryProvider } from '../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { favoriteOf, progressOf } from '../../watch_state/testing/records.ts';
import { watchStateDatabaseProvider } from '../../watch_state/watch_state_database.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { profileSessionProvider } from '../profiles/profile_session.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from './testing/sync_world.ts';

let world: SyncWorld;
beforeEach(async () => {
  world = await createSyncWorld();
});
afterEach(() => world.end());

/**
 * The same film is needed twice: in the backend's spelling for its records, and below as the app's
 * own identity for the repository.
 */
const film = { provider: 'tmdb', media_type: 'movie', content_id: '603' };
const film603 = progressOf('603').identity;
const scope = { accountId: 'user-1', profileId: 'anna' };

const groupsOf = ({ app }: SyncDevice) => app.read(liveGroupPreferencesRepositoryProvider);
/** All that devices sent of their changes. */
const sentOps = () =>
  world.backend.server
    .requestsTo('/v1/sync/mutations')
    .flatMap(({ body }) => (JSON.parse(body.toString()) as { ops: { kind: string }[] }).ops);
/**
 * The tests sort lists of several favourites before comparing, so they don't depend on the order
 * given here.
 */
const favorites = async ({ app }: SyncDevice) =>
  (await app.read(favoritesRepositoryProvider).listFavorites()).map(({ contentId }) => contentId);
/**
 * One call adds and the next removes, so calling it twice for an id leaves no favourite.
 */
const toggle = ({ app }: SyncDevice, id: string) =>
  app.read(favoritesRepositoryProvider).toggle(favoriteOf(id));

test('what is set up on one device is there on the other', async () => {
  const tv = await world.startDevice();
  const phone = await world.startDevice();
  const panel = sourceOf('s1', {
    configValues: { baseUrl: 'http://panel.test', username: 'u', password: 'hunter2' },
  });
  await tv.app.read(sourcesRepositoryProvider).upsertSource(panel);
  await toggle(tv, '603');
  await groupsOf(tv).setGroupVisible('s1', 'news', false);
  const bindings = ({ app }: SyncDevice) => app.read(epgBindingRepositoryProvider);
  const binding = { channelId: 'c1', guideId: 'g1', guideChannelKey: 'one.fr', sourceId: 's1' };
  await bindings(tv).setBinding(binding);
  // The order matters: the phone can only pull what the television has already pushed.
  await tv.sync();
  await phone.sync();

  expect(await phone.app.read(sourcesRepositoryProvider).findById('s1')).toMatchObject({
    configValues: panel.configValues,
  });
  expect(await favorites(phone)).toEqual(['603']);
  expect(await groupsOf(phone).visibilityMap('s1')).toEqual(new Map([['news', false]]));
  expect(await bindings(phone).bindingsByChannel()).toEqual(new Map([['c1', binding]]));
  // The sender must learn of its success too, or the row would go on looking unsent.
  expect(
    await tv.app.read(favoritesRepositoryProvider).findStored(favoriteOf('603')),
  ).toMatchObject({ syncState: 'synced' });
});

test.each(['absent', 'null'] as const)(
  'a backend with tiny pages, short-lived tokens and %s members loses nothing',
  async (emptyMembers) => {
    const { manner, sessions, sync } = world.backend;
    // With one record to a page, three favourites can't come in a single answer, so the devices
    // have to follow the cursor to the end.
    Object.assign(manner, { pageSize: 1, isTalkative: true, emptyMembers });
    const tv = await world.startDevice();
    const phone = await world.startDevice();
    // The second 2 takes that favourite back, which leaves 1 and 3.
    for (const id of ['1', '2', '3', '2']) await toggle(tv, id);
    await tv.sync();
    // The phone holds a token from its start, so its first pull after this has to get over an
    // expired one.
    sessions.expireAll();
    await phone.sync();
    expect((await favorites(phone)).toSorted()).toEqual(['1', '3']);

    sync.restart();
    await toggle(tv, '4');
    await tv.sync();
    await phone.sync();
    expect((await favorites(phone)).toSorted()).toEqual(['1', '3', '4']);
  },
);

test('a favourite that came and went without a network is one change, a deletion', async () => {
  const tv = await world.startDevice();
  const { server } = world.backend;
  const reconnect = server.disturb(/./, { hangUp: true });
  await toggle(tv, '603');
  await toggle(tv, '603');
  await tv.sync();
  const queue = tv.app.read(syncQueueStoreProvider);
  // Both toggles share this key, so the later one replaces the earlier in the outbox. The
  // identity's members stand in alphabetical order in it, whatever their order in the object.
  expect([...(await queue.pendingKeys(scope))]).toEqual([
    'favorite|content_id=603|media_type=movie|provider=tmdb',
  ]);
  reconnect();
  // `sentOps` reads this list, so emptying it leaves out whatever was tried while the network was
  // gone.
  server.requests.length = 0;
  await tv.sync();
  const identity = { provider: 'tmdb', media_type: 'movie', content_id: '603' };
  const op_id = expect.any(String) as string;
  expect(sentOps()).toEqual([{ op_id, kind: 'favorite', action: 'delete', identity }]);
  expect(await queue.pendingKeys(scope)).toEqual(new Set());
});

test('what is changed while everything is read anew stays, and is sent next', async () => {
  const tv = await world.startDevice();
  await toggle(tv, '600');
  await tv.sync();
  const { account, server, sync } = world.backend;
  // Put without data, the record counts as deleted, while the one below with an empty object
  // exists. The snapshot therefore holds 604 and no longer 600.
  account.records.put('anna', { kind: 'favorite', identity: { ...film, content_id: '600' } });
  account.records.put('anna', {
    kind: 'favorite',
    identity: { ...film, content_id: '604' },
    data: {},
  });
  sync.restart();

  const asked = server.requestsTo('/v1/sync/snapshot').length;
  const undisturbed = server.disturb('/v1/sync/snapshot', { delayMs: 300 });
  // Not awaited yet: the changes below have to fall into the 300 ms in which the snapshot's answer
  // is held back.
  const run = tv.sync();
  await vi.waitFor(() => expect(server.requestsTo('/v1/sync/snapshot').length).toBe(asked + 1));
  await toggle(tv, '603');
  await groupsOf(tv).setGroupVisible('s1', 'news', false);
  await run;
  undisturbed();
  // 600 goes because the snapshot lacks it. 603 is lacking there as well but stays, since its
  // change still waits to be sent.
  expect((await favorites(tv)).toSorted()).toEqual(['603', '604']);
  expect(await groupsOf(tv).visibilityMap('s1')).toEqual(new Map([['news', false]]));
  await tv.sync();
  // Only the last two ops count here, as the one for 600 was sent before them.
  expect(
    sentOps()
      .slice(-2)
      .map(({ kind }) => kind),
  ).toEqual(['favorite', 'live_group']);
});

const minutes = (count: number) => count * 60_000;

/** As the player will do it. */
async function watch({ app }: SyncDevice, positionMs: number): Promise<void> {
  const progress = app.read(playbackProgressRepositoryProvider);
  const record = progressOf('603', { positionMs, syncState: 'pendingUpsert' });
  await progress.runExclusive(async () => {
    // The op and the row are written inside one exclusive run, and listeners are told last, when
    // the row already has the new position.
    await progress.enqueueProgressOp({ identity: record.identity, action: 'put', record });
    await progress.store(scope, [record]);
    await progress.emitChanged();
  });
}

test('who is further wins, unless somebody watches on meanwhile', async () => {
  const tv = await world.startDevice();
  const { account, server } = world.backend;
  const stored = async () => {
    const found = await tv.app.read(playbackProgressRepositoryProvider).findByIdentity(film603);
    return found?.positionMs;
  };
  const atBackend = () => account.records.find('anna', { kind: 'progress', identity: film });
  account.records.put('anna', {
    kind: 'progress',
    identity: film,
    data: { position_seconds: 900 },
  });
  // The backend has 900 seconds, which is 15 minutes and further than these 5, so its position
  // replaces the one sent and nothing stays queued.
  await watch(tv, minutes(5));
  await tv.sync();
  expect(await stored()).toBe(minutes(15));
  expect(await tv.app.read(syncQueueStoreProvider).pendingKeys(scope)).toEqual(new Set());

  account.records.put('anna', {
    kind: 'progress',
    identity: film,
    data: { position_seconds: 1200 },
  });
  const shown: (number | undefined)[] = [];
  const { changes } = tv.app.read(playbackProgressRepositoryProvider);
  changes.listen(([first]) => shown.push(first?.positionMs));
  const undisturbed = server.disturb('/v1/sync/mutations', { delayMs: 300 });
  const asked = server.requestsTo('/v1/sync/mutations').length;
  // 16 minutes lose against the backend's 1200 seconds, or 20 minutes, but the answer that says so
  // is held back. By then 21 minutes are stored, and these must win: 21 * 60 = 1260 seconds.
  await watch(tv, minutes(16));
  await vi.waitFor(() => expect(server.requestsTo('/v1/sync/mutations').length).toBe(asked + 1));
  await watch(tv, minutes(21));
  undisturbed();
  await vi.waitFor(() => expect(atBackend()?.data?.position_seconds).toBe(1260));
  expect(await stored()).toBe(minutes(21));
  // Even for a moment the late answer must not show, or the position would jump back under
  // somebody who is watching.
  expect(shown).not.toContain(minutes(20));
});

test('a change that the backend refuses is given up, also at the next start', async () => {
  const tv = await world.startDevice();
  const { identity, snapshot } = progressOf('');
  const report = { identity, snapshot, positionMs: minutes(1), completed: false };
  await tv.app.read(playbackProgressRepositoryProvider).saveProgress(report);
  await tv.sync();
  const sent = sentOps();
  expect(sent).toHaveLength(1);
  // Opening the profile anew also looks for unsent rows, and the refused one must not be queued
  // again from there.
  await tv.app.read(profileSessionProvider.notifier).refreshBootstrap();
  await vi.waitFor(() => expect(tv.isUpToDate).toBe(true));
  await tv.sync();
  // The op ids are compared too, so neither a second sending nor a new op for the same record
  // would pass.
  expect(sentOps()).toEqual(sent);
});

test('a change leaves the device only when the backend serves its profile', async () => {
  const tv = await world.startDevice();
  await tv.sync();
  const { account, server } = world.backend;
  // The device moves on to ben while the backend refuses to select him. A change sent now could
  // end up with anna, which the first check below rules out.
  const repaired = server.disturb(/select$/, { answer: { status: 503 } });
  await tv.openProfile('ben');
  await toggle(tv, '603');
  await tv.sync();
  expect(account.records.existing('anna', 'favorite')).toEqual([]);
  repaired();
  await tv.sync();
  expect(account.records.existing('ben', 'favorite')).toHaveLength(1);
  expect(account.records.existing('anna', 'favorite')).toEqual([]);
});

test('a late answer for one profile does not reach the next', async () => {
  const tv = await world.startDevice();
  const { account, server } = world.backend;
  await tv.sync();
  // Only one request is slowed, so the sending after the return to anna runs at full speed.
  server.disturb('/v1/sync/mutations', { delayMs: 1000, times: 1 });
  const asked = server.requestsTo('/v1/sync/mutations').length;
  await toggle(tv, '603');
  await vi.waitFor(() => expect(server.requestsTo('/v1/sync/mutations').length).toBe(asked + 1));
  const opening = tv.openProfile('ben');
  // The opening is awaited only after the device's clock has moved on, so that a wait on that
  // clock can run out.
  await tv.core.time.pass(5_000);
  await opening;
  await tv.sync();
  expect(await favorites(tv)).toEqual([]);
  const queue = tv.app.read(syncQueueStoreProvider);
  // The dropped answer settled nothing: the change still waits under anna and goes out once she is
  // selected again.
  expect((await queue.pendingKeys(scope)).size).toBe(1);
  expect(account.records.existing('ben', 'favorite')).toEqual([]);

  await tv.openProfile('anna');
  await tv.sync();
  expect(await favorites(tv)).toEqual(['603']);
  expect((await queue.pendingKeys(scope)).size).toBe(0);
});

test('what a damaged file held comes back', async () => {
  const tv = await world.startDevice();
  await toggle(tv, '603');
  await tv.sync();
  await damageRows(tv.app.read(watchStateDatabaseProvider), 'favorites');
  // The first read meets the damage and fails. The reads after it are repeated until the backend's
  // copy has come back.
  await expect(favorites(tv)).rejects.toMatchObject({ code: 'DATABASE_DAMAGED' });
  await vi.waitFor(async () => expect(await favorites(tv)).toEqual(['603']));

  await damageRows(tv.app.read(watchStateDatabaseProvider), 'favorites');
  const { account } = world.backend;
  // The sync only touches favourites when changes of that kind arrive, so the backend needs
  // something new for it to run into the damage.
  account.records.put('anna', { kind: 'favorite', identity: film, data: {} });
  account.records.put('anna', {
    kind: 'favorite',
    identity: { ...film, content_id: '604' },
    data: {},
  });
  // It is the sync that meets the damage.
  await tv.sync();
  // The first run may be spent on finding the damage, and the second brings what is still lacking.
  await tv.sync();
  expect((await favorites(tv)).toSorted()).toEqual(['603', '604']);
});

test('what was never sent is there again when the account comes back', async () => {
  const tv = await world.startDevice();
  const { server, account } = world.backend;
  const reconnect = server.disturb(/./, { hangUp: true });
  await toggle(tv, '603');
  await tv.app.read(accountSessionProvider.notifier).signOut();
  await tv.core.stop();
  reconnect();
  expect(account.records.existing('anna', 'favorite')).toEqual([]);

  // The same folder is used again, so the change can only come from what the first run left on
  // disk.
  const again = await world.startDevice(tv.folder);
  await vi.waitFor(async () => expect(await favorites(again)).toEqual(['603']));
  expect(account.records.existing('anna', 'favorite')).toHaveLength(1);
});

test('a kill at any moment keeps no change from the other devices', async () => {
  // A real process is needed, because only that can be killed without any chance to tidy up.
  const program = await buildProgram('src/account/sync/testing/endless_changes.ts');
  const { server, sessions, account } = world.backend;
  const folder = await temporaryFolder();
  const finished: string[] = [];
  for (let kill = 0; kill < 5; kill++) {
    const { access_token } = sessions.start();
    // The one that was being added is left out: adding it again could remove it.
    const next = Number(finished.at(-1) ?? -2) + 2;
    // The first round begins at -2 + 2 = 0. If 4 was the last id reported, the next round begins
    // at 6 and skips 5.
    const args = [program, folder, server.origin, access_token, String(next)];
    const app = spawn(process.execPath, args, { stdio: ['ignore', 'pipe', 'inherit'] });
    let said = '';
    app.stdout.on('data', (text: Buffer) => (said += text.toString()));
    // Waiting for the first output makes sure that the program is already at work. The kills then
    // come 0, 30, 60, 90 and 120 ms later.
    await once(app.stdout, 'data');
    setTimeout(() => app.kill('SIGKILL'), kill * 30);
    // `close` comes after the output has ended, so `said` is complete by then.
    await once(app, 'close');
    // What follows the last line break is dropped, be it nothing or half an id: "0\n1\n2" yields 0
    // and 1.
    finished.push(...said.split('\n').slice(0, -1));
  }
  const again = await world.startDevice(folder);
  const queue = again.app.read(syncQueueStoreProvider);
  await vi.waitFor(async () => {
    await again.sync();
    expect((await queue.pendingKeys(scope)).size).toBe(0);
  });
  const records = account.records.existing('anna', 'favorite');
  const sent = records.map(({ identity }) => String(identity.content_id));
  // Checked in one direction only, as the backend may also have an id that was saved but not yet
  // reported when the kill came.
  expect(finished.filter((id) => !sent.includes(id))).toEqual([]);
  expect((await favorites(again)).toSorted()).toEqual(sent.toSorted());
}, 90_000);

test('a change whose answer got lost gives way to one that came after it', async () => {
  const tv = await world.startDevice();
  await tv.sync();
  const { account, server } = world.backend;
  const settings = () => tv.app.read(localSettingsStoreProvider);
  const identity = { field_key: 'preferred_audio_language_code' };
  const language = () => account.records.find('anna', { kind: 'setting', identity })?.data?.value;
  // The backend takes the change, but its answer breaks off, so the device has to keep the op and
  // send it again.
  const repaired = server.disturb('/v1/sync/mutations', { breakOffAfter: 9 });
  const undisturbed = server.disturb('/v1/sync/changes', { delayMs: 300 });
  await settings().saveAndQueueSync({ preferredAudioLanguageCode: 'fr' });
  await vi.waitFor(() => expect(language()).toBe('fr'));
  // Stands for another device that changes the setting after `fr` arrived. Sending `fr` once more
  // must not undo it, neither at the backend nor here.
  account.records.put('anna', { kind: 'setting', identity, data: { value: 'de' } });
  await tv.sync();
  repaired();
  undisturbed();
  await tv.sync();
  expect(language()).toBe('de');
  expect(await settings().load()).toMatchObject({ preferredAudioLanguageCode: 'de' });
});
