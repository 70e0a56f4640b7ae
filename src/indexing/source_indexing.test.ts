/*
 * Drives the indexing of sources from request to stored record, against a test server whose
 * answers can be delayed, spoiled or held, and a clock that moves only when told. Each test gets a
 * new `world`, adds sources to it, asks the coordinator for syncs or starts the background sync,
 * and then checks the count of runs, the rows, the record and the notices. Time and work are
 * separate here: moving the clock starts what is due, and the work itself must still be awaited,
 * by `pass`, by the promise of a sync or by polling.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { endlessAnswer } from '../../test/world/endless_answer.ts';
import { searchIndexRepositoryProvider } from '../catalog/search_index/search_index_providers.ts';
import { appActivitiesProvider } from '../core/notifications/app_activities.ts';
import { appNotificationsProvider } from '../core/notifications/app_notification_queue.ts';
import { keyValueStoreProvider } from '../core/storage/key_value_store.ts';
import type { SourceDatabase } from '../core/storage/source_database/source_database.ts';
import { damageRows } from '../core/storage/testing/damage_rows.ts';
import { liveCatalogDbProvider } from '../live/catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../live/catalog/live_catalog_revision.ts';
import { liveHistoryRepositoryProvider } from '../live/history/live_history_repository.ts';
import { activeSourceMapProvider } from '../sources/progress/active_source_map.ts';
import { catalogRevisionProvider } from '../sources/progress/catalog_revision.ts';
import { indexingProgressProvider } from '../sources/progress/indexing_progress.ts';
import { settledCatalogRevisionProvider } from '../sources/progress/settled_catalog_revision.ts';
import { sourceIndexWaitProvider } from '../sources/progress/source_index_waits.ts';
import { SourceRecord } from '../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../sources/store/sources_repository.ts';
import { ACCOUNT_KEY_PREFIX } from '../sources/store/storage_keys.ts';
import { backgroundSourceSyncProvider } from './background_source_sync.ts';
import { updateM3uSource } from './editing/update_source.ts';
import { setSourceActive, deleteSource } from './refresh/change_source.ts';
import { createIndexingWorld, type IndexingWorld } from './testing/indexing_world.ts';

const MINUTE_MS = 60_000;
const PANEL = '/player_api.php';

/**
 * Set anew before each test, so it is still unset when the tables of `test.each` are built. Their
 * entries therefore reach it through functions that run inside the test.
 */
let world: IndexingWorld;
beforeEach(async () => {
  world = await createIndexingWorld();
});
afterEach(() => world.end());

/** Lets time pass, and then the syncs that began meanwhile end. */
async function pass(ms: number): Promise<void> {
  await world.time.pass(ms);
  await world.coordinator.idle();
}

function moveTo(sourceId: string, names: readonly string[]): Promise<unknown> {
  world.setPlaylist('moved', names);
  const playlistUrl = `${world.server.origin}/moved.m3u`;
  return updateM3uSource(world.providers, sourceId, { playlistUrl, name: '' });
}

test('requests for a source are joined, but a forced one brings a second run while the first is under way', async () => {
  await world.addPanel('s1');
  // Or the first may have ended before anybody sees it.
  world.server.disturb(PANEL, { delayMs: 100 });
  const { coordinator } = world;
  const revisions: number[] = [];
  world.providers.listen(settledCatalogRevisionProvider, (revision) => revisions.push(revision));
  // Each call makes three requests, two of them forced. Called before and during the first run, it
  // makes six in all, which must bring two runs and not one for each forced request.
  const request = () =>
    [{}, { force: true }, { force: true, once: true }].map((one) => coordinator.syncNow('s1', one));
  const syncs = request();
  await vi.waitFor(() => expect(world.runs()).toBe(1));
  syncs.push(...request());
  expect(new Set(syncs).size).toBe(1);
  // The shared promise covers the second run as well: the count is already 2 when it resolves, and
  // nothing is pending.
  await syncs[0];
  expect(world.runs()).toBe(2);
  expect(coordinator.hasPendingSync({ id: 's1' })).toBe(false);
  // Two runs raise the settled revision once. It is polled, as it rises a little after the syncs
  // themselves have ended.
  await vi.waitFor(() => expect(revisions).toEqual([1]));

  // A source that was just indexed is not read again without force, so the count of runs stays at
  // 2. The 5 titles are the 4 movies and 1 series of the record below.
  await coordinator.syncNow('s1');
  expect(world.runs()).toBe(2);
  expect(await world.counts('s1')).toEqual({ titles: 5, channels: 11 });
  expect(await world.record('s1')).toMatchObject({
    indexState: 'ready',
    episodeIndexState: 'ready',
    lastIndexMovieCount: 4,
    lastIndexSeriesCount: 1,
  });
});

