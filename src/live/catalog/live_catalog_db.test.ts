/*
 * Runs the live catalogue against a real SQLite file, with a new world of databases for each test.
 * Most cases write a source's whole list through "replaceBy" or "replaceSourceChannels", then read
 * it back by search, by id, by group or as bare row counts. Others damage the file with plain SQL
 * first, to see what the next opening or run makes of it. The word index is kept in step with its
 * table by triggers, so many tests end by checking that both still agree.
 */
import { stat } from 'node:fs/promises';
import { join } from 'node:path';
import { afterEach, beforeEach, expect, test } from 'vitest';
import { discardStagedRows } from '../../core/storage/source_database/source_rows.ts';
import {
  checkIndex,
  countRows,
  createSourceDatabaseWorld,
  type SourceDatabaseWorld,
} from '../../core/storage/source_database/testing/source_database_world.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { searchLiveChannels } from '../groups/search_live_channels.ts';
import { LiveCatalogDb, type LiveChannelQuery } from './live_catalog_db.ts';
import { channelOf, channelsOf, groupOf, replaceBy } from './testing/channels.ts';

const FILE = 'orvy_live_catalog.db';
const INDEX = 'live_channels_fts';
const TRIGGERS = `sqlite_master WHERE type = 'trigger'`;

let world: SourceDatabaseWorld;
let catalog: LiveCatalogDb;
beforeEach(async () => {
  world = await createSourceDatabaseWorld();
  catalog = new LiveCatalogDb(world.access);
});
afterEach(() => world.end());

/**
 * Searches both sources, but only the group "All" and nothing for adults, unless the query says
 * otherwise. A channel of another group is not found without its own "groupKeys".
 */
const find = async (text: string, query: Partial<LiveChannelQuery> = {}): Promise<string[]> => {
  const all = { sourceIds: ['s1', 's2'], groupKeys: new Set(['All']), includeAdult: false };
  const found = await catalog.search({ text, ...all, ...query });
  return found.map(({ name }) => name);
};

test('readers see the old channels until the new ones take their place at once', async () => {
  await replaceBy(catalog, channelsOf(1200, 'old'));
  // A second catalogue over the same files, so that one writes while the other reads.
  const job = new LiveCatalogDb(world.access);
  await job.replaceSourceChannels(async (write) => {
    const channels = channelsOf(1000, 'new');
    await write(channels.slice(0, 700));
    // 700 new rows are written by now, but neither the count nor a search may show them before the
    // run ends.
    expect(await catalog.countBySources(['s1'])).toBe(1200);
    expect(await find('new')).toEqual([]);
    // What others write meanwhile reaches the index too.
    const database = await catalog.open();
    expect(await countRows(database, TRIGGERS)).toBe(3);
    // An empty batch in the middle neither ends the run nor makes it an empty one.
    await write([]);
    await write(channels.slice(700));
  }, 's1');

  expect(await catalog.countBySources(['s1'])).toBe(1000);
  // Counts the bare table, whatever source a row belongs to: old rows or staged ones left behind
  // would make it more than 700 + 300.
  expect(await countRows(await catalog.open(), 'live_channels')).toBe(1000);
  expect(await catalog.channelsByIds(['s1:new 0', 's1:old 0'])).toMatchObject([{ name: 'new 0' }]);
  expect(await find('old')).toEqual([]);
  expect(await find('new 999')).toEqual(['new 999']);
  await checkIndex(catalog, INDEX);

  const emptyRun = replaceBy(job, []);
  const refusal = await emptyRun.catch((error: unknown) => error);
  expect(String(refusal)).toBe(
    'EmptyLiveIndexReplaceException: refused to replace 1000 existing channels of source "s1" with an empty live index.',
  );
  expect(await catalog.countBySources(['s1'])).toBe(1000);
  // With no channels there is nothing to lose, so the same empty run is accepted for this source.
  await replaceBy(job, [], 'without channels');
});

test('what has not changed is not written', async () => {
  const channels = channelsOf(3000, 'old');
  await replaceBy(catalog, channels);
  const database = await catalog.open();
  // From here on any write to the table aborts, so the same list can pass only if no row is
  // touched.
  for (const event of ['INSERT', 'UPDATE', 'DELETE']) {
    await database.execute(`CREATE TRIGGER stop_${event} BEFORE ${event} ON live_channels
      BEGIN SELECT RAISE(ABORT, 'written'); END`);
  }
  await replaceBy(catalog, channels);
  // The counterpart: one channel less needs a write, which shows that the triggers do fire.
  await expect(replaceBy(catalog, channels.slice(1))).rejects.toThrow('written');
});

