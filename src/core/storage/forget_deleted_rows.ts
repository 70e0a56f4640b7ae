import type { SqlSession } from '../../platform/database/sql_session.ts';

/** The file of the latest changes still holds the pages as they were before a deletion. */
export async function forgetDeletedRows(database: SqlSession): Promise<void> {
  await database.query('PRAGMA wal_checkpoint(TRUNCATE)');
}