test('a forced request follows also a run that fails', async () => {
  await world.addPanel('s1');
  world.server.disturb(PANEL, { answer: { status: 500 }, delayMs: 100, times: 3 });
  const first = world.coordinator.syncNow('s1');
  // The force has to arrive while the first run is under way, so the test waits until the server
  // has seen a request.
  await vi.waitFor(() => expect(world.server.requests).not.toEqual([]));
  void world.coordinator.syncNow('s1', { force: true });
  // Resolves although the first run failed: the joined promise takes the outcome of the run that
  // followed, and so does the record.
  await first;
  expect(world.runs()).toBe(2);
  expect((await world.record('s1'))?.indexState).toBe('ready');
});

test('a failing source is tried again three times and keeps no other from its turn', async () => {
  await world.addPanel('s1');
  // The wrong user name makes the panel refuse this source only; s1 uses the same server and must
  // be indexed all the same.
  await world.addPanel('s2', { configValues: { ...world.panel.config, username: 'nobody' } });
  const activities: string[] = [];
  // The list is empty between activities, and then there is no first entry to note.
  world.providers.listen(appActivitiesProvider, ([activity]) => {
    if (activity) activities.push(activity.label);
  });
  // The failing source is asked for first, so s1 has to wait behind it. The order of the
  // activities below shows that it did.
  const failed = world.coordinator.syncNow('s2');
  const next = world.coordinator.syncNow('s1');
  await expect(failed).rejects.toMatchObject({ name: 'SourceAuthRejectedError' });
  await next;
  expect(activities).toEqual(['Indexing s2', 'Indexing s1']);
  const notices = () => world.providers.read(appNotificationsProvider).map(({ id }) => id);
  expect(notices()).toEqual(['source-error:s2']);
  expect(await world.record('s2')).toMatchObject({
    indexState: 'error',
    episodeIndexState: 'error',
    lastIndexError: 'AUTH_FAILED',
  });

  // Retries come after 30 seconds, 2 minutes and 10 minutes. The count is taken one millisecond
  // before each is due: 2 (one run for each source), then 3, then 4. The third retry makes it 5,
  // and a whole day more adds nothing.
  const runs: number[] = [];
  for (const delayMs of [MINUTE_MS / 2, 2 * MINUTE_MS, 10 * MINUTE_MS]) {
    await pass(delayMs - 1);
    runs.push(world.runs());
    await pass(1);
    // The first notice has gone by now, and a retry that fails in the same way brings no new one.
    expect(notices()).toEqual([]);
  }
  await pass(1440 * MINUTE_MS);
  expect([...runs, world.runs()]).toEqual([2, 3, 4, 5]);
});

test.each([
  ['SERVER_ERROR', { status: 500 }],
  ['INVALID_RESPONSE', { body: 'Too many connections' }],
  ['INVALID_RESPONSE', { body: '' }],
])('a source whose titles are still there fails quietly: %s', async (lastIndexError, answer) => {
  await world.addPanel('s1');
  await world.coordinator.syncNow('s1');
  // Stays in force from here on, so the forced run meets the bad answer. The first run had to come
  // before it, to leave titles behind.
  world.server.disturb(PANEL, { answer });
  // Resolves instead of rejecting: with entries still in the search index, the job marks the
  // source as 'stale' and throws nothing. An empty body counts as an invalid answer, not as an
  // empty catalogue.
  await world.coordinator.syncNow('s1', { force: true });
  expect(await world.record('s1')).toMatchObject({ indexState: 'stale', lastIndexError });
  expect(await world.counts('s1')).toEqual({ titles: 5, channels: 11 });
  expect(world.providers.read(appNotificationsProvider)).toEqual([]);
});

