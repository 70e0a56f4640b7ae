/*
 * Runs XtreamCatalogReader against a test panel and checks what reaches the write callback and how
 * many items are counted as skipped. Each test gets a new panel and reader, fills the panel's
 * lists and then starts reading, because the reader asks for a list no sooner than that. Films and
 * series pass through readTitles, which gathers both in one array.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { Address } from '../../platform/address/address.ts';
import { createPanelWorld, type PanelWorld } from './testing/panel_world.ts';
import { XtreamCatalogReader } from './xtream_catalog_reader.ts';

let world: PanelWorld;
let reader: XtreamCatalogReader;

beforeEach(async () => {
  world = await createPanelWorld();
  const options = { userAgent: 'Evening/1', timeoutMs: 3_000, sourceId: 's1' };
  // The reader remembers category names and whether the panel has answered, so one shared by
  // several tests would carry old answers over.
  reader = new XtreamCatalogReader(world.host, world.panel.config, options);
});
afterEach(() => world.end());

async function readTitles(): Promise<{ entries: unknown[]; skipped: number }> {
  const entries: unknown[] = [];
  const write = async (items: readonly unknown[]): Promise<void> => void entries.push(...items);
  // The films are read to their end before the series begin, so they come first in entries.
  const skipped = (await reader.readFilms(write)) + (await reader.readSeries(write));
  return { entries, skipped };
}

test('channels come in lists of 500', async () => {
  // The first two of 1,236 names are blank and stand for no channel. The other 1,234 fill two
  // lists of 500 and leave 234 for the last.
  world.panel.lists['get_live_streams'] = Array.from({ length: 1236 }, (_, index) => ({
    stream_id: index,
    name: index < 2 ? ' ' : `Channel ${index}`,
  }));
  const lengths: number[] = [];
  const skipped = await reader.readChannels(async (items) => void lengths.push(items.length));
  expect([lengths, skipped]).toEqual([[500, 500, 234], 2]);
});

test('films and series become entries of the search index; what has no title is counted', async () => {
  const { lists, server } = world.panel;
  // The id is text here and the number 3 in the film, yet both must meet. The "VF" in this name is
  // what makes the film French.
  lists['get_vod_categories'] = [{ category_id: '3', category_name: 'FILMS VF' }];
  lists['get_vod_streams'] = [
    {
      stream_id: '5',
      name: 'Grey Point (2021) UHD',
      category_id: 3,
      container_extension: '.M3U8',
      tmdb: 'TT0123',
    },
    { stream_id: 6, name: '***' },
  ];
  lists['get_series'] = [
    { series_id: 9, name: 'Salt-Road', releaseDate: '1999-05-01', tmdb: 77, cover: 'c.png' },
    { name: 'No id' },
  ];
  const { entries, skipped } = await readTitles();
  // One film has a name of stars alone, and one series has no id.
  expect(skipped).toBe(2);
  expect(entries).toMatchObject([
    {
      id: 'xtream_movie_s1_5',
      normalizedTitle: 'grey point',
      imdbId: 'tt0123',
      streamId: 5,
      streamUrl: Address.parse(`${server.origin}/movie/anna/lamp/5.m3u8`),
      protocol: 'hlsManifest',
      qualityHint: '4K',
      groupTitle: 'FILMS VF',
      releaseYear: 2021,
      languageCodes: new Set(['fr']),
    },
    {
      id: 'xtream_series_s1_9',
      searchTextNormalized: 'salt road saltroad',
      tmdbId: '77',
      seriesId: 9,
      protocol: 'unknown',
      qualityHint: 'Series',
      releaseYear: 1999,
      posterUrl: 'c.png',
    },
  ]);
});

test('titles are indexed without their groups when those can not be read', async () => {
  // A page instead of a list makes the reader go on with no category names, so the film stays and
  // just lacks its groupTitle.
  world.panel.lists['get_vod_categories'] = '<html>';
  const { entries } = await readTitles();
  expect([entries[0], entries.at(-1)]).toMatchObject([
    { mediaKind: 'movie', groupTitle: undefined },
    { seriesId: 901 },
  ]);
});
