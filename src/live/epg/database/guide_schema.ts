/*
 * Holds the tables of the guide database and the two ways to get them. A new file runs the
 * creation statements, which describe the latest version at once; an older one runs the steps of
 * each version it lacks. Both ways must end with the same columns, so a change to a table belongs
 * in both and needs a higher version number.
 */
import type { SqlSession } from '../../../platform/database/sql_session.ts';

export const GUIDE_SCHEMA_VERSION = 3;

/** Every table with rows of a guide. */
export const GUIDE_TABLES = ['epg_meta', 'epg_channels', 'epg_programs', 'epg_channel_match'];

/**
 * Used by the creation and by the step to version 3 alike. The channel is the primary key, so it
 * has one match at a time, whichever guide that is from.
 */
const MATCHES = [
  `CREATE TABLE IF NOT EXISTS epg_channel_match (
    channel_id TEXT PRIMARY KEY,
    source_id TEXT NOT NULL,
    guide_id TEXT NOT NULL,
    channel_key TEXT NOT NULL,
    strategy INTEGER NOT NULL,
    matched_at_ms INTEGER NOT NULL)`,
  'CREATE INDEX IF NOT EXISTS idx_epg_match_guide ON epg_channel_match(guide_id)',
];

/**
 * Each table has a guide_id, which deleting a guide's rows relies on. Programmes have no key of
 * their own, so nothing here keeps the same one from being stored twice. Their index ends with
 * end_ms, so a channel's programmes that aren't over can be found without going through the
 * earlier ones.
 */
const CREATION = [
  `CREATE TABLE epg_meta (
    guide_id TEXT PRIMARY KEY,
    updated_at_utc TEXT NOT NULL,
    channel_count INTEGER NOT NULL DEFAULT 0,
    program_count INTEGER NOT NULL DEFAULT 0,
    dropped_count INTEGER NOT NULL DEFAULT 0,
    fetched_url TEXT,
    last_attempt_at_utc TEXT,
    last_error TEXT)`,
  `CREATE TABLE epg_channels (
    guide_id TEXT NOT NULL,
    channel_id TEXT NOT NULL,
    display_names TEXT NOT NULL,
    icon_url TEXT,
    PRIMARY KEY(guide_id, channel_id))`,
  `CREATE TABLE epg_programs (
    guide_id TEXT NOT NULL,
    channel_key TEXT NOT NULL,
    title TEXT NOT NULL,
    description TEXT,
    genre TEXT,
    episode TEXT,
    rating TEXT,
    start_ms INTEGER NOT NULL,
    end_ms INTEGER NOT NULL)`,
  'CREATE INDEX idx_epg_programs_lookup ON epg_programs(guide_id, channel_key, end_ms)',
  ...MATCHES,
];

/** What each version brought. */
const UPGRADES: readonly (readonly [version: number, statements: readonly string[]])[] = [
  [
    2,
    [
      'ALTER TABLE epg_programs ADD COLUMN genre TEXT',
      'ALTER TABLE epg_programs ADD COLUMN episode TEXT',
      'ALTER TABLE epg_programs ADD COLUMN rating TEXT',
    ],
  ],
  [
    3,
    [
      'ALTER TABLE epg_meta RENAME COLUMN source_id TO guide_id',
      'ALTER TABLE epg_channels RENAME COLUMN source_id TO guide_id',
      'ALTER TABLE epg_programs RENAME COLUMN source_id TO guide_id',
      'ALTER TABLE epg_meta ADD COLUMN channel_count INTEGER NOT NULL DEFAULT 0',
      'ALTER TABLE epg_meta ADD COLUMN program_count INTEGER NOT NULL DEFAULT 0',
      'ALTER TABLE epg_meta ADD COLUMN dropped_count INTEGER NOT NULL DEFAULT 0',
      'ALTER TABLE epg_meta ADD COLUMN fetched_url TEXT',
      'ALTER TABLE epg_meta ADD COLUMN last_attempt_at_utc TEXT',
      'ALTER TABLE epg_meta ADD COLUMN last_error TEXT',
      'ALTER TABLE epg_channels ADD COLUMN icon_url TEXT',
      ...MATCHES,
    ],
  ],
];

export async function createEpgTables(transaction: SqlSession): Promise<void> {
  for (const statement of CREATION) await transaction.execute(statement);
}

/**
 * Steps run in the order of the list, which must therefore stay ascending: a later one may build
 * on columns that an earlier one made.
 */
export async function upgradeEpgTables(
  transaction: SqlSession,
  from: number,
  to: number,
): Promise<void> {
  for (const [version, statements] of UPGRADES) {
    // The old version is left out and the new one included: from 2 to 3 skips the first entry and
    // runs the second.
    if (version <= from || version > to) continue;
    for (const statement of statements) await transaction.execute(statement);
  }
}
