/*
 * Checks which rows stay and which state is recorded when lists of a source are missing, empty,
 * broken or late. The usual path is to add a source to the world, change what its server answers,
 * force a run with `read`, and compare the stored counts, state and error. Each test gets a new
 * world, but within one the changes to `world.panel.lists` add up: a later `read` starts from the
 * lists that the earlier one left.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { Trouble } from '../../../test/world/stand_in_server.ts';
import { panelLists } from '../../../test/world/xtream/panel_lists.ts';
import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { entryOf } from '../../catalog/search_index/testing/entries.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { runJob } from '../../platform/jobs/run_job.ts';
import { activeSourceMapProvider } from '../../sources/progress/active_source_map.ts';
import { sourceIndexWaitProvider } from '../../sources/progress/source_index_waits.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { outdateSourceIndex } from '../source_index_state.ts';
import { createIndexingWorld, type IndexingWorld } from '../testing/indexing_world.ts';
import { indexSourceJob } from './index_source_job.ts';

let world: IndexingWorld;
beforeEach(async () => {
  world = await createIndexingWorld();
});
afterEach(() => world.end());

/**
 * The keys must be present with `undefined`, because `Object.assign` then overwrites the world's
 * own lists. Leaving them out would keep those. An empty array means something else: a list that
 * exists and holds nothing.
 */
const FILMS = { get_vod_streams: undefined, get_vod_categories: undefined };
const SERIES = { get_series: undefined, get_series_categories: undefined };
const CHANNELS = { get_live_streams: undefined, get_live_categories: undefined };
/**
 * This isn't JSON, so a list answered with it fails with `INVALID_RESPONSE` and isn't taken for an
 * empty one.
 */
const trouble = '<html>';

/** The lists of a panel; it answers with its account for those it doesn't have. */
async function read(lists: object): Promise<unknown> {
  Object.assign(world.panel.lists, lists);
  // The run goes through the coordinator, so a run that fails outright rejects here, before any
  // counts are compared. Some tests below wait for just that.
  await world.coordinator.syncNow('s1', { force: true });
  const { indexState, lastIndexError } = (await world.record('s1'))!;
  return { ...(await world.counts('s1')), indexState, lastIndexError };
}

const ready = { indexState: 'ready', lastIndexError: undefined };
const stale = (lastIndexError: string) => ({ indexState: 'stale', lastIndexError });

// The untouched panel has 4 films, 1 series and 11 channels. The number of titles therefore tells
// which list came: 5 for both, 4 without the series, 1 without the films. An object with the keys
// 1 and 3 has to be read like an array of two films.
test.each<[string, object, object]>([
  ['without series', SERIES, { titles: 4, channels: 11, ...ready }],
  ['of channels alone', { ...FILMS, ...SERIES }, { titles: 0, channels: 11, ...ready }],
  [
    'whose empty lists are objects',
    { get_vod_streams: {}, get_series: {} },
    { titles: 0, channels: 11, ...ready },
  ],
  ['of films and series', CHANNELS, { titles: 5, channels: 0, ...ready }],
  ['whose groups are unknown', { get_live_categories: '' }, { titles: 5, channels: 11, ...ready }],
  [
    'whose films fail',
    { get_vod_streams: trouble },
    { titles: 1, channels: 11, ...stale('INVALID_RESPONSE') },
  ],
  [
    'whose list has gaps',
    {
      ...SERIES,
      get_vod_streams: { 1: { stream_id: 1, name: 'One' }, 3: { stream_id: 3, name: 'Two' } },
    },
    { titles: 2, channels: 11, ...ready },
  ],
])('a panel %s brings what it has at the first reading', async (_, lists, expected) => {
  await world.addPanel('s1');
  expect(await read(lists)).toEqual(expected);
});