test('channels keep the order of their list, also those that are new before known ones', async () => {
  // All channels share the number 1, so it can't order them, and only their place in the list is
  // left to do so.
  const listed = async (...names: string[]): Promise<void> => {
    const channels = names.map((name) => channelOf(name, { channelNumber: 1 }));
    await replaceBy(catalog, channels);
    const [inGroup, numbered] = await Promise.all([
      catalog.channelsAsListed('s1', 'All', 9),
      catalog.channelsByNumber(1, ['s1']),
    ]);
    expect(inGroup.map(({ name }) => name)).toEqual(names);
    expect(numbered.map(({ name }) => name)).toEqual(names);
  };
  await listed('TF1 SD', 'TF1 4K');
  // "TF1 FHD" is new but comes first, so an order by time of insertion would put it last. The next
  // list also turns known channels round and drops one.
  await listed('TF1 FHD', 'TF1 SD', 'TF1 4K');
  await listed('TF1 4K', 'TF1 SD', 'TF1 HEVC');
  await checkIndex(catalog, INDEX);
});

test('two sources can be read at once, but not be deleted meanwhile', async () => {
  const channels = channelsOf(3, 'old');
  await Promise.all([
    replaceBy(catalog, channels),
    replaceBy(catalog, channelsOf(3, 'b', 's2'), 's2'),
  ]);
  expect(await catalog.countBySources(['s1', 's2'])).toBe(6);
  // The source is deleted after its channels were handed over but before they take their place. If
  // the run went on, it would bring back what was just deleted.
  const reading = catalog.replaceSourceChannels(async (write) => {
    await write(channels);
    await catalog.deleteSourceChannels('s1');
  }, 's1');
  await expect(reading).rejects.toThrow('deleted');
  expect(await catalog.hasIndexed('s1')).toBe(false);
});

test('a writer that fails leaves the old channels and nothing of its own', async () => {
  await replaceBy(catalog, channelsOf(3, 'old'));
  // 600 channels are handed over before the failure, so there is something to clear away; the bare
  // count of 3 below would show any that stayed.
  const failing = catalog.replaceSourceChannels(async (write) => {
    await write(channelsOf(600, 'new'));
    throw new Error('the panel hung up');
  }, 's1');
  await expect(failing).rejects.toThrow('the panel hung up');
  expect(await countRows(await catalog.open(), 'live_channels')).toBe(3);
  expect(await find('old 1')).toEqual(['old 1']);
  await checkIndex(catalog, INDEX);
});

test('a run that fails still makes words searchable when they were not', async () => {
  await replaceBy(catalog, channelsOf(3, 'old'));
  // Closing after the drop makes the next use open a file that has channels but no index.
  await (await catalog.open()).execute(`DROP TABLE ${INDEX}`);
  await catalog.close();
  // The run is refused because three channels exist, yet the index has to be ready afterwards:
  // mending it must not depend on the run's success.
  await expect(replaceBy(catalog, [])).rejects.toThrow('refused');
  expect(catalog.ftsReady).toBe(true);
  await checkIndex(catalog, INDEX);
});

test('a writer that fails says why, also when its file is gone by then', async () => {
  const failing = catalog.replaceSourceChannels(async () => {
    // With the catalogue closed, clearing up after the run may fail too. That second error must
    // not hide the first, which tells what went wrong.
    await catalog.close();
    throw new Error('the panel hung up');
  }, 's1');
  await expect(failing).rejects.toThrow('the panel hung up');
});

test('an index that is built anew in the middle of a run takes each new channel once', async () => {
  const database = await catalog.open();
  await database.execute(`DROP TABLE ${INDEX}`);
  await catalog.close();
  await catalog.replaceSourceChannels(async (write) => {
    await write(channelsOf(3, 'early'));
    // This other run starts and ends between the two batches, and the index is ready after it. The
    // early channels were written before that, the late ones come after it.
    const app = new LiveCatalogDb(world.access);
    await replaceBy(app, channelsOf(3, 'other', 's2'), 's2');
    expect(app.ftsReady).toBe(true);
    await write(channelsOf(3, 'late'));
  }, 's1');
  // 3 early and 3 late make 6; a channel that was indexed twice or not at all would change the sum
  // or fail the check of the index.
  expect([await find('early'), await find('late')].flat()).toHaveLength(6);
  await checkIndex(catalog, INDEX);
});

