import { readText } from '../../platform/database/row_readers.ts';
import type { SqlSession } from '../../platform/database/sql_session.ts';

/** For databases that several parts of the app write: readers never wait, and writers wait for each other. */
export async function configureDatabaseConnection(database: SqlSession): Promise<void> {
  const [row] = await database.query('PRAGMA journal_mode');
  // Setting them again would ask for a lock at every opening.
  if (!row || readText(row, 'journal_mode') !== 'wal') {
    // Deleted rows give their room back to the disk. Only a new file can be told so.
    await database.query('PRAGMA auto_vacuum = FULL');
    await database.query('PRAGMA journal_mode = WAL');
  }
  await configureShortConnection(database);
}

/** The same for a handle that only one job has, on a file that is in use. */
export async function configureShortConnection(database: SqlSession): Promise<void> {
  await database.query('PRAGMA busy_timeout = 5000');
  // Streams and the ids of channels hold passwords, and deleted rows would stay readable in the file.
  await database.query('PRAGMA secure_delete = ON');
}
