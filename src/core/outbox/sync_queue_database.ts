/*
 * Defines the outbox's database file and shares it through a provider. Its tables hold waiting
 * changes, read positions and changes given up, each row under an account and a profile. When the
 * file is begun anew, the requeue flags are removed as well.
 */
import type { SqlSession } from '../../platform/database/sql_session.ts';
import { provider } from '../../platform/providers/providers.ts';
import { keyValueStoreProvider } from '../storage/key_value_store.ts';
import { shareSavedDatabase } from '../storage/saved_database.ts';
import { forgetRequeues } from './requeue_flag.ts';

export const SYNC_QUEUE_FILE = 'orvy_sync_v2.db';

/**
 * The outbox's primary key allows one row per coalesce key in a profile, which a replacing insert
 * relies on. The quarantine goes by op id, so several refused changes of one record can stand side
 * by side.
 */
const TABLES = [
  `CREATE TABLE IF NOT EXISTS sync_outbox (
    account_id TEXT NOT NULL, profile_id TEXT NOT NULL, coalesce_key TEXT NOT NULL,
    op_id TEXT NOT NULL, entity TEXT NOT NULL, action TEXT NOT NULL, identity TEXT NOT NULL,
    data TEXT, device_id TEXT, created_at TEXT NOT NULL,
    PRIMARY KEY (account_id, profile_id, coalesce_key))`,
  `CREATE TABLE IF NOT EXISTS sync_cursor (
    account_id TEXT NOT NULL, profile_id TEXT NOT NULL, cursor TEXT, updated_at TEXT NOT NULL,
    PRIMARY KEY (account_id, profile_id))`,
  `CREATE TABLE IF NOT EXISTS sync_quarantine (
    account_id TEXT NOT NULL, profile_id TEXT NOT NULL, op_id TEXT NOT NULL, entity TEXT NOT NULL,
    action TEXT NOT NULL, identity TEXT NOT NULL, reason TEXT NOT NULL, quarantined_at TEXT NOT NULL,
    PRIMARY KEY (account_id, profile_id, op_id))`,
];

/** What waits for the backend, and how far the backend's own changes were read. */
export const syncQueueDatabaseProvider = provider((ref) =>
  shareSavedDatabase(ref, {
    fileName: SYNC_QUEUE_FILE,
    version: 1,
    ensureSchema,
    // What waited in a lost file still stands in the rows that were changed.
    onBegin: () => forgetRequeues(ref.read(keyValueStoreProvider)),
  }),
);

async function ensureSchema(session: SqlSession): Promise<void> {
  await session.batch(TABLES.map((sql) => ({ sql })));
}
