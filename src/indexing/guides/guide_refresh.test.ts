import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { endlessAnswer } from '../../../test/world/endless_answer.ts';
import type { Answer } from '../../../test/world/stand_in_server.ts';
import { appActivitiesProvider } from '../../core/notifications/app_activities.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { EpgGuide } from '../../core/settings/epg_guide.ts';
import { localSettingsStoreProvider } from '../../core/settings/local_settings_store.ts';
import { damageRows } from '../../core/storage/testing/damage_rows.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { epgNowNextForChannelsProvider } from '../../live/epg/epg_now_next_provider.ts';
import { epgRepositoryProvider } from '../../live/epg/epg_repository.ts';
import { epgCoverageProvider, guideStatusesProvider } from '../../live/epg/guide_providers.ts';
import { activeSourceMapProvider } from '../../sources/progress/active_source_map.ts';
import { activeSourcesProvider } from '../../sources/store/active_sources.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { createIndexingWorld, type IndexingWorld } from '../testing/indexing_world.ts';
import {
  type GuideRefreshCoordinator,
  guideRefreshCoordinatorProvider,
} from './guide_refresh_coordinator.ts';
import { guideRefreshingProvider, guideRefreshStatesProvider } from './guide_refresh_states.ts';
import { guideRefreshTriggerProvider } from './guide_refresh_trigger.ts';

const HOUR_MS = 3_600_000;
const GUIDE = '/xmltv.php';

let world: IndexingWorld;
let guides: GuideRefreshCoordinator;

beforeEach(async () => {
  world = await createIndexingWorld();
  guides = world.providers.read(guideRefreshCoordinatorProvider);
});

afterEach(() => world.end());

/** A guide in which each of these channels shows its own name all day. */
function guideOf(...names: readonly string[]): Answer {
  // Drops all but the digits of the ISO time and keeps the first 14, year to second in UTC,
  // without the milliseconds. The times are fixed when the guide is made, so it grows old as the
  // clock moves on.
  const time = (offsetMs: number): string =>
    new Date(world.time.now.getTime() + offsetMs).toISOString().replace(/\D/g, '').slice(0, 14);
  const channels = names.map(
    (name, index) => `<channel id="${index}"><display-name>${name}</display-name></channel>
      <programme start="${time(-HOUR_MS)}" stop="${time(23 * HOUR_MS)}" channel="${index}">
      <title>${name}</title></programme>`,
  );
  return { body: `<tv>${channels.join('')}</tv>` };
}

const downloads = (path = GUIDE): number => world.server.requestsTo(path).length;

async function storedGuides(): Promise<unknown[]> {
  // Guides with a row but no channels are left out, and the order is fixed so that the lists can
  // be compared.
  const database = await world.providers.read(epgRepositoryProvider).database();
  const rows = await database.query(
    'SELECT guide_id FROM epg_meta WHERE channel_count > 0 ORDER BY guide_id',
  );
  return rows.map((row) => row['guide_id']);
}

async function titlesOnAir(): Promise<(string | undefined)[]> {
  const catalog = world.providers.read(liveCatalogDbProvider);
  const database = await catalog.open();
  const ids = (await database.query('SELECT id FROM live_channels')).map((row) =>
    String(row['id']),
  );
  const channels = await catalog.channelsByIds(ids);
  const shown = await world.providers.read(epgNowNextForChannelsProvider(channels).future);
  return channels.map(({ id }) => shown.get(id)?.current?.title);
}

test('a panel is asked for its guide once, and its channels show it', async () => {
  world.panel.lists['get_live_streams'] = [
    { name: 'Россия 1', stream_id: 1, category_id: '1' },
    { name: 'Other', stream_id: 2, category_id: '1' },
  ];
  // Only one of the two names is in the guide, hence one matched channel of two below.
  world.server.disturb(GUIDE, { answer: guideOf('Канал 1', 'Россия 1') });
  await world.addPanel('s1');
  await world.coordinator.syncNow('s1');
  // Whoever comes second joins the refresh under way or finds the guide fresh, so there is one
  // request.
  await Promise.all([guides.refreshAll(), guides.refreshGuide('s1')]);
  expect(world.server.requestsTo(GUIDE).map(({ target }) => target)).toEqual([
    '/xmltv.php?username=anna&password=lamp',
  ]);
  expect(await titlesOnAir()).toEqual(['Россия 1', undefined]);
  const coverage = await world.providers.read(epgCoverageProvider.future);
  expect(coverage).toMatchObject({ totalChannels: 2, matchedChannels: 1 });

  // After exactly twelve hours the guide still counts as fresh; one millisecond more makes it due.
  world.time.sleep(12 * HOUR_MS);
  await guides.refreshAll();
  expect(downloads()).toBe(1);
  await world.time.pass(1);
  await guides.refreshAll();
  expect(downloads()).toBe(2);
});