test('of two channels with one id the later stays', async () => {
  // Both channels get this id within one batch. The words of the first must go as well, or a
  // search would still lead to it.
  const double = { id: 's1:1' };
  await replaceBy(catalog, [channelOf('first', double), channelOf('second', double)]);
  expect([await find('first'), await find('second')]).toEqual([[], ['second']]);
  await checkIndex(catalog, INDEX);
});

test('a deleted source leaves neither channels nor words', async () => {
  await replaceBy(catalog, channelsOf(3, 'one'));
  await replaceBy(catalog, channelsOf(3, 'two', 's2'), 's2');
  // The others lie between its channels then.
  await replaceBy(catalog, channelsOf(6, 'one'));
  await catalog.deleteSourceChannels('s1');
  expect([await catalog.hasChannels(['s1']), await catalog.hasChannels(['s1', 's2'])]).toEqual([
    false,
    true,
  ]);
  await checkIndex(catalog, INDEX);
});

test('channels that are replaced or deleted give their room back to the disk', async () => {
  // The "-wal" file is SQLite's write-ahead log: pages wait there until they are copied into the
  // main file, so its size belongs to the room taken.
  const sizes = async (): Promise<number[]> => {
    const files = [FILE, `${FILE}-wal`].map((name) => stat(join(world.folder, name)));
    return (await Promise.all(files)).map(({ size }) => size);
  };
  await replaceBy(catalog, channelsOf(5000, 'old'));
  const [once = 0] = await sizes();
  await replaceBy(catalog, channelsOf(5000, 'new'));
  const [twice, log] = await sizes();
  // Old and new channels lie side by side during a run. If the room of the old ones weren't given
  // back, the file would stay near twice its size.
  expect(twice).toBeLessThan(once * 1.2);
  expect(log).toBe(0);
  await catalog.deleteSourceChannels('s1');
  const [afterwards] = await sizes();
  expect(afterwards).toBeLessThan(once / 2);
});

test('a source of which only a part could be deleted counts as one that was never read', async () => {
  await replaceBy(catalog, channelsOf(5000, 'old'));
  // The last channel can't be deleted, so the deletion fails after it has begun.
  await (
    await catalog.open()
  ).execute(`CREATE TRIGGER stop BEFORE DELETE ON live_channels WHEN old.name = 'old 4999'
    BEGIN SELECT RAISE(ABORT, 'no room'); END`);
  // Another read of it ends in between.
  await (
    await catalog.open()
  ).execute(`CREATE TRIGGER again BEFORE DELETE ON live_channels WHEN old.name = 'old 0'
    BEGIN INSERT INTO indexed_sources VALUES ('s1'); END`);
  // Fewer than 5000 are left, so the parts deleted before the failure stay deleted. The source
  // must then not count as read, although the second trigger marks it so on the way; otherwise the
  // rest would pass for its whole list.
  await expect(catalog.deleteSourceChannels('s1')).rejects.toThrow('no room');
  expect(await catalog.countBySources(['s1'])).toBeLessThan(5000);
  expect(await catalog.hasChannels(['s1'])).toBe(true);
  expect(await catalog.hasIndexed('s1')).toBe(false);
  await checkIndex(catalog, INDEX);
});