test.each<[string, object, string]>([
  ['fail', { get_vod_streams: trouble, get_series: trouble }, 'INVALID_RESPONSE'],
  ['are empty', { get_vod_streams: [], get_series: [] }, 'NO_TITLES'],
  ['are unknown', { ...FILMS, ...SERIES }, 'NO_TITLES'],
])(
  'films and series that %s later stay as they were, with their episodes',
  async (_, lists, code) => {
    await world.addPanel('s1');
    await read({});
    const index = world.providers.read(searchIndexRepositoryProvider);
    // Written straight into the index, the episode is the sixth title beside 4 films and 1 series.
    // It would vanish if a failed or empty list of series cleared what belongs to them.
    await index.writeEntries([entryOf('Salt Road E1', { mediaKind: 'episode' })]);
    const [channel] = world.panel.lists['get_live_streams'] as unknown[];
    // One of 11 channels remains, which shows that the list that can be read is still replaced
    // while the others are kept.
    const left = { ...lists, get_live_streams: [channel] };
    expect(await read(left)).toEqual({ titles: 6, channels: 1, ...stale(code) });
    // The recorded counts also stay those of the kept rows, not the zeros of the last run.
    expect(await world.record('s1')).toMatchObject({
      lastIndexMovieCount: 4,
      lastIndexSeriesCount: 1,
    });
    await world.time.pass(30_000);
    await world.coordinator.idle();
    // Two runs come from `read`; the third starts by itself as the time passes, because the source
    // was left stale.
    expect(world.runs()).toBe(3);
  },
);

/** A panel with groups of which only the names tell that they are for adults. */
async function readWithAdultGroups(): Promise<void> {
  const { lists } = world.panel;
  const groups = [
    { category_id: 1, category_name: 'News' },
    { category_id: 2, category_name: 'XXX' },
  ];
  await read({
    get_live_categories: groups,
    get_vod_categories: groups,
    get_live_streams: [channel(1, 1), channel(2, 2)],
    get_vod_streams: [{ ...(lists['get_vod_streams'] as object[])[0], category_id: 2 }],
  });
}
/**
 * `readWithAdultGroups` uses this constant from above its declaration. That works because the
 * function is called only when the tests run, after the whole module has been evaluated.
 */
const channel = (id: number, category_id: number) => ({
  stream_id: id,
  name: `Channel ${id}`,
  category_id,
});

test.each([
  ['an empty list', []],
  ['nothing', ''],
  ['its account', undefined],
  ['some of them', [{ category_id: 1, category_name: 'News' }]],
])('a panel that answers with %s for its groups changes none of them', async (_, groups) => {
  await world.addPanel('s1');
  await readWithAdultGroups();
  // Channel 3 is new but in group 2, so it has to get the stored name "XXX" as well, which makes
  // two adult channels. Group 3 was never named, so channel 4 ends up as "Ungrouped".
  const channels = [channel(1, 1), channel(2, 2), channel(3, 2), channel(4, 3)];
  await read({
    get_live_categories: groups,
    get_vod_categories: groups,
    get_live_streams: channels,
  });
  const catalog = world.providers.read(liveCatalogDbProvider);
  expect(await catalog.groups(['s1'])).toMatchObject([
    { key: '1', name: 'News', adultChannelCount: 0 },
    { key: '3', name: 'Ungrouped', adultChannelCount: 0 },
    { key: '2', name: 'XXX', adultChannelCount: 2 },
  ]);
  const index = world.providers.read(searchIndexRepositoryProvider);
  const [film] = await index.newestEntries('movie', 's1', 1);
  // The film is read again in this run, too, and has to take its group's name from what was
  // stored.
  expect(film?.groupTitle).toBe('XXX');
});

