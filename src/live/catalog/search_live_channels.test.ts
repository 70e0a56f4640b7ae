/*
 * Runs searches from typed text to ordered channels against a test database that is filled once.
 * The station table gives groups and names; the setup multiplies them into versions and adds
 * headings, filler and spare copies. Each search then asks as a screen would, with all these
 * groups visible. The tests only read, so they can share one catalog in any order.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import {
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { LiveCatalogDb } from './live_catalog_db.ts';
import { searchLiveChannels } from './search_live_channels.ts';
import { channelOf, groupOf, replaceBy } from './testing/channels.ts';

/** As panels order them: a few other countries first, and spare copies at the end. */
const STATIONS = {
  '┃AF┃ AFRIQUE': ['┃AF┃ CANAL+ SPORT 1', '┃AF┃ CANAL+ ACTION'],
  '┃DE┃ GERMANY SPORT': ['┃DE┃ SPORT1', '┃DE┃ EUROSPORT 1'],
  '┃FR┃ FRANCE SPORT & CANAL+': [
    '┃FR┃ 13ÈME RUE',
    '┃FR┃ BEIN SPORTS 3',
    '┃FR┃ CANAL+',
    '┃FR┃ CANAL+ CINÉMA(S)',
    '┃FR┃ CANAL+ SPORT',
    '┃FR┃ CANAL+ SPORT 360',
    "┃FR┃ L'ÉQUIPE",
    '┃FR┃ FRANCE 3',
    '┃FR┃ FRANCE 3 ALSACE',
    '┃FR┃ FRANCEINFO',
    '┃FR┃ TF1',
    '┃FR┃ TF1 SÉRIES FILMS',
  ],
};
/**
 * The search drops channels whose group isn't among these, so a group that is filled below must be
 * listed here too.
 */
const GROUPS = [...Object.keys(STATIONS), '┃FR┃ FRANCE 24/7', '┃FR┃ 4K / BACKUP'];

let world: SourceDatabaseWorld;
let catalog: LiveCatalogDb;
beforeAll(async () => {
  world = await createSourceDatabaseWorld();
  catalog = new LiveCatalogDb(world.access);
  const ofForms = (names: readonly string[], forms: readonly string[]): string[] =>
    names.flatMap((name) => forms.map((form) => `${name} ${form}`));
  // This order becomes the channel numbers: 16 names in three forms and 3 headings take 1 to 51,
  // the filler 52 to 351, and the spare copies 352 to 399. The slice takes "┃DE┃ " off a heading.
  const channels = [
    ...Object.entries(STATIONS).flatMap(([groupName, names]) =>
      [`##### ${groupName.slice(5)} #####`, ...ofForms(names, ['FHD', 'HD', 'HEVC'])].map(
        (name) => ({ name, groupName }),
      ),
    ),
    // More than a search finds, and all of "France".
    ...Array.from({ length: 300 }, (_, index) => ({
      name: `FR 24/7: ${index} 3`,
      groupName: '┃FR┃ FRANCE 24/7',
    })),
    ...ofForms(Object.values(STATIONS).flat(), ['4K ᴴᴰ', 'FHD BACKUP', 'LQ']).map((name) => ({
      name,
      groupName: '┃FR┃ 4K / BACKUP',
    })),
  ];
  await replaceBy(
    catalog,
    channels.map(({ name, groupName }, index) =>
      channelOf(name, { groupName, channelNumber: index + 1 }),
    ),
  );
});
afterAll(() => world.end());

const find = (text: string): Promise<readonly LiveChannel[]> =>
  searchLiveChannels(catalog, text, {
    sourceIds: ['s1'],
    groups: GROUPS.map((name) => groupOf(name)),
    groupSources: new Map(GROUPS.map((name) => [name, ['s1']])),
    includeAdult: false,
  });

// Spaces needn't match: "tf 1" is read as "tf" and "1", which are joined to "tf1", the plain name
// of the channel.
test.each([
  ['tf1', '┃FR┃ TF1'],
  ['tf 1', '┃FR┃ TF1'],
  ['france 3', '┃FR┃ FRANCE 3'],
  ['france3', '┃FR┃ FRANCE 3'],
  ['france info', '┃FR┃ FRANCEINFO'],
  ['canal+', '┃FR┃ CANAL+'],
  ['canal+ sport', '┃FR┃ CANAL+ SPORT'],
  ['canal+ cinema', '┃FR┃ CANAL+ CINÉMA(S)'],
  ['lequipe', "┃FR┃ L'ÉQUIPE"],
  ['13eme rue', '┃FR┃ 13ÈME RUE'],
  ['sport 1', '┃DE┃ SPORT1'],
])('who types "%s" finds all versions of %s first', async (text, name) => {
  const found = await find(text);
  // No version is typed above, so channel numbers set the expected order: three from the station's
  // own group, then its three spare copies.
  const versions = ['FHD', 'HD', 'HEVC', '4K ᴴᴰ', 'FHD BACKUP', 'LQ'];
  expect(found.slice(0, 6).map((channel) => channel.name)).toEqual(
    versions.map((version) => `${name} ${version}`),
  );
});

test('a version is found by its name, and headings come last', async () => {
  const [first] = await find('france 3 hd');
  expect(first?.name).toBe('┃FR┃ FRANCE 3 HD');
  const found = await find('germany sport');
  // The first heading has to be the last entry, which also rules out a second one.
  expect(found.findIndex(({ name }) => name.startsWith('#'))).toBe(found.length - 1);
});

test('a long text that was pasted finds nothing', async () => {
  // Only the first 200 characters become words, here a single one that begins no name.
  expect(await find('x'.repeat(60_000))).toEqual([]);
});