test('a guide that failed counts as soon as it is there, whatever was read before', async () => {
  await world.addPanel('s1');
  const works = world.server.disturb(GUIDE, { answer: { status: 503 } });
  await guides.refreshAll();
  const states = () => Object.fromEntries(world.providers.read(guideRefreshStatesProvider));
  expect(states()).toEqual({ s1: { errorCode: 'SERVER_ERROR', blocked: false } });
  expect(await world.providers.read(guideStatusesProvider.future)).toMatchObject([
    { state: 'error' },
  ]);

  works();
  world.server.disturb(GUIDE, { answer: guideOf('Harbour News', 'Meadow One') });
  // Not awaited, so the guide is asked for while the catalogue may still be being read. Whichever
  // comes last, the channels have to be matched in the end: 2 of 11.
  const reading = world.coordinator.syncNow('s1');
  await guides.refreshGuide('s1', { force: true });
  expect(states()).toEqual({});
  expect(await world.providers.read(guideStatusesProvider.future)).toMatchObject([
    { state: 'ready', channelCount: 2 },
  ]);
  await reading;
  await vi.waitFor(async () =>
    expect(await world.providers.read(epgCoverageProvider.future)).toMatchObject({
      totalChannels: 11,
      matchedChannels: 2,
    }),
  );
});

test('a guide without programmes is asked for once in an hour, and again soon where there were some', async () => {
  await world.addPanel('s1');
  const withoutProgrammes = { body: '<tv><channel id="0"/></tv>' };
  const repair = world.server.disturb(GUIDE, { answer: withoutProgrammes });
  // No programmes were there before, so the empty guide is stored as ready, and the second and
  // third call leave it alone.
  for (let change = 0; change < 3; change++) await guides.refreshAll();
  expect(downloads()).toBe(1);
  expect(await world.providers.read(guideStatusesProvider.future)).toMatchObject([
    { state: 'ready', channelCount: 1 },
  ]);

  repair();
  await world.time.pass(HOUR_MS + 1);
  await guides.refreshAll();
  // Now there are programmes to lose, so the empty answer ends in an error. An error is due at
  // once, and the unforced call that follows makes the fourth download: one empty, one good, one
  // empty, one good.
  world.server.disturb(GUIDE, { answer: withoutProgrammes, times: 1 });
  await guides.refreshAll({ force: true });
  expect(await world.providers.read(guideStatusesProvider.future)).toMatchObject([
    { state: 'error' },
  ]);
  await guides.refreshAll();
  expect(downloads()).toBe(4);
  expect(await world.providers.read(guideStatusesProvider.future)).toMatchObject([
    { state: 'ready' },
  ]);
});

test('a guide whose programmes are all over is asked for after an hour, then once in twelve', async () => {
  await world.addPanel('s1');
  world.server.disturb(GUIDE, { answer: guideOf('Old') });
  await world.time.pass(9 * 24 * HOUR_MS);
  const counts: number[] = [];
  // With the extra millisecond each, the first step downloads, and the second, an hour on, does so
  // again. As that brought the same old programmes, the next waits add up to 11 hours without a
  // download and 13 with one, and then to 11 and 13 once more.
  for (const hours of [0, 1, 1, 10, 2, 11, 2]) {
    await world.time.pass(hours * HOUR_MS + 1);
    await guides.refreshAll();
    counts.push(downloads());
  }
  expect(counts).toEqual([1, 2, 2, 2, 3, 3, 4]);
  expect(await world.providers.read(guideStatusesProvider.future)).toMatchObject([
    { state: 'ready', updatedAt: world.time.now },
  ]);
});