test('the groups of another panel lend their names to none', async () => {
  await world.addPanel('s1');
  await readWithAdultGroups();
  const sources = world.providers.read(sourcesRepositoryProvider);
  // `localhost` reaches the same server under another address. The source becomes another panel
  // while the ids of its groups stay the same, which is just where names could be carried over by
  // mistake.
  const baseUrl = world.server.origin.replace('127.0.0.1', 'localhost');
  await sources.editSource('s1', (record) => ({
    ...record,
    configValues: { ...record.configValues, baseUrl },
  }));
  await outdateSourceIndex(world.providers, 's1');
  await read({ get_live_categories: [], get_vod_categories: [] });
  const catalog = world.providers.read(liveCatalogDbProvider);
  // Groups 1 and 2 remain two groups by their keys, though neither has a name now.
  expect(await catalog.groups(['s1'])).toMatchObject([
    { name: 'Ungrouped' },
    { name: 'Ungrouped' },
  ]);
  const index = world.providers.read(searchIndexRepositoryProvider);
  expect(await index.newestEntries('movie', 's1', 1)).toMatchObject([{ groupTitle: undefined }]);
});

// The last two columns are the zones expected of `s1`, which was read before and has one, and of
// `s2`, which is read for the first time. A busy panel leaves `s2` without a zone, while an answer
// that names none gives it UTC.
test.each<[string, object, string | undefined, string | undefined]>([
  [
    'is busy',
    { answer: { status: 429, headers: { 'retry-after': '30' } } },
    'Europe/Moscow',
    undefined,
  ],
  ['names none', { answer: { body: '{"user_info":{},"server_info":{}}' } }, 'Europe/Moscow', 'UTC'],
])(
  'a panel that %s when asked for its time zone keeps the one it had, and is asked once',
  async (_, failure, kept, atFirst) => {
    // A request without an `action` asks for the account, and the time zone comes with that
    // answer.
    const accountQuestions = () =>
      world.server.requests.filter(({ query }) => !query.has('action')).length;
    const zoneAfterReading = async (id: string): Promise<string | undefined> => {
      const before = accountQuestions();
      await world.coordinator.syncNow(id, { force: true });
      expect(accountQuestions() - before).toBe(1);
      const catalog = world.providers.read(liveCatalogDbProvider);
      // The zone is checked where it is stored, in `catchupSource` of a channel that has an
      // archive.
      return (await catalog.channelsNamed(id, ['Replayed']))[0]?.catchupSource;
    };
    const replayed = { stream_id: 1, name: 'Replayed', tv_archive: 1 };
    world.panel.lists['get_live_streams'] = [replayed];
    world.panel.serverInfo['timezone'] = 'Europe/Moscow';
    await world.addPanel('s1');
    // `s2` is added here but not read until its question fails, so it has no earlier zone to keep.
    await world.addPanel('s2');
    expect(await zoneAfterReading('s1')).toBe('Europe/Moscow');
    // Behind the films and all names of groups.
    for (const [id, zone] of [
      ['s1', kept],
      ['s2', atFirst],
    ] as const) {
      // Four requests are let through before the one that fails. If the job asks in another order,
      // `after` has to change with it, or the failure hits a list instead.
      world.server.disturb('/player_api.php', { ...failure, after: 4, times: 1 });
      expect(await zoneAfterReading(id)).toBe(zone);
    }
  },
);

test('a panel whose titles have never come is left alone while a channel of it plays', async () => {
  await world.addPanel('s1');
  await read({ get_vod_streams: trouble, get_series: trouble });
  world.providers.read(activeSourceMapProvider.notifier).setPlayerMainEntry('s1');
  await world.time.pass(30_000);
  await world.coordinator.idle();
  // The only run is that of `read`. Channels are stored, so the retry waits while the source
  // plays; with nothing stored it comes even then, as the test of a panel of channels alone shows.
  expect(world.runs()).toBe(1);
});

