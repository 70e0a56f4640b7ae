import { afterEach, beforeEach, expect, test } from 'vitest';
import { sourcesNotifierProvider } from '../../store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../store/sources_repository.ts';
import { sourceOf } from '../../testing/source_of.ts';
import { type AddonsWorld, createAddonsWorld } from '../testing/addons_world.ts';
import { stremioCatalogItemsProvider, stremioHomeCatalogsProvider } from './home_catalogs.ts';

let world: AddonsWorld;

beforeEach(async () => {
  world = await createAddonsWorld();
  const repository = world.providers.read(sourcesRepositoryProvider);
  const addon = (id: string, baseUrl: string, isActive = true) =>
    repository.upsertSource(sourceOf(id, { type: 'stremio', isActive, configValues: { baseUrl } }));
  await addon('broken', world.addons.pageUrl);
  await addon('off', world.addons.oldUrl, false);
  await addon('evening', world.addons.url);
  await repository.upsertSource(sourceOf('panel'));
});
afterEach(() => world.end());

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

test.each([
  ['evening', 'tonight', 4],
  ['evening', 'gone', 0],
  ['unknown', 'tonight', 0],
])('the row of %s and %s has %i titles', async (sourceId, catalogId, count) => {
  const key = { sourceId, catalogType: 'movie', catalogId };
  expect(await world.providers.read(stremioCatalogItemsProvider(key).future)).toHaveLength(count);
});

test('the rows stay while a source is indexed, and follow when an addon is switched off', async () => {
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
  await repository.setSourceActive('evening', false);
  await sources.reloadList();
  await expect.poll(() => seen).toEqual([2, 0]);
});
