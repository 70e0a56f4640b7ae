/*
 * Checks which channels `searchLiveChannels` finds, and above all in what order, against a
 * catalogue in a test database. The first tests share the stations that `beforeAll` stores once,
 * and search them with `find` in source 's1' without any language. The later ones go through
 * `findAbroad`, which stores stations of several countries under 's2' before each search and
 * passes language distances. Each query names just one of the two sources, which keeps the sets
 * apart.
 */
import { afterAll, beforeAll, expect, test } from 'vitest';
import {
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { LiveCatalogDb } from '../catalog/live_catalog_db.ts';
import { channelOf, groupOf, replaceBy } from '../catalog/testing/channels.ts';
import { languageDistance } from './language_distance.ts';
import { searchLiveChannels } from './search_live_channels.ts';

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
 * The last two groups have no stations of their own in `STATIONS`; `beforeAll` fills them.
 */
const GROUPS = [...Object.keys(STATIONS), '┃FR┃ FRANCE 24/7', '┃FR┃ 4K / BACKUP'];

let world: SourceDatabaseWorld;
let catalog: LiveCatalogDb;
beforeAll(async () => {
  world = await createSourceDatabaseWorld();
  catalog = new LiveCatalogDb(world.access);
  // Names are the outer loop, so all forms of one station stand together: A FHD, A HD, A HEVC,
  // then B FHD.
  const ofForms = (names: readonly string[], forms: readonly string[]): string[] =>
    names.flatMap((name) => forms.map((form) => `${name} ${form}`));
  // The order matters, as the channel numbers are taken from it. Each station group starts with a
  // heading: `slice(5)` cuts the country mark, so '┃DE┃ GERMANY SPORT' gives '##### GERMANY SPORT
  // #####'. The 16 stations get three forms in their own group and three more in the backup group,
  // which makes six versions of each.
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
  // Numbers start at 1, which is the heading of the first group; its first station has 2.
  await replaceBy(
    catalog,
    channels.map(({ name, groupName }, index) =>
      channelOf(name, { groupName, channelNumber: index + 1 }),
    ),
  );
});
afterAll(() => world.end());

/**
 * Without `languageDistances` every group is infinitely far, so language can not decide the order
 * here.
 */
const find = (text: string): Promise<readonly LiveChannel[]> =>
  searchLiveChannels(catalog, text, {
    sourceIds: ['s1'],
    groups: GROUPS.map((name) => groupOf(name)),
    groupSources: new Map(GROUPS.map((name) => [name, ['s1']])),
    includeAdult: false,
  });

// Spaces, accents and signs may differ from the stored name. 'sport 1' has to prefer SPORT1 to
// CANAL+ SPORT 1 and EUROSPORT 1, which contain the same text.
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
  const versions = ['FHD', 'HD', 'HEVC', '4K ᴴᴰ', 'FHD BACKUP', 'LQ'];
  // Only the first six are compared, since longer names such as TF1 SÉRIES FILMS may follow. The
  // backup versions must come before those, although they are in another group.
  expect(found.slice(0, 6).map((channel) => channel.name)).toEqual(
    versions.map((version) => `${name} ${version}`),
  );
});

test('a version is found by its name, and headings come last', async () => {
  const [first] = await find('france 3 hd');
  // FRANCE 3 FHD stands before it in the catalogue, so the typed version has to decide.
  expect(first?.name).toBe('┃FR┃ FRANCE 3 HD');
  const found = await find('germany sport');
  // `findIndex` gives the first heading; if that is the last result, no channel comes after a
  // heading.
  expect(found.findIndex(({ name }) => name.startsWith('#'))).toBe(found.length - 1);
});

test('"4k" finds what is in 4K before the rest of a group that is called so', async () => {
  const found = await find('4k');
  const others = found.findIndex(({ name }) => !name.includes('4K'));
  // Each of the 16 stations has one 4K version, so places 0 to 15 are theirs. The FHD BACKUP and
  // LQ versions match only by the name of their group and start at 16.
  expect(others).toBe(Object.values(STATIONS).flat().length);
});

test('a long text that was pasted finds nothing', async () => {
  expect(await find('x'.repeat(60_000))).toEqual([]);
});

/** Where several countries write their stations in their own way. */
const ABROAD = {
  'AR| ARABIC': ['DUBAI TV', 'D SPORT', 'NEWS 24'],
  'BE| BELGIQUE': ['LA TROIS'],
  'NL| NEDERLAND': ['RTL 4', 'RTL Z'],
  'US| USA': ['A&E', 'AMC'],
  'AE| EMIRATES': ['SAMA DUBAI'],
  'DE| DEUTSCHLAND': ['RTLZWEI', 'KABEL EINS', 'PROSIEBEN', 'N-TV', 'TELE 5', 'EUROSPORT 1'],
  'ES| ESPAÑA': ['TELECINCO', 'LA 3', 'LA SEXTA', '24 HORAS', 'GOL PLAY', 'M+ GOLF', 'EUROSPORT 1'],
  'FR| FRANCE': ['CANAL+', 'CANAL+ SPORT', 'SCIENCE & VIE TV', 'EUROSPORT 1', 'GOLF+', 'PLANÈTE+'],
  'IT| ITALIA': ['RAI 1', 'RAI NEWS 24', 'ITALIA 1'],
  'TR| TÜRKIYE': ['NTV', 'KANAL D', 'YILDIZ TV'],
  'UK| UK': [
    'BBC ONE',
    'BBC ONE WALES',
    'BBC FOUR',
    'ITV1',
    'CHANNEL 4',
    'MORE4',
    'E4',
    'ANIMAL PLANET',
  ],
};

