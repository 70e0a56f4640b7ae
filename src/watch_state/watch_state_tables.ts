/*
 * Describes the three watch state tables as data: their columns with SQL types, and their primary
 * keys. Each key begins with account and profile, so every profile can hold its own row for the
 * same film or channel.
 */
import type { TableDefinition } from '../core/storage/ensure_table.ts';

/**
 * Rows from before there were profiles have no scope; the defaults give them one, which NOT NULL
 * would otherwise refuse.
 */
const SCOPE = {
  account_id: "TEXT NOT NULL DEFAULT ''",
  profile_id: "TEXT NOT NULL DEFAULT ''",
};

/**
 * Progress and favourites share these columns, so a change here reaches both tables.
 */
const SNAPSHOT = {
  snapshot_title: 'TEXT NOT NULL',
  snapshot_overview: 'TEXT',
  snapshot_poster: 'TEXT',
  snapshot_backdrop: 'TEXT',
  snapshot_rating: 'REAL',
  snapshot_year: 'TEXT',
  snapshot_provider: 'TEXT NOT NULL',
  snapshot_media_type: 'TEXT NOT NULL',
};

/**
 * Season and episode are in the key yet may be null. SQLite treats such NULLs as distinct, so this
 * key keeps episodes unique but not films.
 */
export const PLAYBACK_PROGRESS: TableDefinition = {
  name: 'playback_progress',
  columns: {
    ...SCOPE,
    provider: 'TEXT NOT NULL',
    media_type: 'TEXT NOT NULL',
    content_id: 'TEXT NOT NULL',
    season_number: 'INTEGER',
    episode_number: 'INTEGER',
    remote_id: 'TEXT',
    position_ms: 'INTEGER NOT NULL',
    duration_ms: 'INTEGER',
    completed: 'INTEGER NOT NULL DEFAULT 0',
    completed_at: 'TEXT',
    updated_at: 'TEXT NOT NULL',
    sync_state: 'TEXT NOT NULL',
    ...SNAPSHOT,
    last_source_id: 'TEXT',
    last_source_name: 'TEXT',
    last_candidate_id: 'TEXT',
    last_pushed_at: 'TEXT',
    generation: 'INTEGER',
    origin_device: 'TEXT',
    last_version: 'TEXT',
  },
  primaryKey: [
    'account_id',
    'profile_id',
    'provider',
    'media_type',
    'content_id',
    'season_number',
    'episode_number',
  ],
};

/**
 * No column of this key may be null, so here the key alone prevents duplicates.
 */
export const FAVORITES: TableDefinition = {
  name: 'favorites',
  columns: {
    ...SCOPE,
    provider: 'TEXT NOT NULL',
    media_type: 'TEXT NOT NULL',
    content_id: 'TEXT NOT NULL',
    remote_id: 'TEXT',
    created_at: 'TEXT',
    updated_at: 'TEXT NOT NULL',
    sync_state: 'TEXT NOT NULL',
    ...SNAPSHOT,
    last_pushed_at: 'TEXT',
  },
  primaryKey: ['account_id', 'profile_id', 'provider', 'media_type', 'content_id'],
};

/** Live channels that were pinned to a guide channel by hand. */
export const EPG_CHANNEL_BINDINGS: TableDefinition = {
  name: 'epg_channel_bindings',
  columns: {
    ...SCOPE,
    channel_id: 'TEXT NOT NULL',
    guide_id: 'TEXT NOT NULL',
    guide_channel_key: 'TEXT NOT NULL',
    updated_at: 'TEXT NOT NULL',
    sync_state: "TEXT NOT NULL DEFAULT 'synced'",
    source_id: "TEXT NOT NULL DEFAULT ''",
    channel_name: 'TEXT',
    group_name: 'TEXT',
  },
  primaryKey: ['account_id', 'profile_id', 'channel_id'],
};