test('a server that refuses for good is only asked again by people', async () => {
  await world.addPanel('s1');
  world.server.disturb(GUIDE, { answer: { status: 403 }, times: 1 });
  await guides.refreshGuide('s1');
  // Stays away because the 403 has blocked the guide and no twelve hours have passed since that
  // try. Force clears the state first and so gets through.
  await guides.refreshAll();
  expect(downloads()).toBe(1);
  await guides.refreshAll({ force: true });
  expect(downloads()).toBe(2);
  expect(await storedGuides()).toEqual(['s1']);
});

test('a guide whose address changes while it arrives is read from the new one', async () => {
  await world.addPanel('s1');
  world.server.disturb(GUIDE, { answer: guideOf('Old'), delayMs: 100, times: 1 });
  world.server.serve('/new.xml', guideOf('One', 'Two'));
  const old = guides.refreshGuide('s1');
  // The address may change only once the old one has been asked, else the first count below would
  // be 0.
  await vi.waitFor(() => expect(downloads()).toBe(1));
  const epgUrl = `${world.server.origin}/new.xml`;
  await world.providers
    .read(sourcesRepositoryProvider)
    .editSource('s1', (record) => ({ ...record, epgUrl }));
  await world.providers.read(sourcesNotifierProvider.notifier).reloadList();
  // A force that comes during a download adds no further one. The run compares the addresses
  // afterwards and, finding another, downloads from there, so each address is asked once.
  await Promise.all([old, guides.refreshGuide('s1', { force: true })]);
  expect([downloads(), downloads('/new.xml')]).toEqual([1, 1]);
  expect(await world.providers.read(guideStatusesProvider.future)).toMatchObject([
    { state: 'ready', channelCount: 2 },
  ]);
});

test("a panel's guide waits while the panel plays, others don't", async () => {
  await world.addPanel('s1');
  const playing = world.providers.read(activeSourceMapProvider.notifier);
  playing.setPlayerMainEntry('s1');
  // On the same server as the panel, but belonging to no source, so the playing doesn't hold it
  // up.
  const custom = EpgGuide.custom({ id: 'usr_1', url: `${world.server.origin}/own.xml` });
  world.server.serve('/own.xml', guideOf('One'));
  await world.providers.read(appSettingsProvider.notifier).save({ epgGuides: [custom] });
  await guides.refreshAll({ force: true });
  expect([downloads(), downloads('/own.xml')]).toEqual([0, 1]);
  playing.clearPlayerMainEntry();
  // Nobody asks again here: the refresh that had to wait has ended, and the download comes from
  // the continuation given to waitWhileSourcePlays.
  await world.time.pass(5000);
  await vi.waitFor(() => expect(downloads()).toBe(1));
});

test('a guide that is deleted while it arrives has not failed, and leaves no trace', async () => {
  await world.addPanel('s1');
  world.server.disturb(GUIDE, { delayMs: 500, times: 1 });
  const labels: string[] = [];
  world.providers.listen(appActivitiesProvider, ([activity]) => {
    if (activity) labels.push(activity.label);
  });
  const refresh = guides.refreshGuide('s1');
  await vi.waitFor(() => expect(downloads()).toBe(1));
  // The source goes first. After a cancelled download the run looks for its target again, and
  // would fetch the guide anew if the source were still there.
  await world.providers.read(sourcesRepositoryProvider).deleteSource('s1');
  await world.providers.read(epgRepositoryProvider).deleteGuide('s1');
  await refresh;
  expect(await storedGuides()).toEqual([]);
  expect(world.providers.read(guideRefreshStatesProvider).size).toBe(0);
  expect(world.providers.read(guideRefreshingProvider).size).toBe(0);
  expect(labels).toEqual(['Refreshing the guide for s1']);
});

test('a guide without end that people remove or give another address lets the others come', async () => {
  const channel = '<channel id="a"><display-name>A</display-name></channel>';
  world.server.serve('/endless.xml', () => endlessAnswer('<tv>', () => channel));
  world.server.serve('/own.xml', guideOf('One'));
  const guideAt = (id: string, name = id) =>
    EpgGuide.custom({ id, url: `${world.server.origin}/${name}.xml` });
  const settings = world.providers.read(appSettingsProvider.notifier);
  // One round each: no guides left, only the endless one removed, and the endless one moved to an
  // address that ends.
  const changes = [[], [guideAt('own')], [guideAt('endless', 'own'), guideAt('own')]];
  for (const [earlier, left] of changes.entries()) {
    await settings.save({ epgGuides: [guideAt('endless'), guideAt('own')] });
    const refresh = guides.refreshAll({ force: true });
    await vi.waitFor(() => expect(downloads('/endless.xml')).toBe(earlier + 1));
    await settings.save({ epgGuides: left });
    // Cancels the endless download before it waits for its own refreshes. As guides come one at a
    // time, the first refresh would else never end.
    await guides.refreshAll();
    await refresh;
  }
  expect(await storedGuides()).toEqual(['endless', 'own']);
});

