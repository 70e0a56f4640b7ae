/*
 * Defines the SQLite file that holds the live channels: its table, its full-text index and its
 * steps from older versions. A new file is built by create, which makes the table in its newest
 * shape and then the index over it. An older file goes through upgrade instead, which adds the
 * missing columns. Both ways have to end in the same columns, because the same queries and row
 * conversions then run on either.
 */
import { FullTextIndex } from '../../core/storage/source_database/full_text_index.ts';
import type { SourceDatabaseDefinition } from '../../core/storage/source_database/source_database.ts';
import type { SqlSession } from '../../platform/database/sql_session.ts';

/**
 * Already holds the columns that UPGRADES adds, so a new column belongs in both places, together
 * with a higher version in liveCatalogFile.
 */
const CREATION = [
  `CREATE TABLE live_channels (
    id TEXT PRIMARY KEY,
    source_id TEXT NOT NULL,
    source_name TEXT,
    name TEXT NOT NULL,
    group_name TEXT NOT NULL,
    group_key TEXT NOT NULL,
    search_text TEXT NOT NULL,
    stream_url TEXT NOT NULL,
    logo_url TEXT,
    epg_channel_id TEXT,
    epg_channel_name TEXT,
    protocol TEXT NOT NULL,
    last_indexed_at TEXT NOT NULL,
    channel_number INTEGER,
    catchup_days INTEGER,
    catchup_source TEXT,
    catchup_type TEXT,
    is_adult INTEGER NOT NULL DEFAULT 0
  )`,
  'CREATE INDEX idx_live_source_group ON live_channels(source_id, group_key)',
];

/** What each version added. */
const UPGRADES: readonly (readonly [version: number, columns: readonly string[]])[] = [
  [2, ['channel_number INTEGER', 'catchup_days INTEGER']],
  [3, ['catchup_source TEXT', 'catchup_type TEXT']],
  [4, ['is_adult INTEGER NOT NULL DEFAULT 0']],
];

const fullText = new FullTextIndex({
  table: 'live_channels',
  column: 'search_text',
  index: 'live_channels_fts',
  log: {
    ready: 'live FTS5 index ready',
    probeFailed: 'live FTS5 probe failed:',
    unusable: 'live FTS5 present but unusable — rebuilding',
    dropFailed: 'live FTS5 drop before rebuild failed:',
    createFailed: 'live FTS5 create failed, search falls back to LIKE:',
    rebuildFailed: 'live FTS rebuild after bulk swap failed — search falls back to LIKE:',
    triggersRemain:
      'dropping the live FTS triggers of an unusable index failed — writes may still fail:',
  },
});

export const liveCatalogFile: SourceDatabaseDefinition = {
  fileName: 'orvy_live_catalog.db',
  version: 4,
  fullText,
  describe: async () => 'live catalog opened —',
  async create(transaction) {
    await transaction.batch(CREATION.map((sql) => ({ sql })));
    // Comes second because the index is made for a table that has to exist by then.
    await fullText.create(transaction, false);
  },
  upgrade,
};

async function upgrade(transaction: SqlSession, from: number): Promise<void> {
  for (const [version, columns] of UPGRADES) {
    // A file of version 2 skips the first entry and gets catchup_source, catchup_type and
    // is_adult; one of version 1 gets all five columns.
    if (from >= version) continue;
    for (const column of columns) {
      // SQLite adds a NOT NULL column to a table with rows only if it has a default other than
      // null, hence the DEFAULT 0 of is_adult.
      await transaction.execute(`ALTER TABLE live_channels ADD COLUMN ${column}`);
    }
  }
}