test('live channels that fail leave the new titles, and are tried again', async () => {
  await world.addPanel('s1');
  // Spoils one list of the panel and leaves the others readable, which makes a partial result: the
  // sync resolves, and the record still carries an error.
  world.panel.lists.get_live_streams = '<html>';
  await world.coordinator.syncNow('s1');
  expect(await world.counts('s1')).toEqual({ titles: 5, channels: 0 });
  expect(await world.record('s1')).toMatchObject({
    indexState: 'stale',
    lastIndexError: 'INVALID_RESPONSE',
  });
  // A partial result is retried after the same first delay of 30 seconds as a full failure.
  await pass(MINUTE_MS / 2);
  expect(world.runs()).toBe(2);
});

test('a provider that allows no more connections is given time, and people are told at the end', async () => {
  await world.addPanel('s1');
  world.server.disturb(PANEL, { answer: { status: 458 } });
  await expect(world.coordinator.syncNow('s1')).rejects.toMatchObject({ status: 458 });
  // The waits grow from 2 to 60 minutes, 112 in all. Each one starts when the run before it has
  // failed, so `since` is the present time at the top of each round.
  for (const minutes of [2, 5, 15, 30, 60]) {
    const since = world.time.now;
    const retryAt = new Date(since.getTime() + minutes * MINUTE_MS);
    expect(world.providers.read(sourceIndexWaitProvider).get('s1')).toEqual({
      reason: 'connectionLimit',
      since,
      retryAt,
    });
    // No notice while another try is still to come. It appears after the fifth wait, when no wait
    // is left in the map either.
    expect(world.providers.read(appNotificationsProvider)).toEqual([]);
    await pass(minutes * MINUTE_MS);
  }
  expect(world.providers.read(sourceIndexWaitProvider).size).toBe(0);
  expect(world.providers.read(appNotificationsProvider)).toHaveLength(1);
});

test('a panel is left alone while it plays here, for two hours at most', async () => {
  await world.addPanel('s1');
  const playing = world.providers.read(activeSourceMapProvider.notifier);
  playing.setPlayerMainEntry('s1');
  // Until then there is nothing of it.
  await world.coordinator.syncNow('s1');
  expect(world.runs()).toBe(1);

  // The promise resolves without a run: the request is put off, not held open. Awaiting it
  // therefore says nothing about whether the source was read.
  await world.coordinator.syncNow('s1', { force: true });
  const since = world.time.now;
  await pass(10 * MINUTE_MS);
  expect(world.runs()).toBe(1);
  const wait = world.providers.read(sourceIndexWaitProvider).get('s1');
  // A wait for playback has no `retryAt`, as nobody knows when the player will stop.
  expect(wait).toEqual({ reason: 'playback', since });

  playing.clearPlayerMainEntry();
  // Playback must have been over for 5 seconds before the panel is read: nothing happens at 4999
  // ms, and the run comes with the next one.
  await pass(4999);
  expect(world.runs()).toBe(1);
  await pass(1);
  expect(world.runs()).toBe(2);
  expect(world.providers.read(sourceIndexWaitProvider).size).toBe(0);

  // The player is not stopped this time. After 119 minutes the request still waits, and at 120 it
  // runs in spite of the playback.
  playing.setPlayerMainEntry('s1');
  await world.coordinator.syncNow('s1', { force: true });
  await pass(119 * MINUTE_MS);
  expect(world.runs()).toBe(2);
  await pass(MINUTE_MS);
  expect(world.runs()).toBe(3);
});

