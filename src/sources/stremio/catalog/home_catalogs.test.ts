/*
 * Tests the home rows and their titles against a served set of addons, with time that moves only
 * when a test passes it. Each test starts with two active addons, one of which yields no rows, one
 * that is switched off, and a further source. `time.delaysMs` shows which timers are waiting, so a
 * test polls it before passing time; otherwise the time could pass before the timer was set.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import { sourcesNotifierProvider } from '../../store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../store/sources_repository.ts';
import { sourceOf } from '../../testing/source_of.ts';
import { type AddonsWorld, createAddonsWorld } from '../testing/addons_world.ts';
import { stremioCatalogItemsProvider, stremioHomeCatalogsProvider } from './home_catalogs.ts';

let world: AddonsWorld;
let time: FakeTime;

beforeEach(async () => {
  time = new FakeTime();
  world = await createAddonsWorld(time.overrides);
  const repository = world.providers.read(sourcesRepositoryProvider);
  const addon = (id: string, baseUrl: string, isActive = true) =>
    repository.upsertSource(sourceOf(id, { type: 'stremio', isActive, configValues: { baseUrl } }));
  await addon('broken', world.addons.pageUrl);
  await addon('off', world.addons.oldUrl, false);
  await addon('evening', world.addons.url);
  await repository.upsertSource(sourceOf('panel'));
});
afterEach(() => world.end());

/**
 * The repository only writes the change; the list has to be reloaded before the providers follow
 * it.
 */
async function switchAddon(sourceId: string, isActive: boolean): Promise<void> {
  await world.providers.read(sourcesRepositoryProvider).setSourceActive(sourceId, isActive);
  await world.providers.read(sourcesNotifierProvider.notifier).reloadList();
}

test('the home screen has a row for each catalogue of the addons that answer', async () => {
  const rows = await world.providers.read(stremioHomeCatalogsProvider.future);
  expect(rows).toEqual([
    {
      sourceId: 'evening',
      sourceName: 'evening',
      catalog: { type: 'movie', id: 'tonight', name: 'Tonight' },
    },
    { sourceId: 'evening', sourceName: 'evening', catalog: { type: 'series', id: 'shows' } },
  ]);
});

// An unknown source has no settings and ends in an empty list before any client is made. An
// unknown catalogue of a known addon ends empty as well, not in an error.
test.each([
  ['evening', 'tonight', 4],
  ['evening', 'gone', 0],
  ['unknown', 'tonight', 0],
])('the row of %s and %s has %i titles', async (sourceId, catalogId, count) => {
  const key = { sourceId, catalogType: 'movie', catalogId };
  expect(await world.providers.read(stremioCatalogItemsProvider(key).future)).toHaveLength(count);
});

test('the rows stay while a source is indexed, and follow when an addon is switched off', async () => {
  // Records each settled notification, so an extra 2 between the 2 and the 0 would show that
  // indexing had disturbed the rows.
  const seen: (number | undefined)[] = [];
  world.providers.listen(stremioHomeCatalogsProvider, ({ isLoading, value }) => {
    if (!isLoading) seen.push(value?.length);
  });
  await expect.poll(() => seen).toEqual([2]);
  const repository = world.providers.read(sourcesRepositoryProvider);
  const sources = world.providers.read(sourcesNotifierProvider.notifier);
  const read = sourceOf('evening', { lastIndexMovieCount: 7 });
  await repository.updateRuntimeState('evening', () => read);
  await sources.reloadList();
  await switchAddon('evening', false);
  await expect.poll(() => seen).toEqual([2, 0]);
});

test('the rows of an addon that is silent at first come by themselves, and nothing moves until then', async () => {
  const { server } = world.addons;
  // Cuts off every path of this addon, its manifest and its catalogues alike, until `reach` is
  // called.
  const reach = server.disturb(/^.evening/, { hangUp: true });
  const seen: unknown[] = [];
  world.providers.listen(stremioHomeCatalogsProvider, (rows) => seen.push(rows.value?.length));
  // The broken one waits as well.
  await expect.poll(() => time.delaysMs).toEqual([15_000, 15_000]);
  // The second failure doubles the pause, from 15 to 30 seconds, for both addons.
  await time.pass(15_000);
  await expect.poll(() => time.delaysMs).toEqual([30_000, 30_000]);
  // Two requests are the first one and one retry. `seen` holds a single 0, so failing again did
  // not notify the listeners.
  expect([server.requestsTo('/evening/manifest.json').length, seen]).toEqual([2, [0]]);

  reach();
  // Set before time moves on: the manifest gets through while the titles of one catalogue still
  // fail, so the rows appear before their titles.
  const lost = server.disturb('/evening/catalog/movie/tonight.json', { hangUp: true });
  await time.pass(30_000);
  await expect.poll(() => seen.at(-1)).toBe(2);
  const tonight = stremioCatalogItemsProvider({
    sourceId: 'evening',
    catalogType: 'movie',
    catalogId: 'tonight',
  });
  const titles = () => world.providers.read(tonight).value?.length;
  world.providers.listen(tonight, () => undefined);
  await expect.poll(titles).toBe(0);
  lost();
  // The titles count their own failures, so their first pause is 15 seconds although the manifest
  // had already reached 30.
  await time.pass(15_000);
  await expect.poll(titles).toBe(4);
});

test('an addon that says nothing keeps nobody from the rows of the others for long', async () => {
  // The delay of 60 seconds far outlasts the 3 seconds that the rows wait for a late addon.
  world.addons.server.disturb('/page/manifest.json', { delayMs: 60_000 });
  const rows = () => world.providers.read(stremioHomeCatalogsProvider).value?.length;
  world.providers.listen(stremioHomeCatalogsProvider, () => undefined);
  // Only the patience timer is left: the silent addon has not failed yet, so no retry is planned.
  await expect.poll(() => time.delaysMs).toEqual([3000]);
  await time.pass(3000);
  await expect.poll(rows).toBe(2);
});

test('an addon that fails is asked no more once it is switched off, and at once when it is on again', async () => {
  world.providers.listen(stremioHomeCatalogsProvider, () => undefined);
  // The number is the total of requests so far. The addon is already active in the first round, so
  // switching it on adds none; the second round adds exactly one.
  for (const requests of [1, 2]) {
    await switchAddon('broken', true);
    await expect.poll(() => time.delaysMs).toEqual([15_000]);
    expect(world.addons.server.requestsTo('/page/manifest.json')).toHaveLength(requests);
    await switchAddon('broken', false);
    // Switching off also removes the waiting retry, not just the rows.
    await expect.poll(() => time.delaysMs).toEqual([]);
  }
});