// `replaceLists` only notes the first list that times out. If a second one does and the panel
// still hasn't answered anything, it gives up. A single answer is enough to make it go on, so the
// third panel loses two lists and still brings its channels.
test.each<[string, Trouble[], object, number]>([
  ['says nothing at all is given up after three questions', [{}], { name: 'StorageError' }, 3],
  [
    'is silent about its films alone brings the rest',
    [{ after: 2, times: 1 }],
    { liveChannels: 11, series: 1 },
    7,
  ],
  [
    'is silent about films and series brings its channels',
    [{ after: 3 }, { times: 2 }],
    { liveChannels: 11, unread: ['movies', 'series'], partialErrorCode: 'TIMEOUT' },
    7,
  ],
])('a panel that %s', async (_, silences, expected, questions) => {
  for (const silence of silences) {
    // The delay of 60 seconds is far beyond the job's timeout of 1.5 seconds, so each delayed
    // answer counts as silence.
    world.server.disturb('/player_api.php', { ...silence, delayMs: 60_000 });
  }
  // The job is run without the coordinator, since its own result and the number of its questions
  // are checked.
  const reading = runJob(world.host, indexSourceJob, {
    appSupportPath: (await world.host.files.folders()).support,
    sourceId: 's1',
    sourceName: 's1',
    sourceKind: 'xtream',
    configValues: world.panel.config,
    userAgent: 'test',
    timeoutMs: 1500,
  });
  // Turning a rejection into a value lets one table hold both the run that fails and those that
  // succeed.
  expect(await reading.catch((error: unknown) => error)).toMatchObject(expected);
  expect(world.server.requests).toHaveLength(questions);
});

test('a panel that knows no list at all has failed, and keeps everything', async () => {
  await world.addPanel('s1');
  await read({});
  const lost = { ...FILMS, ...SERIES, ...CHANNELS };
  const kept = { titles: 5, channels: 11, ...stale('INVALID_RESPONSE') };
  // An unknown list is taken for an empty one only if another list could be read. Here none can,
  // so `replaceLists` throws before anything is cleared, and the 5 titles and 11 channels stay.
  expect(await read(lost)).toEqual(kept);
});

test('a panel that refuses one more connection is given time, whatever else fails', async () => {
  await world.addPanel('s1');
  // The films, and then the channels.
  for (const status of [458, 500]) {
    world.server.disturb('/player_api.php', { answer: { status }, after: 2, times: 1 });
  }
  // The one title is the series. Of the two failures `mostTelling` picks the connection limit,
  // wherever it stands among them, and the wait checked below depends on that code.
  expect(await read({})).toEqual({ titles: 1, channels: 0, ...stale('CONNECTION_LIMIT') });
  expect(world.providers.read(sourceIndexWaitProvider).get('s1')?.reason).toBe('connectionLimit');
});

test('a panel of channels alone that fails at first is read again also while it plays', async () => {
  await world.addPanel('s1');
  const failing = read({ get_vod_streams: [], get_series: [], get_live_streams: trouble });
  // Nothing was found and nothing is stored, so `replaceLists` throws the reason instead of
  // returning unread lists. That is why the state is `error` and not `stale`.
  await expect(failing).rejects.toMatchObject({ code: 'INVALID_RESPONSE' });
  expect(await world.record('s1')).toMatchObject({ indexState: 'error' });
  const playing = world.providers.read(activeSourceMapProvider.notifier);
  playing.setPlayerMainEntry('s1');
  const { get_live_streams } = panelLists;
  // `read` has overwritten the world's list, so the working one is taken from `panelLists`. It is
  // set without another `read`, because the run that fetches it has to be the automatic one.
  Object.assign(world.panel.lists, { get_live_streams });
  await world.time.pass(30_000);
  await world.coordinator.idle();
  expect(await world.counts('s1')).toEqual({ titles: 0, channels: 11 });
  // From now on there are channels to go on with.
  playing.clearPlayerMainEntry();
  const kept = { titles: 0, channels: 11, ...stale('INVALID_RESPONSE') };
  expect(await read({ get_live_streams: trouble })).toEqual(kept);
});

const NOTHING = { get_vod_streams: [], get_series: [], get_live_streams: [] };