test.each([
  ['deleted', deleteSource, undefined],
  [
    'switched off',
    (...[providers, id]: Parameters<typeof deleteSource>) => setSourceActive(providers, id, false),
    { isActive: false, indexState: 'idle', episodeIndexState: 'idle', lastIndexedAt: undefined },
  ],
])('a source that is %s while it is indexed does not come back', async (_, remove, record) => {
  await world.addPanel('s1');
  // Keeps the run under way long enough for the source to be removed in the middle of it.
  world.server.disturb(PANEL, { delayMs: 100 });
  const sync = world.coordinator.syncNow('s1');
  await vi.waitFor(() => expect(world.runs()).toBe(1));
  await remove(world.providers, 's1');
  await vi.waitFor(() =>
    expect(world.providers.read(liveCatalogRevisionProvider)).toBeGreaterThan(0),
  );
  // The sync of a removed source resolves; its end is no failure to whoever asked for it.
  await sync;
  // What was read may still be being deleted.
  await vi.waitFor(() => {
    // Two of the three steps come from the job: it tells of a change once when the run ends, and
    // `forgetSourceIndex` tells of another. The third belongs to the removal itself. Waiting for
    // the exact number makes sure that the last deletion is over before the rows are counted.
    expect(world.providers.read(catalogRevisionProvider)).toBe(3);
    expect(world.providers.read(liveCatalogRevisionProvider)).toBe(3);
  });
  expect(await world.counts('s1')).toEqual({ titles: 0, channels: 0 });
  const stored = await world.record('s1');
  if (record) expect(stored).toMatchObject(record);
  else expect(stored).toBeUndefined();
});

test('each source is indexed once after the start, when the home is ready', async () => {
  await world.addPanel('s1');
  await world.addPanel('off', { isActive: false });
  await world.addPanel('addon', { type: 'stremio' });
  // Listening is what starts the background sync. The first runs come 2 seconds later, and of the
  // three sources only s1 is read: one is switched off, and the add-on is not indexed.
  world.providers.listen(backgroundSourceSyncProvider, () => undefined);
  await pass(1999);
  expect(world.runs()).toBe(0);
  await pass(1);
  expect(world.runs()).toBe(1);
  // Once the home is ready, a source that is added or switched on is read at once, with no further
  // 2 seconds.
  await world.addPanel('s2');
  await pass(0);
  expect(world.runs()).toBe(2);
  await setSourceActive(world.providers, 'off', true);
  await pass(0);
  expect(world.runs()).toBe(3);
});

test('a source that is being read when the home gets ready is read on', async () => {
  const { coordinator, providers, server } = world;
  for (const id of ['s1', 's2']) await world.addPlaylist(id, ['News']);
  const change = vi.spyOn(coordinator, 'changeCatalogues');
  // Holds the answer back until `goOn` is called, so s1 is surely still being read when the home
  // gets ready.
  const goOn = server.hold('/s1.m3u');
  coordinator.scheduleSync('s1');
  await vi.waitFor(() => expect(server.requestsTo('/s1.m3u')).toHaveLength(1));
  providers.listen(backgroundSourceSyncProvider, () => undefined);
  // Moves the clock alone. `pass` would also wait for the coordinator to be idle, which can't
  // happen while the server holds the answer.
  await world.time.pass(2000);
  await vi.waitFor(() => expect(coordinator.hasPendingSync({ id: 's2' })).toBe(true));
  // It would break the read off.
  expect(change).not.toHaveBeenCalled();
  goOn();
  await vi.waitFor(() => expect(change).toHaveBeenCalled());
  // A single request shows that the read went on to its end and was not begun again.
  expect(server.requestsTo('/s1.m3u')).toHaveLength(1);
});