async function findAbroad(
  text: string,
  { language = 'en', groups = {} }: { language?: string; groups?: Record<string, string[]> } = {},
): Promise<readonly string[]> {
  // Groups of a test come after those of `ABROAD`, and would replace one of the same name.
  const all: Record<string, string[]> = { ...ABROAD, ...groups };
  const names = Object.keys(all);
  // The first two letters of the group become the prefix, as in 'UK| BBC ONE FHD' and 'UK| BBC ONE
  // 4K'.
  const channels = Object.entries(all).flatMap(([groupName, stations]) =>
    stations.flatMap((station) =>
      ['FHD', '4K'].map((form) =>
        channelOf(`${groupName.slice(0, 2)}| ${station} ${form}`, { groupName, sourceId: 's2' }),
      ),
    ),
  );
  await replaceBy(catalog, channels, 's2');
  const found = await searchLiveChannels(catalog, text, {
    sourceIds: ['s2'],
    groups: names.map((name) => groupOf(name)),
    groupSources: new Map(names.map((name) => [name, ['s2']])),
    includeAdult: false,
    languageDistances: new Map(names.map((name) => [name, languageDistance(name, language)])),
  });
  // Both forms shrink to one name, and the set keeps the place of the better one, so the result
  // ranks stations and not versions.
  return [...new Set(found.map(({ name }) => name.replace(/ (?:FHD|4K)$/, '')))];
}

// Numbers may be typed as digits or words, in the language of the station: 'rtl2' is RTLZWEI and
// 'raiuno' is RAI 1. Whole words win over beginnings, so 'gol' is GOL PLAY and not GOLF+. All of
// these run with the language 'en', also where the station is from elsewhere.
test.each([
  ['bbc 1', 'UK| BBC ONE'],
  ['bbc1', 'UK| BBC ONE'],
  ['bbc 1 hd', 'UK| BBC ONE'],
  ['bbc 1 uk', 'UK| BBC ONE'],
  ['bbc 4', 'UK| BBC FOUR'],
  ['itv one', 'UK| ITV1'],
  ['channel fo', 'UK| CHANNEL 4'],
  ['e 4', 'UK| E4'],
  ['rtl2', 'DE| RTLZWEI'],
  ['rtl 2', 'DE| RTLZWEI'],
  ['kabel 1', 'DE| KABEL EINS'],
  ['pro7', 'DE| PROSIEBEN'],
  ['raiuno', 'IT| RAI 1'],
  ['rainews24', 'IT| RAI NEWS 24'],
  ['24h', 'ES| 24 HORAS'],
  ['lasex', 'ES| LA SEXTA'],
  ['kanald', 'TR| KANAL D'],
  ['rtlz', 'NL| RTL Z'],
  ['ae', 'US| A&E'],
  ['yıldız', 'TR| YILDIZ TV'],
  ['gol', 'ES| GOL PLAY'],
  ['canal plus', 'FR| CANAL+'],
  ['canalplus', 'FR| CANAL+'],
  ['canal plus sport', 'FR| CANAL+ SPORT'],
  ['science et vie', 'FR| SCIENCE & VIE TV'],
])('"%s" is %s, however its source spells it', async (text, name) => {
  const [first] = await findAbroad(text);
  expect(first).toBe(name);
});

// The language decides between stations that fit equally well, as with 'eurosport 1'. It gives way
// to a country that was typed ('eurosport 1 de') and to a closer name: 'la trois' stays Belgian
// for a Spanish viewer, who has LA 3.
test.each([
  ['eurosport 1', 'es', 'ES| EUROSPORT 1'],
  ['eurosport 1', 'fr', 'FR| EUROSPORT 1'],
  ['eurosport 1 de', 'fr', 'DE| EUROSPORT 1'],
  ['tele 5', 'es', 'ES| TELECINCO'],
  ['tele 5', 'de', 'DE| TELE 5'],
  ['tele 5', 'en', 'DE| TELE 5'],
  ['ntv', 'de', 'DE| N-TV'],
  ['ntv', 'tr', 'TR| NTV'],
  ['la trois', 'es', 'BE| LA TROIS'],
  ['planet', 'fr', 'FR| PLANÈTE+'],
  ['planet', 'en', 'UK| ANIMAL PLANET'],
])('"%s" in the language "%s" is %s', async (text, language, name) => {
  const [first] = await findAbroad(text, { language });
  expect(first).toBe(name);
});

test('what nobody is called finds nothing like it', async () => {
  // The group 'AR| ARABIC' comes close to the text, but being close is not enough.
  expect(await findAbroad('ard')).toEqual([]);
});

test('a channel from home is among the first however many others are called so', async () => {
  // In two forms these are 300 channels, enough to fill the first search. The station from the UK
  // is then found by the second one, which asks only for groups with a finite distance. It must
  // also win although its name does not begin with the text.
  const others = Array.from({ length: 150 }, (_, index) => `EUROSPORT 1 ${index}`);
  const groups = { 'AL| SHQIPËRIA': others, 'UK| SPORT AND MORE': ['THE OTHER EUROSPORT'] };
  const [first] = await findAbroad('eurosport', { groups });
  expect(first).toBe('UK| THE OTHER EUROSPORT');
});

test('names come before a large group that is called so, in every script', async () => {
  // These match only through their group 'RU| КИНО', while the 60 others have the word in their
  // own names. The text is typed in small letters, so upper and lower case must be equal in
  // Cyrillic too.
  const films = Array.from({ length: 150 }, (_, index) => `Канал ${index}`);
  const named = Array.from({ length: 60 }, (_, index) => `Наше Кино ${index}`);
  const found = await findAbroad('кино', { groups: { 'RU| КИНО': films, 'RU| ВСЕ': named } });
  expect(found.slice(0, 60).every((name) => name.includes('Кино'))).toBe(true);
});
