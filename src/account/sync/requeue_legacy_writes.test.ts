/*
 * Checks that changes made on a device still reach the backend when the outbox file is gone, and
 * that nothing is sent again that would undo newer data. Each test starts a device in a fresh
 * world, makes changes while requests or answers fail, deletes the outbox and lets the device go
 * on. What is expected then has to come from the sync states kept with the records themselves. The
 * first test looks into the queue, the others at what the backend holds after a sync.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { requeueFlagKey } from '../../core/outbox/requeue_flag.ts';
import { SYNC_QUEUE_FILE } from '../../core/outbox/sync_queue_database.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { liveGroupPreferencesRepositoryProvider } from '../../live/groups/live_group_preferences_repository.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceOf } from '../../sources/testing/source_of.ts';
import { clearTitleProgressProvider } from '../../watch_state/change_progress.ts';
import { epgBindingRepositoryProvider } from '../../watch_state/epg_binding_repository.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { favoriteOf, progressOf } from '../../watch_state/testing/records.ts';
import { requeueLegacyWritesProvider } from './requeue_legacy_writes.ts';
import { startupProfileSyncProvider } from './startup_profile_sync.ts';
import { createSyncWorld, type SyncDevice, type SyncWorld } from './testing/sync_world.ts';

const scope = { accountId: 'user-1', profileId: 'anna' };

let world: SyncWorld;
beforeEach(async () => {
  world = await createSyncWorld();
});
afterEach(() => world.end());

/** As if its file had been damaged. */
async function loseOutbox({ app, core, folder }: SyncDevice): Promise<void> {
  // Closed before the file is deleted, so that the store doesn't go on working with the old one.
  await app.read(syncQueueStoreProvider).close();
  await core.host.databases.delete(`${folder}/support/${SYNC_QUEUE_FILE}`);
}

test('what was never sent is queued once, and once more when the outbox was lost', async () => {
  const device = await world.startDevice();
  const { app } = device;
  await vi.waitFor(() => expect(app.read(startupProfileSyncProvider).status).toBe('ready'));
  // The pattern fits every path, so nothing queued below can be accepted and leave the outbox
  // before it is looked at.
  world.backend.server.disturb(/./, { hangUp: true });
  await app.read(keyValueStoreProvider).removeStoredKey(requeueFlagKey(scope));
  await app
    .read(favoritesRepositoryProvider)
    .store(scope, [
      favoriteOf('new'),
      favoriteOf('gone', { syncState: 'pendingDelete' }),
      favoriteOf('sent', { syncState: 'synced' }),
    ]);
  // 59,900 ms are expected as 59 whole seconds below: cut off, where rounding would give 60.
  await app
    .read(playbackProgressRepositoryProvider)
    .store(scope, [progressOf('film', { positionMs: 59_900, syncState: 'pendingUpsert' })]);
  const configValues = { password: 'hunter2' };
  const states = ['pendingDelete', 'pendingUpsert', 'synced'] as const;
  // Each source has its sync state as its id, so the expected texts tell which state led to which
  // action. The synced one must not turn up at all.
  await app
    .read(sourcesRepositoryProvider)
    .mutateRecords(() =>
      states.map((syncState) => sourceOf(syncState, { syncState, configValues })),
    );

  const queue = app.read(syncQueueStoreProvider);
  const requeue = () => app.read(requeueLegacyWritesProvider)(scope);
  // Sorted because the order doesn't matter here. A change without data ends in "undefined", which
  // is what the template makes of the missing JSON text.
  const waiting = async () =>
    (await queue.outboxBatch(scope, 200))
      .map(({ action, identity, data }) => `${action} ${identity.key} ${JSON.stringify(data)}`)
      .toSorted();
  const unsent = [
    expect.stringMatching(/^delete content_id=gone.* undefined/),
    expect.stringMatching(/^delete source_id=pendingDelete undefined/),
    expect.stringMatching(/^put content_id=film.*"position_seconds":59,/),
    expect.stringMatching(/^put content_id=new.* undefined/),
    expect.stringMatching(/^put source_id=pendingUpsert .*"password":"hunter2"/),
  ] as string[];
  await requeue();
  expect(await waiting()).toEqual(unsent);
  const ids = (await queue.outboxBatch(scope, 200)).map(({ opId }) => opId);
  // Empties the outbox as if all five had been accepted, while the records stay marked as unsent.
  // The next call must queue nothing all the same.
  await queue.deleteAccepted(scope, ids);
  await requeue();
  expect(await waiting()).toEqual([]);

  // No flag is removed by hand this time: the loss of the file must be enough to have all five
  // queued again.
  await loseOutbox(device);
  await requeue();
  expect(await waiting()).toEqual(unsent);
});

