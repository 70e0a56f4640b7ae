/*
 * Compares a search through LiveCatalogDb with a bare full-text statement on the same database
 * file. The catalogue is first filled through its own writing method, then a second connection
 * opens the file, and both ways run by turns under the same clock. The result is the ratio of the
 * two fastest times, so the speed of the machine largely cancels out.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Sqlite from 'better-sqlite3';
import { createThreadDatabases } from '../host/databases/databases.ts';
import { createFiles } from '../host/files/files.ts';
import { LiveCatalogDb } from '../src/live/catalog/live_catalog_db.ts';
import { Address } from '../src/platform/address/address.ts';
import type { LiveChannel } from '../src/sources/offer/live_channel.ts';
import type { Measurement } from '../tools/measurement.ts';

/**
 * The name of the measurement states this number as text, so the two must change together.
 */
const CHANNEL_COUNT = 200_000;
const GROUP_COUNT = 300;
const BATCH_SIZE = 500;
const ROUNDS = 20;
/**
 * Channels take these by turns, so one in eight is called Sport: 25,000 matches of 200,000, far
 * more than the 200 that are asked for.
 */
const SUBJECTS = ['Sport', 'News', 'Cinema', 'Kids', 'Music', 'Local', 'Nature', 'Travel'];

/** How fast a channel is found by its name, against the same words asked of the index alone. */
export async function measure(): Promise<Measurement[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
  const databases = await createThreadDatabases({ support: folder, temporary: folder });
  const files = await createFiles({ support: folder, temporary: folder });
  const catalog = new LiveCatalogDb({
    host: { databases, files },
    supportPath: async () => folder,
  });
  let bare = Infinity;
  let search = Infinity;
  try {
    await fill(catalog);
    // Covers the one source and all 300 groups that fill writes, and no channel is for adults, so
    // these filters have to be applied but exclude nothing.
    const query = {
      text: 'sport',
      sourceIds: ['s1'],
      groupKeys: new Set(Array.from({ length: GROUP_COUNT }, (_, index) => `group ${index}`)),
      includeAdult: false,
    };
    // Opened after fill, because preparing the statement needs the tables to exist.
    const database = new Sqlite(join(folder, 'orvy_live_catalog.db'));
    const statement = database.prepare(
      `SELECT * FROM live_channels
       WHERE rowid IN (SELECT rowid FROM live_channels_fts WHERE live_channels_fts MATCH 'sport*')
       ORDER BY name COLLATE NOCASE LIMIT 200`,
    );
    // In turns, and the best of each: other programs disturb both alike.
    for (let round = 0; round < ROUNDS; round++) {
      // The statement runs synchronously, but within the call of the async function, and so
      // between the two readings of the clock.
      bare = Math.min(bare, await time(async () => statement.all()));
      search = Math.min(search, await time(() => catalog.search(query)));
    }
    database.close();
  } finally {
    await databases.close();
    rmSync(folder, { recursive: true });
  }
  return [
    {
      name: 'A channel found among 200,000, against the bare full-text query',
      value: search / bare,
      unit: 'times',
      atMost: 2,
    },
  ];
}

async function time(find: () => Promise<readonly unknown[]>): Promise<number> {
  const start = performance.now();
  const found = await find();
  const duration = performance.now() - start;
  // The bare statement stops at 200 rows, and the search must give as many. Otherwise a search
  // that finds nothing would pass for a fast one.
  if (found.length !== 200) throw new Error('The channels were not found.');
  return duration;
}

async function fill(catalog: LiveCatalogDb): Promise<void> {
  await catalog.replaceSourceChannels(async (write) => {
    // Makes 400 batches, starting at 0, 500 and so on up to 199,500. The count must stay a
    // multiple of the batch size, or the last batch would go beyond it.
    for (let start = 0; start < CHANNEL_COUNT; start += BATCH_SIZE) {
      await write(Array.from({ length: BATCH_SIZE }, (_, index) => makeChannel(start + index)));
    }
  }, 's1');
}

/**
 * Number 308, for example, becomes "FR Music 308 HD" in "Group 8", since 308 % 8 is 4 and 308 %
 * 300 is 8.
 */
function makeChannel(number: number): LiveChannel {
  return {
    id: `s1:xtream_live_${number}`,
    name: `FR ${SUBJECTS[number % SUBJECTS.length]} ${number} HD`,
    groupName: `Group ${number % GROUP_COUNT}`,
    groupKey: `group ${number % GROUP_COUNT}`,
    sourceId: 's1',
    streamUrl: Address.parse(`http://panel.example/live/anna/lamp/${number}.ts`)!,
    protocol: 'mpegTs',
    channelNumber: number,
    isAdult: false,
  };
}
