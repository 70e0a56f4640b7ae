/*
 * Checks that files of versions 1 and 2 end up with the same columns as a newly created one, and
 * that their rows survive. Each case builds an old database in memory, runs the upgrade on it
 * directly and compares it with a fresh one.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import { createThreadDatabases } from '../../../../host/databases/databases.ts';
import type { Database } from '../../../platform/database/database.ts';
import { openDatabase } from '../../../platform/database/open_database.ts';
import { createEpgTables, GUIDE_SCHEMA_VERSION, upgradeEpgTables } from './guide_schema.ts';

/**
 * The tables of version 1, where the guide's column is still source_id. One row in each of two
 * tables shows later whether data is kept.
 */
const OLD_TABLES = [
  'CREATE TABLE epg_meta (source_id TEXT PRIMARY KEY, updated_at_utc TEXT NOT NULL)',
  `CREATE TABLE epg_channels (source_id TEXT NOT NULL, channel_id TEXT NOT NULL,
    display_names TEXT NOT NULL, PRIMARY KEY(source_id, channel_id))`,
  `CREATE TABLE epg_programs (source_id TEXT NOT NULL, channel_key TEXT NOT NULL,
    title TEXT NOT NULL, description TEXT, start_ms INTEGER NOT NULL, end_ms INTEGER NOT NULL)`,
  'CREATE INDEX idx_epg_programs_lookup ON epg_programs(source_id, channel_key, end_ms)',
  "INSERT INTO epg_meta VALUES ('a', '2025-01-01T00:00:00.000Z')",
  "INSERT INTO epg_programs VALUES ('a', 'one', 'News', NULL, 1, 2)",
];
/**
 * Written out here and not taken from the schema, so that the old files stay as they are when the
 * schema's statements change.
 */
const SECOND_VERSION = ['genre', 'episode', 'rating'].map(
  (column) => `ALTER TABLE epg_programs ADD COLUMN ${column} TEXT`,
);

let databases: Awaited<ReturnType<typeof createThreadDatabases>>;
beforeEach(async () => {
  databases = await createThreadDatabases();
});
afterEach(() => databases.close());

function openNew(): Promise<Database> {
  return openDatabase(
    { databases },
    { path: ':memory:', version: GUIDE_SCHEMA_VERSION, create: createEpgTables },
  );
}

/**
 * Gives names such as 'epg_meta.guide_id', sorted: added columns stand at the end of an upgraded
 * table but in the middle of a new one, so their order can't be compared.
 */
async function columnsOf(database: Database): Promise<unknown[]> {
  const rows = await database.query(`SELECT tables.name || '.' || columns.name AS name
    FROM sqlite_master AS tables, pragma_table_info(tables.name) AS columns
    WHERE tables.type IN ('table', 'index') ORDER BY 1`);
  return rows.map((row) => row.name);
}

test.each([
  [1, OLD_TABLES],
  [2, [...OLD_TABLES, ...SECOND_VERSION]],
])('a file of version %i gets the tables of a new one and keeps its rows', async (version, old) => {
  const database = await openDatabase(
    { databases },
    {
      path: ':memory:',
      version,
      async create(transaction) {
        for (const statement of old) await transaction.execute(statement);
      },
    },
  );
  // From 1 this runs the steps for 2 and 3, from 2 only the one for 3. The target has to be the
  // version that openNew creates.
  await database.transaction((transaction) => upgradeEpgTables(transaction, version, 3));

  expect(await columnsOf(database)).toEqual(await columnsOf(await openNew()));
  // The 'a' that was stored as source_id is found under guide_id after the renaming; columns that
  // came later hold null or their default.
  expect(await database.query('SELECT * FROM epg_programs')).toMatchObject([
    { guide_id: 'a', title: 'News', genre: null },
  ]);
  expect(await database.query('SELECT * FROM epg_meta')).toMatchObject([
    { guide_id: 'a', program_count: 0, last_error: null },
  ]);
});
