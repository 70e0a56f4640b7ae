/*
 * Checks how the live channels of a source are fetched: the id leads to a stored source, its type
 * to an adapter, and the adapter gets the source's config and request options. The adapter list is
 * replaced by a recording adapter and a Stremio stub, so no playlist is read and the arguments
 * collect in `asked`. Before each test a new world is filled with the same sources. The last test
 * exercises the batching helper by itself.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { override, overrideValue, provider } from '../../platform/providers/providers.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { demoModeProvider } from '../store/demo_source.ts';
import { sourcesRepositoryProvider } from '../store/sources_repository.ts';
import { sourceOf } from '../testing/source_of.ts';
import { createSourcesWorld, type SourcesWorld } from '../testing/sources_world.ts';
import { Batches } from './batches.ts';
import { IndexableSourceAdapter, type SourceLiveCatalog } from './source_adapter.ts';
import { sourceAdapterListProvider } from './source_adapters.ts';
import { m3uDescriptor, stremioDescriptor } from './source_kind_descriptor.ts';
import { sourceLiveCatalogProvider } from './source_live_catalog.ts';
import type { SourceRequestOptions } from './source_request_options.ts';

/**
 * Filled by the adapter below and shared by the tests, so it is emptied before each one.
 */
const asked: [SourceConfig, SourceRequestOptions][] = [];

/** Reads nothing and remembers what it was asked. */
class QuietAdapter extends IndexableSourceAdapter {
  readonly descriptor = m3uDescriptor;
  async validate() {
    return { ok: true };
  }
  async fetchLiveCatalog(
    config: SourceConfig,
    options: SourceRequestOptions,
  ): Promise<SourceLiveCatalog> {
    asked.push([config, options]);
    return { channels: [] };
  }
  async catchupUrl() {
    return undefined;
  }
}

/**
 * Has the shape of an adapter but doesn't extend `IndexableSourceAdapter`, so the `instanceof`
 * check refuses it. The 'addon' case depends on that.
 */
const stremio = { descriptor: stremioDescriptor, validate: async () => ({ ok: true }) };
/**
 * The callback uses `world`, which has no value yet when this line runs, so the list must not be
 * built before `beforeEach` has assigned it.
 */
const adapters = override(
  sourceAdapterListProvider,
  provider(() => [new QuietAdapter(world.host), stremio]),
);

let world: SourcesWorld;

beforeEach(async () => {
  asked.length = 0;
  world = await createSourcesWorld([adapters]);
  const sources = world.providers.read(sourcesRepositoryProvider);
  await sources.upsertSource(
    sourceOf('s1', { name: 'Home', type: 'm3u', configValues: { m3uUrl: 'http://h.test/l' } }),
  );
  await sources.upsertSource(sourceOf('addon', { type: 'stremio' }));
  await sources.upsertSource(sourceOf('odd', { type: 'odd' }));
  await sources.upsertSource(sourceOf('gone', { type: 'm3u' }));
  await sources.deleteSource('gone');
});

afterEach(() => world.end());

test('the channels of a source are asked for in its name, as the settings say', async () => {
  const { userAgent } = await world.providers.read(appSettingsProvider.future);
  await world.providers.read(sourceLiveCatalogProvider('s1').future);
  expect(asked).toEqual([
    [
      { m3uUrl: 'http://h.test/l' },
      { userAgent, timeoutMs: 15_000, sourceId: 's1', sourceName: 'Home' },
    ],
  ]);
});

// 'addon' has an adapter without a live catalogue, 'odd' has no adapter at all, and both end in
// the same code. 'demo_live' isn't found because demo mode isn't switched on here.
test.each([
  ['addon', 'SOURCE_TYPE_UNSUPPORTED'],
  ['odd', 'SOURCE_TYPE_UNSUPPORTED'],
  ['gone', 'SOURCE_NOT_FOUND'],
  ['demo_live', 'SOURCE_NOT_FOUND'],
])('the source %s has no channels: %s', async (id, message) => {
  const channels = world.providers.read(sourceLiveCatalogProvider(id).future);
  await expect(channels).rejects.toThrow(message);
});

test('the demo has a source of its own', async () => {
  const demo = await createSourcesWorld([adapters, overrideValue(demoModeProvider, true)]);
  await demo.providers.read(sourceLiveCatalogProvider('demo_live').future);
  expect(asked).toMatchObject([[{ m3uUrl: '' }, { sourceId: 'demo_live', sourceName: 'Demo' }]]);
  await demo.end();
});

test('items are handed on in lists of 500, each taken before the next', async () => {
  const events: string[] = [];
  const batches = new Batches<number>(async (items) => {
    events.push(`${items.length}`);
    await Promise.resolve();
    events.push('taken');
  });
  // Ending with nothing collected must hand on nothing: no '0' appears among the events.
  await batches.end();
  await batches.add(Array.from({ length: 1234 }, (_, index) => index));
  await batches.end();
  // 1234 items give two full lists and a rest of 234. A 'taken' between the sizes shows that the
  // next list waits for the receiver's promise.
  expect(events).toEqual(['500', 'taken', '500', 'taken', '234', 'taken']);
});