test('a file of the first version keeps its channels, and its next run makes words searchable', async () => {
  // The old table has no columns for numbers or for adult channels, and there is no index beside
  // it.
  await world.leaveFile(FILE, 1, [
    `CREATE TABLE live_channels (id TEXT PRIMARY KEY, source_id TEXT NOT NULL, source_name TEXT,
      name TEXT NOT NULL, group_name TEXT NOT NULL, group_key TEXT NOT NULL,
      search_text TEXT NOT NULL, stream_url TEXT NOT NULL, logo_url TEXT, epg_channel_id TEXT,
      epg_channel_name TEXT, protocol TEXT NOT NULL, last_indexed_at TEXT NOT NULL)`,
    'CREATE INDEX idx_live_source_group ON live_channels(source_id, group_key)',
    `INSERT INTO live_channels VALUES ('s1:1', 's1', NULL, 'Old News', 'All', 'All', 'old news all',
      'http://panel.example/1.ts', NULL, NULL, NULL, 'mpegTs', '2024-01-01T00:00:00.000Z')`,
  ]);
  // "ld new" begins in the middle of a word, so without an index the text is looked for as it
  // stands.
  expect(await find('ld new')).toEqual(['Old News']);
  expect(await catalog.channelsByIds(['s1:1'])).toMatchObject([{ isAdult: false }]);
  expect(catalog.ftsReady).toBe(false);

  // A run of another source is enough: the row of "s1" is not written again, but has to be in the
  // new index too.
  await replaceBy(catalog, [channelOf('Télé 5', { sourceId: 's2' })], 's2');
  expect(catalog.ftsReady).toBe(true);
  expect(await find('tele')).toEqual(['Télé 5']);
  expect(await find('new')).toEqual(['Old News']);
  await checkIndex(catalog, INDEX);
});

/**
 * The first damage lets the row change below without the index hearing of it. The second leaves a
 * plain table under the index's name, which can't be searched by words.
 */
const damages: [string, string[]][] = [
  ['lost a trigger and then its step', [`DROP TRIGGER ${INDEX}_au`]],
  ['can no longer be asked', [`DROP TABLE ${INDEX}`, `CREATE TABLE ${INDEX} (search_text)`]],
];
test.each(damages)('an index that %s is mended at the next opening', async (_, statements) => {
  await replaceBy(catalog, channelsOf(3, 'old'));
  const database = await catalog.open();
  for (const sql of statements) await database.execute(sql);
  // With a damaged index this update itself may fail in a trigger. That is no matter here, as only
  // the next opening is tested.
  await database
    .execute(`UPDATE live_channels SET search_text = 'new name' WHERE id = 's1:old 1'`)
    .catch(() => undefined);
  await catalog.close();

  expect(await find('old 2')).toEqual(['old 2']);
  expect(catalog.ftsReady).toBe(true);
  expect(await countRows(await catalog.open(), TRIGGERS)).toBe(3);
  await checkIndex(catalog, INDEX);
});

/**
 * Writes a row past the catalogue, so that nothing but the table's triggers can bring it into the
 * index.
 */
const insertRow = async (id: string, sourceId: string) =>
  (await catalog.open()).execute(
    `INSERT INTO live_channels (id, source_id, name, group_name, group_key, search_text, stream_url,
      protocol, last_indexed_at) VALUES (?, ?, 'lost', 'All', 'All', 'lost', '', 'mpegTs', '')`,
    [id, sourceId],
  );

test('an index that an earlier version left behind its table does not stop a run', async () => {
  const database = await catalog.open();
  // Without this trigger the row below never gets into the index. The one put back under the same
  // name does nothing, so the set of triggers looks whole while the index lacks a row.
  await database.execute(`DROP TRIGGER ${INDEX}_ai`);
  await insertRow('s1:1', 's1');
  await database.execute(
    `CREATE TRIGGER ${INDEX}_ai AFTER INSERT ON live_channels BEGIN SELECT 1; END`,
  );
  // The new list doesn't have "s1:1", so the run must remove a row whose words the index never
  // had.
  await replaceBy(catalog, channelsOf(3, 'new'));
  expect(await find('new 2')).toEqual(['new 2']);
});

test('what killed runs left goes, also of sources that never run again', async () => {
  await replaceBy(catalog, channelsOf(1, 'new'));
  // Rows under such source ids are what a run has staged. One belongs to a source that no later
  // run would clear up, the other to one that still exists; both must go and the real channel
  // stay.
  await insertRow('1', '__orvy_staging__:source:gone');
  await insertRow('2', '__orvy_staging__:source:s1');
  await discardStagedRows(catalog);
  const rows = await (await catalog.open()).query('SELECT id FROM live_channels');
  expect(rows).toEqual([{ id: 's1:new 0' }]);
  await checkIndex(catalog, INDEX);
});