test.each<[string, object, object]>([
  ['of everything', {}, { titles: 5, channels: 11 }],
  ['of channels alone', { ...FILMS, ...SERIES }, { titles: 0, channels: 11 }],
])('an account %s that is over says so itself, behind its empty lists', async (_, lists, kept) => {
  await world.addPanel('s1');
  await read(lists);
  world.panel.account['status'] = 'Expired';
  // When a run finds nothing and its failures say no more than that, the account is asked for a
  // reason of its own. That reason goes before `NO_TITLES` or `NO_CHANNELS`, and the stored rows
  // stay.
  expect(await read(NOTHING)).toEqual({ ...kept, ...stale('ACCOUNT_EXPIRED') });
});

test('a new device learns why an account has nothing', async () => {
  await world.addPanel('s1');
  expect(await read(NOTHING)).toMatchObject({ indexState: 'empty', lastIndexError: undefined });
  world.panel.account['status'] = 'Expired';
  // The lists are still empty from the `read` before; only the account has changed. With no rows
  // to fall back on, the refusal ends the run instead of marking the source stale.
  await expect(read({})).rejects.toMatchObject({ code: 'ACCOUNT_EXPIRED' });
});

test('a playlist that lost its films keeps them, and brings its new channels', async () => {
  await world.addPlaylist('s1', ['Lamp 720p.mkv']);
  await world.coordinator.syncNow('s1');
  world.setPlaylist('s1', []);
  await world.coordinator.syncNow('s1', { force: true });
  expect(await world.record('s1')).toMatchObject(stale('NO_TITLES'));
  world.setPlaylist('s1', ['Channel 1']);
  // For a playlist, `read({})` changes nothing that is served and only runs and compares. The one
  // title is the film kept from the first run, beside the new channel.
  expect(await read({})).toEqual({ titles: 1, channels: 1, ...stale('NO_TITLES') });
});

test('what another account had is gone when the new one has none of it', async () => {
  await world.addPanel('s1');
  await read({});
  // From here on the stored rows count as those of another account. An empty list of films then
  // removes them, where it would otherwise leave them and report `NO_TITLES`.
  await outdateSourceIndex(world.providers, 's1');
  const others = { ...SERIES, get_vod_streams: [] };
  expect(await read(others)).toEqual({ titles: 0, channels: 11, ...ready });
});

test('what another account had goes also when the new one failed to say at first that it has none', async () => {
  await world.addPanel('s1');
  await read({});
  await outdateSourceIndex(world.providers, 's1');
  const failed = { titles: 5, channels: 11, ...stale('INVALID_RESPONSE') };
  // The broken list says nothing about whether there are films, so the 4 old ones stay beside the
  // series.
  expect(await read({ get_vod_streams: trouble })).toEqual(failed);
  // That the films are another account's has to outlast the failed run: now that their list is
  // empty they go, and only the series is left.
  expect(await read({ get_vod_streams: [] })).toEqual({ titles: 1, channels: 11, ...ready });
});

test('what was read of an account stays when its list is empty, though another never came', async () => {
  await world.addPanel('s1');
  await read({ get_series: trouble });
  const kept = { titles: 4, channels: 11, ...stale('NO_TITLES') };
  // `get_series` is still broken from the first `read`, so two lists fail. The films come first,
  // which makes their `NO_TITLES` the recorded code. Their 4 rows stay because an earlier run did
  // read them from this account.
  expect(await read({ get_vod_streams: [] })).toEqual(kept);
});

test('films that an earlier version took for channels are no channels any more', async () => {
  await world.addPlaylist('s1', ['Lamp']);
  await read({});
  const sources = world.providers.read(sourcesRepositoryProvider);
  // With the index version set back, the stored channel no longer counts as something the source
  // had and lost. The run can clear it and end `ready`, without `NO_CHANNELS`.
  await sources.updateRuntimeState('s1', (record) => ({ ...record, indexVersion: 1 }));
  world.setPlaylist('s1', ['Lamp 720p.mkv']);
  expect(await read({})).toEqual({ titles: 1, channels: 0, ...ready });
});