/** As a kill leaves it, or a full disk: the source is no longer wanted, and its rows are still there. */
const unwanted: [string, () => Promise<unknown>][] = [
  [
    'switched off',
    () => world.providers.read(sourcesRepositoryProvider).setSourceActive('s1', false),
  ],
  ['deleted', () => world.providers.read(sourcesRepositoryProvider).deleteSource('s1')],
];
test.each(unwanted)('what is left of a source that was %s goes at the start', async (_, leave) => {
  for (const id of ['s1', 's2']) {
    await world.addPanel(id);
    await world.coordinator.syncNow(id);
  }
  // Goes to the repository directly and so passes by `setSourceActive` and `deleteSource` of the
  // app, which would have removed the rows. The notifier has to reload afterwards to learn of it.
  await leave();
  await world.providers.read(sourcesNotifierProvider.notifier).reloadList();
  world.providers.listen(backgroundSourceSyncProvider, () => undefined);
  await world.time.pass(2000);
  await vi.waitFor(async () =>
    expect(await world.counts('s1')).toEqual({ titles: 0, channels: 0 }),
  );
  // Holds for both cases: a deleted source has no record, and one switched off is back to never
  // indexed. The rows of s2 must survive the cleaning.
  await vi.waitFor(async () => expect((await world.record('s1'))?.lastIndexedAt).toBeUndefined());
  expect(await world.counts('s2')).toEqual({ titles: 5, channels: 11 });
});

test.each([
  ['that another list still has', JSON.stringify([{ id: 's1', isActive: true }])],
  ['while a list can not be read', '[{"id":"s'],
])('nothing of a source goes at the start %s', async (_, list) => {
  await world.addPanel('s1');
  await world.coordinator.syncNow('s1');
  await world.providers.read(sourcesRepositoryProvider).deleteSource('s1');
  // The list of another account. In the first case it names s1, so the rows are still needed; in
  // the second it is broken off JSON that might name s1, and the rows are kept for that reason.
  const key = `${ACCOUNT_KEY_PREFIX}other`;
  await world.providers.read(keyValueStoreProvider).writeStoredString(key, list);
  world.providers.listen(backgroundSourceSyncProvider, () => undefined);
  await world.time.pass(2000);
  // It waits for whatever changes the catalogues.
  await world.coordinator.syncNow('s2');
  expect(await world.counts('s1')).toEqual({ titles: 5, channels: 11 });
});

test('of two delayed requests the last one counts', async () => {
  await world.addPanel('s1');
  // The second request replaces the first, although it is due earlier. The single run comes at 30
  // seconds; the clock then goes on to 150, past the 120 at which the replaced one would have
  // fired.
  world.coordinator.scheduleSync('s1', { delayMs: 120_000 });
  world.coordinator.scheduleSync('s1', { delayMs: 30_000 });
  expect(world.coordinator.hasDelayedSync('s1')).toBe(true);
  // It would be indexed twice.
  await world.coordinator.syncNow('s1');
  expect(world.runs()).toBe(0);
  await pass(30_000);
  await pass(120_000);
  expect(world.runs()).toBe(1);
});

test('a playlist tells its progress, and an empty one replaces nothing', async () => {
  const channels = Array.from({ length: 1000 }, (_, index) => `Channel ${index}`);
  await world.addPlaylist('s1', channels);
  const progress = vi.fn();
  world.providers.listen(indexingProgressProvider, progress);
  await world.coordinator.syncNow('s1');
  // The first report comes after 500 of the 1000 channels, so progress is told during the read and
  // not just at its end. The map is empty again once the run is over.
  expect(progress.mock.calls[0]?.[0]).toEqual(new Map([['s1', { channels: 500, titles: 0 }]]));
  expect(world.providers.read(indexingProgressProvider).size).toBe(0);

  world.setPlaylist('s1', []);
  // Rejects although 1000 channels are kept: the job asks the search index whether the source
  // still has entries, and this playlist brought no titles.
  await expect(world.coordinator.syncNow('s1', { force: true })).rejects.toThrow(
    'EmptyLiveIndexReplaceException: refused to replace 1000 existing channels of source "s1" with an empty live index.',
  );
  expect(await world.counts('s1')).toEqual({ titles: 0, channels: 1000 });
});