const names = [
  'Télé 5',
  'TLC',
  'L’Équipe',
  'Or et Argent',
  'हिन्दी समाचार',
  'القناة الأولى',
  '100% Foot',
];
// Case, accents, the kind of apostrophe and the order of words don't matter, and the last word may
// be only begun. Signs beside a word are passed over: "foot+ 100" finds "100% Foot".
test.each([
  ['télé', ['Télé 5']],
  ['TELE 5', ['Télé 5']],
  ["l'équipe", ['L’Équipe']],
  ['Argent OR', ['Or et Argent']],
  ['हिन्दी', ['हिन्दी समाचार']],
  ['الأو القنا', ['القناة الأولى']],
  ['foot+ 100', ['100% Foot']],
  ['%', ['100% Foot', 'L’Équipe', 'Or et Argent', 'TLC', 'Télé 5', 'القناة الأولى', 'हिन्दी समाचार']],
  ['+++', []],
  ['  ', []],
])('a search for "%s" finds %j', async (text, found) => {
  await replaceBy(
    catalog,
    names.map((name) => channelOf(name)),
  );
  // Both sides are sorted, so this tells what is found but not in which order.
  expect((await find(text)).toSorted()).toEqual(found.toSorted());
});

test.each([
  ['ᴄᴀɴᴀʟ ꜱᴘᴏʀᴛ', ['canal sport', 'ꜱᴘᴏʀᴛ', 'cinéma']],
  ['𝐍𝐄𝐖𝐒 𝟐𝟒', ['news 24', '𝐍𝐄𝐖𝐒', 'cinéma']],
  ['CafÃ© TV', ['café', 'cafÃ©', 'cinéma']],
])('"%s" is found by what is shown of it and by what its source writes', async (name, texts) => {
  // The group's name is garbled too: "é" is two bytes in UTF-8, which read one by one give "Ã©".
  // The key "All" keeps the channel within the groups that "find" searches.
  await replaceBy(catalog, [channelOf(name, { groupName: 'CinÃ©ma', groupKey: 'All' })]);
  for (const text of texts) expect(await find(text)).toEqual([name]);
});

test.each([
  ['الجزيرة HD', ['الجزيره', 'الجزيرة', 'hd الجزيره', 'الجَزيـرة']],
  ['أبو ظبي ١', ['ابوظبي', 'أبوظبي', 'ابو ظبي 1']],
  ['ΣΚΑΪ Στόχος', ['σκαι', 'σκάι στοχ', 'ΣΤΟΧΟΣ']],
  ['Звёзды', ['звезды', 'звёзд']],
  ['TVP 3 ŁÓDŹ', ['lodz', 'łódź', 'tvp 3 lo', 'TVP3 Łódź']],
  ['Straße 1', ['straße', 'strasse', 'STRASSE1']],
  ['DIE STRASSE', ['straße', 'strass']],
  ['DR Øst', ['ost', 'øst']],
  ['Æther', ['aether', 'æther']],
  ["L'Œil", ['oeil', 'œil']],
  ['Yıldız', ['yildiz', 'YILDIZ', 'yıldız']],
  ['YILDIZ', ['yildiz', 'yıldız']],
])('"%s" is found however its letters are typed', async (name, texts) => {
  // The second channel must stay out: with one alone, a search that let everything through would
  // pass as well.
  await replaceBy(catalog, [channelOf(name), channelOf('TV')]);
  for (const text of texts) expect(await find(text)).toEqual([name]);
});

test('a name spelled otherwise comes before all that only have it in their group', async () => {
  const group = { groupName: 'القنوات الرياضية', groupKey: 'All' };
  const others = channelsOf(200, 'TV').map((one) => ({ ...one, ...group }));
  // The wanted channel is written last, behind 200 that have the word only in their group, and the
  // text typed ends in another letter than either. So neither order nor exact spelling can put it
  // first.
  await replaceBy(catalog, [...others, channelOf('أبوظبي الرياضية')]);
  expect((await find('الرياضيه'))[0]).toBe('أبوظبي الرياضية');
});

test('until its source is read again, a channel is found as an earlier version indexed it', async () => {
  await replaceBy(catalog, [channelOf('الجزيرة')]);
  // Puts back a text in which the letters are kept as written, not brought to one spelling. A
  // search must try the typed form too, or it would miss such rows.
  await (await catalog.open()).execute(`UPDATE live_channels SET search_text = 'الجزيرة all'`);
  expect(await find('الجزيرة')).toEqual(['الجزيرة']);
});