test('only guides that no profile uses are deleted', async () => {
  await world.addPanel('s1');
  const settings = world.providers.read(appSettingsProvider.notifier);
  const store = world.providers.read(localSettingsStoreProvider);
  const guideFrom = (id: string): EpgGuide => {
    world.server.serve(`/${id}.xml`, guideOf(id));
    return EpgGuide.custom({ id, url: `${world.server.origin}/${id}.xml` });
  };
  // Switches the profile, saves its guides and refreshes, which also deletes the guides that no
  // profile uses.
  const useProfile = async (profileId: string, epgGuides: readonly EpgGuide[]): Promise<void> => {
    await store.changeProfile({ accountId: 'a', profileId });
    await settings.save({ epgGuides });
    await guides.refreshAll();
  };
  await useProfile('anna', [guideFrom('annas'), EpgGuide.sourceOwn('s1', false)]);
  await useProfile('ben', [guideFrom('bens'), guideFrom('more')]);
  expect(await storedGuides()).toEqual(['annas', 'bens', 'more', 's1']);
  // Only ben named the guide more, so it goes; annas stays although another profile is in use.
  await useProfile('ben', [guideFrom('bens')]);
  expect(await storedGuides()).toEqual(['annas', 'bens', 's1']);
  await useProfile('anna', [EpgGuide.sourceOwn('s1', false), guideFrom('annas')]);
  expect(await storedGuides()).toEqual(['annas', 'bens', 's1']);
  expect(downloads('/annas.xml')).toBe(1);
});

test('guides whose file is damaged in the middle are downloaded again', async () => {
  await world.addPanel('s1');
  await guides.refreshAll();
  const repository = world.providers.read(epgRepositoryProvider);
  const open = () => repository.database();
  await damageRows({ open, close: async () => (await open()).close() }, 'epg_meta');
  // Reading is what brings the damage to light. The refresh that follows is started by the
  // coordinator's provider, which listens to the losses of the repository, so the test asks for
  // nothing itself.
  await expect(storedGuides()).rejects.toMatchObject({ code: 'DATABASE_DAMAGED' });
  await vi.waitFor(() => expect(downloads()).toBe(2));
  await vi.waitFor(async () => expect(await storedGuides()).toEqual(['s1']));
});

test('guides are refreshed when the home is there, and once after several changes', async () => {
  const { providers, time } = world;
  await world.addPanel('s1');
  await providers.read(activeSourcesProvider.future);
  await providers.read(appSettingsProvider.future);
  providers.listen(guideRefreshTriggerProvider, () => undefined);
  // One millisecond short of the 2250 at which the first refresh starts.
  await time.pass(250 + 1999);
  expect(downloads()).toBe(0);
  await time.pass(1);
  await vi.waitFor(async () => expect(await storedGuides()).toEqual(['s1']));

  const settings = providers.read(appSettingsProvider.notifier);
  world.server.serve('/own.xml', guideOf('One'));
  // Set after the first refresh, so that only those caused by the settings are counted.
  const refreshAll = vi.spyOn(guides, 'refreshAll');
  for (const id of ['usr_1', 'usr_2']) {
    const guide = EpgGuide.custom({ id, url: `${world.server.origin}/own.xml` });
    await settings.save({ epgGuides: [guide] });
    await time.pass(200);
  }
  // A setting that has nothing to do with guides must neither start a refresh nor put off the
  // waiting one, which is due 200 and 50 milliseconds after the last guide change.
  await settings.save({ adaptiveStreaming: false });
  await time.pass(50);
  await vi.waitFor(async () => expect(await storedGuides()).toEqual(['s1', 'usr_2']));
  await time.pass(1000);
  expect(refreshAll).toHaveBeenCalledTimes(1);
});