test.each<[string, () => Promise<unknown>, number]>([
  ['switched off', () => setSourceActive(world.providers, 's1', false), 0],
  ['deleted', () => deleteSource(world.providers, 's1'), 0],
  ['given another address', () => moveTo('s1', ['One', 'Two']), 2],
])('a playlist without end that is %s lets the next source be read', async (_, leave, channels) => {
  await world.addPlaylist('s1', []);
  await world.addPanel('s2');
  const channel = (number: number) => `#EXTINF:-1,Channel ${number}\nhttp://h.test/${number}\n`;
  // The answer never ends by itself, so s2 gets its turn only if the read of s1 is really broken
  // off.
  world.server.disturb('/s1.m3u', { answer: endlessAnswer('#EXTM3U\n', channel) });
  const [left, next] = ['s1', 's2'].map((id) => world.coordinator.syncNow(id));
  await vi.waitFor(() => expect(world.server.requestsTo('/s1.m3u')).toHaveLength(1));
  await leave();
  // The sync of s1 resolves in all three cases. With the new address it also covers the read of
  // the moved playlist, whose 2 channels are there right after.
  await Promise.all([left, next]);
  expect(await world.counts('s1')).toEqual({ titles: 0, channels });
  expect(await world.counts('s2')).toEqual({ titles: 5, channels: 11 });
  const [endless] = world.server.requestsTo('/s1.m3u');
  // The server must see the request end too; a read that was merely ignored would go on loading
  // for ever.
  await vi.waitFor(() => expect(endless?.ended.aborted).toBe(true));
});

test('a playlist that a guest deletes leaves none of its addresses, also where an earlier version did', async () => {
  const sources = world.providers.read(sourcesRepositoryProvider);
  const history = world.providers.read(liveHistoryRepositoryProvider);
  for (const sourceId of ['hunter1', 'hunter2']) {
    await world.addPlaylist(sourceId, []);
    // The channel id holds both the source id and an address with that id in it, so one search for
    // 'hunter' in the preferences finds either.
    const channelId = `${sourceId}:m3u_http://h.test/${sourceId}/1.ts`;
    await history.saveLastChannel({ channelId, channelName: 'News', sourceId });
  }
  // Marks the record as deleted and touches nothing else, so the last channel of hunter1 stays
  // behind for the start to remove. hunter2 takes the usual way through `deleteSource`.
  await sources.mutateRecords((records) =>
    records.map((record) => (record.id === 'hunter1' ? SourceRecord.deleted(record) : record)),
  );
  await deleteSource(world.providers, 'hunter2');
  // The deletion goes on after `deleteSource` has resolved. The background sync starts only when
  // its rows are gone.
  await expect.poll(() => world.providers.read(liveCatalogRevisionProvider)).toBe(1);
  world.providers.listen(backgroundSourceSyncProvider, () => undefined);
  await pass(2000);
  const stored = async () => JSON.stringify(await world.host.preferences.readAll());
  await expect.poll(stored).not.toContain('hunter');
});

test('a playlist that lost its last channel keeps the old ones and brings its new films', async () => {
  await world.addPlaylist('s1', ['Channel 1']);
  await world.coordinator.syncNow('s1');
  world.setPlaylist('s1', ['Lamp 720p.mkv']);
  await world.coordinator.syncNow('s1', { force: true });
  // The film is stored and the old channel stays. Unlike a playlist with nothing in it, which
  // fails as a whole, this one ends as a partial result with 'NO_CHANNELS'.
  expect(await world.counts('s1')).toEqual({ titles: 1, channels: 1 });
  expect(await world.record('s1')).toMatchObject({
    indexState: 'stale',
    lastIndexError: 'NO_CHANNELS',
  });
});

const catalogues: [string, () => SourceDatabase][] = [
  ['search index', () => world.providers.read(searchIndexRepositoryProvider)],
  ['live catalogue', () => world.providers.read(liveCatalogDbProvider)],
];

/**
 * Damaged catalogues are renamed, not deleted, so the number of such files tells how often one was
 * set aside.
 */
async function filesAside(): Promise<string[]> {
  const { support } = await world.host.files.folders();
  return (await world.host.files.list(support)).filter((name) => name.includes('.db.damaged-'));
}