test('a search stays within groups, and away from what is for adults', async () => {
  await replaceBy(catalog, [
    channelOf('news a', { groupName: 'A' }),
    channelOf('news b', { groupName: 'B' }),
    channelOf('news x', { groupName: 'A', isAdult: true }),
  ]);
  await replaceBy(catalog, [channelOf('news c', { groupName: 'A', sourceId: 's2' })], 's2');
  expect(await find('news', { groupKeys: new Set(['A']) })).toEqual(['news a', 'news c']);
  // No groups means no channels, not a search without limits.
  expect(await find('news', { groupKeys: new Set() })).toEqual([]);

  // Searches as one who sees only these groups. Each has the source's key "A", whatever its own
  // key is, and "groupSources" says from which sources it may take channels: with "s2" alone,
  // "news a" stays out although its group is called "A" too.
  const visible = (groupSources: [string, string[]][], includeAdult = false) =>
    searchLiveChannels(catalog, 'news', {
      sourceIds: ['s1', 's2'],
      groups: groupSources.map(([key]) => groupOf(key, { sourceKey: 'A' })),
      groupSources: new Map(groupSources),
      includeAdult,
    }).then((channels) => channels.map(({ name }) => name));
  expect(await visible([['A', ['s2']]])).toEqual(['news c']);
  expect(await visible([['A of s1', ['s1']]], true)).toEqual(['news a', 'news x']);
});

test('hidden channels leave room for the visible ones, however many groups there are', async () => {
  // If hidden channels were sorted out only after a limited number had been fetched, these 200
  // could use it up before "b news" is reached.
  const hidden = channelsOf(200, 'a news').map((one) => ({ ...one, groupName: 'Hidden' }));
  await replaceBy(catalog, [...hidden, channelOf('b news', { groupName: 'Shown' })]);
  // More keys than the 32,766 values that SQLite by default lets one statement bind, so they can't
  // be passed one by one.
  const otherGroups = Array.from({ length: 40_000 }, (_, index) => `${index}`);
  expect(await find('news', { groupKeys: new Set([...otherGroups, 'Shown']) })).toEqual(['b news']);
});

test('groups are counted under one name, and their channels ordered by number', async () => {
  const sport: Partial<LiveChannel> = { groupKey: '1', groupName: 'sport' };
  await replaceBy(catalog, [
    channelOf('b', { ...sport, channelNumber: 3 }),
    channelOf('c', { ...sport, isAdult: true }),
    channelOf('a', { ...sport, groupName: 'Sport', channelNumber: 1 }),
    channelOf('d', { groupName: '=== VIP ===' }),
    channelOf('e', { groupName: '---' }),
  ]);
  // Two spellings under the key "1" make one group, whose count of 3 includes the adult channel.
  // "=== VIP ===" loses its ornaments, while "---" keeps them, as nothing else would be left.
  expect(await catalog.groups(['s1'])).toEqual([
    { key: '---', name: '---', channelCount: 1, adultChannelCount: 0 },
    { key: '=== VIP ===', name: 'VIP', channelCount: 1, adultChannelCount: 0 },
    { key: '1', name: 'Sport', channelCount: 3, adultChannelCount: 1 },
  ]);
  const channels = await catalog.groupChannels(['s1', 's2'], '1', 8);
  // Numbers 1 and 3 come first, and "c", which has none, goes behind them.
  expect(channels.map(({ name }) => name)).toEqual(['a', 'b', 'c']);
  expect(await catalog.channelsByNumber(3, ['s1'])).toMatchObject([{ name: 'b' }]);
  expect(await catalog.channelsByNumber(3, [])).toEqual([]);
});

test('a heading stands among the channels of its group that begin like it', async () => {
  const shuffled = ['┃ES┃ La 1', 'France 2', 'Canal 1', '▬▬▬ FRANCE ▬▬▬', 'Canal France'];
  await replaceBy(
    catalog,
    shuffled.map((name) => channelOf(name)),
  );
  const channels = await catalog.groupChannels(['s1'], 'All', 8);
  // Ornaments and country don't count for the order: the heading is placed by "FRANCE", just
  // before "France 2", and "┃ES┃ La 1" by "La". By "ES" it would stand between "Canal France" and
  // the heading.
  expect(channels.map(({ name }) => name)).toEqual([
    'Canal 1',
    'Canal France',
    '▬▬▬ FRANCE ▬▬▬',
    'France 2',
    '┃ES┃ La 1',
  ]);
});
