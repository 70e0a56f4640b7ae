/*
 * Checks both suggestion providers against a live world with real channel searches. Each test
 * begins with a fresh world of seven news channels and ends it afterwards, so channels added or
 * calls replaced in one test do not reach another. Titles play no part in the expected lists,
 * which hold channels alone.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { createLiveWorld, type LiveWorld } from '../../live/testing/live_world.ts';
import type { AsyncProvider } from '../../platform/providers/providers.ts';
import type { SearchResultItem } from './search_result_item.ts';
import { liveChannelResultsProvider, searchSuggestionsProvider } from './search_results.ts';

let world: LiveWorld;
beforeEach(async () => {
  world = await createLiveWorld();
  // Seven channels are one more than the live page suggests, so its limit shows. The first has a
  // source name with blanks around it, to be trimmed.
  await world.index(
    's1',
    ['A', 'B', 'C', 'D', 'E', 'F', 'G'].map((letter) => ({
      name: `News ${letter}`,
      groupName: 'World',
      sourceName: letter === 'A' ? ' Mine ' : undefined,
    })),
  );
});
afterEach(() => world.end());

const found = (results: AsyncProvider<readonly SearchResultItem[]>) =>
  world.providers.read(results.future);

// " n " is one letter once trimmed and too short to search. " NEWS " matches all seven despite its
// case, cut to two and to six.
test.each([
  [' n ', 0, 0],
  [' NEWS ', 2, 6],
  ['news b', 1, 1],
  ['sport', 0, 0],
])('"%s" suggests %i channels among all, %i on the live page', async (text, amongAll, onLive) => {
  expect(await found(searchSuggestionsProvider(text))).toHaveLength(amongAll);
  expect(await found(liveChannelResultsProvider(text))).toHaveLength(onLive);
});

test('a channel says its group, and its source when that is known', async () => {
  expect(await found(searchSuggestionsProvider('news'))).toMatchObject([
    { title: 'News A', subtitle: 'World · Mine', kind: 'live' },
    { title: 'News B', subtitle: 'World' },
  ]);
});

test('channels are called as on every page', async () => {
  // The two Sky One channels would share a name without their quality, so they keep it; Skyline
  // stands alone and loses its mark. The country goes from all three.
  const names = ['[UK] Sky One FHD', '[UK] Sky One HD', '[UK] Skyline ᴴᴰ'];
  await world.index(
    's2',
    names.map((name) => ({ name, groupName: 'UK' })),
  );
  const titles = (await found(liveChannelResultsProvider('sky'))).map(({ title }) => title);
  expect(titles.toSorted()).toEqual(['Sky One FHD', 'Sky One HD', 'Skyline']);
});

test('a search that fails only leaves its channels out', async () => {
  const catalog = world.providers.read(liveCatalogDbProvider);
  // The failure lies in the catalog below both providers, so the rejection travels the same way as
  // a real one.
  vi.spyOn(catalog, 'search').mockRejectedValue(new Error('The disk is full'));
  expect(await found(searchSuggestionsProvider('news'))).toEqual([]);
});
