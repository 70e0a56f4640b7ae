import { readText } from '../../platform/database/row_readers.ts';
import type { SqlSession } from '../../platform/database/sql_session.ts';

/** For databases that several parts of the app write: readers never wait, and writers wait for each other. */
export async function configureDatabaseConnection(database: SqlSession): Promise<void> {
  const [row] = await database.query('PRAGMA journal_mode');
  // Setting it again would ask for a lock at every opening.
  if (!row || readText(row, 'journal_mode') !== 'wal') {
    await database.query('PRAGMA journal_mode = WAL');
  }
  await database.query('PRAGMA busy_timeout = 5000');
}