test('what the backend never heard of survives the loss of the outbox', async () => {
  let device = await world.startDevice();
  const { records } = world.backend.account;
  // Functions rather than values, as the device is replaced further down and they must then reach
  // the new app.
  const sources = () => device.app.read(sourcesRepositoryProvider);
  const bindings = () => device.app.read(epgBindingRepositoryProvider);
  const groups = () => device.app.read(liveGroupPreferencesRepositoryProvider);
  const bind = (guideChannelKey: string) =>
    bindings().setBinding({ channelId: 's1:c1', guideId: 'g1', guideChannelKey, sourceId: 's1' });
  await sources().upsertSource(
    sourceOf('s1', { name: 'Old', configValues: { password: 'hunter2' } }),
  );
  await bind('old.fr');
  for (const id of ['s1', 's2']) await groups().setGroupVisible(id, 'news', true);
  await device.sync();

  const reconnect = world.backend.server.disturb(/./, { hangUp: true });
  await sources().editSource('s1', (source) => ({ ...source, name: 'New' }));
  await bind('new.fr');
  await groups().setGroupVisible('s1', 'news', false);
  // An hour passes after each favourite, so that their times differ and the order can be told from
  // the records alone.
  for (const id of ['first', 'second', 'third']) {
    await device.app.read(favoritesRepositoryProvider).toggle(favoriteOf(id));
    await device.core.time.pass(3_600_000);
  }
  await loseOutbox(device);
  await device.core.stop();
  const changedElsewhere = { source_id: 's2' };
  // Changed elsewhere while this device is away. It has nothing unsent for s2, so it must take
  // over false and not send its earlier true.
  records.put('anna', {
    kind: 'live_group',
    identity: changedElsewhere,
    data: { preferences: { news: false } },
  });
  reconnect();
  // The same folder, so the records are still there and just the outbox is missing.
  device = await world.startDevice(device.folder);
  await device.core.time.pass(0);
  const name = () => records.existing('anna', 'source')[0]?.data.name;
  await vi.waitFor(() => expect([name(), device.isUpToDate]).toEqual(['New', true]));
  expect((await sources().findById('s1'))?.name).toBe('New');
  expect((await bindings().bindingsByChannel()).get('s1:c1')?.guideChannelKey).toBe('new.fr');
  const isShown = async (id: string) => (await groups().visibilityMap(id)).get('news');
  expect([await isShown('s1'), await isShown('s2')]).toEqual([false, false]);
  const favorites = records.existing('anna', 'favorite');
  const sent = favorites.map(({ identity }) => identity.content_id);
  expect(sent).toEqual(['first', 'second', 'third']);
});

test('what another device corrected stays, although the answer and then the outbox were lost', async () => {
  const device = await world.startDevice();
  const { account, server } = world.backend;
  const sources = device.app.read(sourcesRepositoryProvider);
  await sources.upsertSource(sourceOf('s1', { type: 'm3u' }));
  await device.sync();
  // The edit does arrive, as the check for 'Typo' shows, but the device never gets the whole
  // answer and has to take it as unsent.
  const reconnect = server.disturb('/v1/sync/mutations', { breakOffAfter: 9 });
  await sources.editSource('s1', (source) => ({ ...source, name: 'Typo' }));
  await device.sync();
  reconnect();
  const { identity, data } = account.records.existing('', 'source')[0]!;
  expect(data.name).toBe('Typo');
  account.records.put('', { kind: 'source', identity, data: { ...data, name: 'Right' } });
  // The source record still knows what was sent and under which opId. Queued under a new id,
  // 'Typo' would count as another change and replace 'Right'.
  await loseOutbox(device);
  await device.sync();
  expect(account.records.existing('', 'source')[0]?.data.name).toBe('Right');
  expect((await sources.findById('s1'))?.name).toBe('Right');
});

test('a series that was forgotten takes nothing along that was watched since', async () => {
  const device = await world.startDevice();
  const { records } = world.backend.account;
  const series = { provider: 'tmdb', mediaType: 'episode', contentId: '1399' };
  const watchElsewhere = (episode: number) =>
    records.put('anna', {
      kind: 'progress',
      identity: {
        provider: 'tmdb',
        media_type: 'episode',
        content_id: '1399',
        season_number: 1,
        episode_number: episode,
      },
      data: { position_seconds: 60 },
    });
  const watchHere = (episodeNumber: number) => {
    const { snapshot } = progressOf('1399');
    const identity = { ...series, seasonNumber: 1, episodeNumber };
    const report = { identity, snapshot, positionMs: 60_000, completed: false };
    return device.app.read(playbackProgressRepositoryProvider).saveProgress(report);
  };
  // Names no season or episode, so it covers the whole series. That is why a deletion sent too
  // late could take newer episodes along.
  const forget = () => device.app.read(clearTitleProgressProvider).call(series);
  const atBackend = () =>
    records.existing('anna', 'progress').map(({ identity }) => identity.episode_number);

  watchElsewhere(1);
  await device.sync();
  await forget();
  await device.sync();
  expect(atBackend()).toEqual([]);
  // Watched after the deletion was accepted. Were that deletion queued again after the loss, the
  // list would be empty instead of [2].
  watchElsewhere(2);
  await loseOutbox(device);
  await device.sync();
  expect(atBackend()).toEqual([2]);

  const reconnect = world.backend.server.disturb(/./, { hangUp: true });
  await forget();
  // Puts the deletion a second before episode 3. Sent in that order, it removes episode 2 and
  // leaves 3; the other way round nothing would remain.
  await device.core.time.pass(1000);
  await watchHere(3);
  await loseOutbox(device);
  reconnect();
  await device.sync();
  expect(atBackend()).toEqual([3]);
});
