/*
 * Lays out the database of search entries: one table, its indexes and a full-text index over the
 * normalised search text. A new file gets the whole layout from create, while an older one is
 * brought up by upgrade, which runs the steps above the version it had. Both ways have to end in
 * the same columns and indexes, so a change to the layout belongs in CREATION and in a new step of
 * UPGRADES, along with a higher version.
 */
import { FullTextIndex } from '../../core/storage/source_database/full_text_index.ts';
import type { SourceDatabaseDefinition } from '../../core/storage/source_database/source_database.ts';
import { readText } from '../../platform/database/row_readers.ts';
import type { SqlSession } from '../../platform/database/sql_session.ts';

export const SEARCH_INDEX_ENTRIES = 'search_index_entries';

/**
 * Used by creation and upgrade alike, hence IF NOT EXISTS.
 */
const IMDB_INDEX =
  'CREATE INDEX IF NOT EXISTS idx_search_entries_imdb ON search_index_entries(imdb_id, media_kind)';
/**
 * Source and kind are compared for equality and the time comes last, descending, so the newest
 * entries of one kind in one source can be read in order, without sorting.
 */
const CATALOG_INDEX =
  'CREATE INDEX IF NOT EXISTS idx_search_entries_catalog ON search_index_entries(source_id, media_kind, last_indexed_at DESC)';
// Films have none, and are the most.
const SERIES_INDEX =
  'CREATE INDEX IF NOT EXISTS idx_search_entries_series ON search_index_entries(series_id) WHERE series_id IS NOT NULL';

const CREATION = [
  `CREATE TABLE search_index_entries (
    id TEXT PRIMARY KEY,
    source_id TEXT NOT NULL,
    media_kind TEXT NOT NULL,
    title TEXT NOT NULL,
    normalized_title TEXT NOT NULL,
    normalized_aliases TEXT NOT NULL,
    search_text_normalized TEXT NOT NULL,
    tmdb_id TEXT,
    imdb_id TEXT,
    series_title TEXT,
    normalized_series_title TEXT,
    season_number INTEGER,
    episode_number INTEGER,
    stream_id INTEGER,
    series_id INTEGER,
    episode_id INTEGER,
    stream_url TEXT,
    protocol TEXT NOT NULL,
    container_extension TEXT,
    quality_hint TEXT,
    group_title TEXT,
    release_year INTEGER,
    poster_url TEXT,
    language_code TEXT,
    language_codes TEXT,
    language_multi INTEGER NOT NULL DEFAULT 0,
    language_signal TEXT NOT NULL,
    last_indexed_at TEXT NOT NULL
  )`,
  'CREATE INDEX idx_search_entries_source_kind ON search_index_entries(source_id, media_kind)',
  'CREATE INDEX idx_search_entries_tmdb ON search_index_entries(tmdb_id, media_kind)',
  IMDB_INDEX,
  'CREATE INDEX idx_search_entries_episode ON search_index_entries(source_id, media_kind, season_number, episode_number)',
  CATALOG_INDEX,
  SERIES_INDEX,
];

/**
 * To a table with rows SQLite adds a NOT NULL column only with a default, as language_multi has;
 * the other columns added here stay null in older rows.
 */
const addColumn = (definition: string): string =>
  `ALTER TABLE search_index_entries ADD COLUMN ${definition}`;

/** What each version brought; the fifth also replaced the full-text index. */
const UPGRADES: readonly (readonly [version: number, statements: readonly string[]])[] = [
  [2, [addColumn('imdb_id TEXT'), IMDB_INDEX]],
  [5, ['ai', 'ad', 'au'].map((event) => `DROP TRIGGER IF EXISTS search_index_fts_${event}`)],
  [6, ['group_title TEXT', 'release_year INTEGER', 'poster_url TEXT'].map(addColumn)],
  [7, ['language_codes TEXT', 'language_multi INTEGER NOT NULL DEFAULT 0'].map(addColumn)],
  [8, [CATALOG_INDEX]],
  [9, [SERIES_INDEX]],
];

const fullText = new FullTextIndex({
  table: SEARCH_INDEX_ENTRIES,
  column: 'search_text_normalized',
  index: 'search_index_fts_v2',
  log: {
    ready: 'FTS5 index ready',
    probeFailed: 'FTS5 probe failed:',
    unusable: 'FTS5 index present but unusable — rebuilding',
    dropFailed: 'FTS5 drop before rebuild failed:',
    repair: 'FTS5 rebuild',
    createFailed: 'FTS5 create failed, title search falls back to LIKE:',
    rebuildFailed: 'FTS rebuild after bulk swap failed — search falls back to LIKE:',
    triggersRemain:
      'dropping the FTS triggers of an unusable index failed — writes may still fail:',
  },
});

export const searchIndexFile: SourceDatabaseDefinition = {
  fileName: 'orvy_source_search.db',
  version: 9,
  fullText,
  async describe(database) {
    const [row] = await database.query('SELECT sqlite_version() AS v');
    return `search index opened — sqlite=${(row && readText(row, 'v')) ?? 'unknown'}`;
  },
  async create(transaction) {
    await transaction.batch(CREATION.map((sql) => ({ sql })));
    // Comes after the batch, as the full-text index is built over a column of the new table, which
    // is still empty here.
    await fullText.create(transaction, false);
  },
  upgrade,
};

/**
 * Runs each step above the old version: from 6 it runs 7, 8 and 9, from 8 only 9. Within a step
 * the order counts, since an index needs its column first.
 */
async function upgrade(transaction: SqlSession, from: number): Promise<void> {
  for (const [version, statements] of UPGRADES) {
    if (from < version) await transaction.batch(statements.map((sql) => ({ sql })));
  }
  // Versions below 5 have just lost the old triggers in the loop and get the present index here,
  // over a table that may already have rows.
  if (from < 5 && !(await fullText.exists(transaction))) await fullText.create(transaction, true);
}