test.each(catalogues)(
  'a %s that is damaged in the middle is kept aside, and all sources are read again',
  async (_, openCatalogue) => {
    await world.addPanel('s1');
    await world.addPanel('s2');
    const sync = (id: string, force?: boolean) => world.coordinator.syncNow(id, { force });
    await Promise.all([sync('s1'), sync('s2')]);
    const file = openCatalogue();

    await damageRows(file, file.fullText.table);
    // Only s1 is asked for, and its sync resolves in spite of the damage. As the new file starts
    // empty, s2 must be read again too, without a request, or its rows would be missing below.
    await sync('s1', true);
    const isWhole = async () => {
      const counts = await Promise.all(['s1', 's2'].map((id) => world.counts(id)));
      expect(counts).toEqual(counts.map(() => ({ titles: 5, channels: 11 })));
    };
    await vi.waitFor(isWhole);
    // One file, not two: the catalogue that was not damaged stays in place.
    expect(await filesAside()).toHaveLength(1);

    // Lets the runs end before the file is damaged again, so that the query below is the one to
    // find the damage.
    await world.coordinator.idle();

    // Nobody asks for a run: a screen can't read the file.
    await damageRows(file, file.fullText.table);
    const reading = (await file.open()).query(`SELECT * FROM ${file.fullText.table}`);
    await expect(reading).rejects.toMatchObject({ code: 'DATABASE_DAMAGED' });
    await vi.waitFor(async () => expect(await filesAside()).toHaveLength(2));
    await vi.waitFor(isWhole);
    await world.coordinator.idle();
    // Damage to a catalogue is no fault of the source: it leaves no error on the record and brings
    // no notice.
    expect((await world.record('s1'))?.lastIndexError).toBeUndefined();
    expect(world.providers.read(appNotificationsProvider)).toEqual([]);
  },
);

test.each<[string, (file: SourceDatabase) => Promise<unknown>]>([
  ['is gone', (file) => file.deleteFile()],
  [
    'was written by a newer version',
    async (file) => {
      // SQLite keeps this number in the file itself, so it is still there when the catalogue is
      // opened again.
      await (await file.open()).execute('PRAGMA user_version = 99');
      await file.close();
    },
  ],
])('sources are read again when a catalogue %s, however fresh they are', async (_, lose) => {
  await world.addPlaylist('films', ['Dark 720p.mkv']);
  const requests = () => world.server.requestsTo('/films.m3u').length;
  await world.coordinator.syncNow('films');
  await world.coordinator.syncNow('films');
  expect(requests()).toBe(1);
  for (const [index, [, openCatalogue]] of catalogues.entries()) {
    await lose(openCatalogue());
    await world.coordinator.syncNow('films');
    await world.coordinator.syncNow('films');
    // Each lost catalogue costs exactly one more request: 2 after the search index, 3 after the
    // live catalogue. The second sync of each round finds the source fresh again. The loss of the
    // live catalogue counts even though this playlist has no channels.
    expect(requests()).toBe(2 + index);
  }
  expect(await world.counts('films')).toEqual({ titles: 1, channels: 0 });
});

test('a failure keeps its reason on the way from the background', async () => {
  await world.addPlaylist('s1', []);
  // Overrides the type to get a playlist whose address is not on the test server. A label in a
  // host name may have 63 characters at most, and this one has 64.
  await world.addPanel('s2', {
    type: 'm3u',
    // A name too long for any name server: what one answers depends on the machine.
    configValues: { m3uUrl: `http://${'x'.repeat(64)}/list.m3u` },
  });
  world.server.disturb('/s1.m3u', { answer: { status: 403 } });
  for (const [id, code] of [
    ['s1', 'LINK_REJECTED'],
    ['s2', 'HOST_NOT_FOUND'],
  ] as const) {
    // The reading is done in the background, so the error has to cross over to this side with
    // enough left of it to find the code. The two cases are a refusal by the server and a host
    // that was never reached.
    await expect(world.coordinator.syncNow(id)).rejects.toThrow(Error);
    expect((await world.record(id))?.lastIndexError).toBe(code);
  }
});
