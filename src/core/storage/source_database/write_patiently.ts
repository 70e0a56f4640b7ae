import type { Database } from '../../../platform/database/database.ts';
import type { SqlSession } from '../../../platform/database/sql_session.ts';
import { isHostFailure } from '../../../platform/host/errors.ts';

/** Each waits for five seconds. */
const MAX_ATTEMPTS = 24;

/** A transaction for files in which another handle may be replacing a large source: SQLite alone gives up too soon. */
export async function writePatiently(
  database: Database,
  work: (transaction: SqlSession) => Promise<unknown>,
): Promise<void> {
  for (let attempt = 1; ; attempt++) {
    try {
      await database.transaction(work);
      return;
    } catch (error) {
      if (!isHostFailure(error, 'DATABASE_BUSY') || attempt === MAX_ATTEMPTS) throw error;
    }
  }
}
