/*
 * Runs rowPieces on an in-memory SQLite table and counts by source what each returned condition
 * selects.
 */
import { expect, test } from 'vitest';
import { createThreadDatabases } from '../../../host/databases/databases.ts';
import { openDatabase } from '../../platform/database/open_database.ts';
import { rowPieces } from './row_pieces.ts';

test('rows that lie far apart come in few pieces, without the rows of others between them', async () => {
  const databases = await createThreadDatabases();
  const database = await openDatabase(
    { databases },
    {
      path: ':memory:',
      version: 1,
      async create(session) {
        await session.execute('CREATE TABLE titles (source)');
      },
    },
  );
  await database.execute(
    `WITH RECURSIVE numbers(n) AS (SELECT 1 UNION ALL SELECT n + 1 FROM numbers WHERE n < 10000)
     INSERT INTO titles (rowid, source) SELECT n * 1000, iif(n % 2, 'old', 'other') FROM numbers`,
  );
  const pieces = await rowPieces(database, 'titles', 'source = ?', ['old']);
  const counts = await Promise.all(
    pieces.map((piece) =>
      database.query(`SELECT source, COUNT(*) AS total FROM titles WHERE ${piece} GROUP BY source`),
    ),
  );
  // The 5000 odd rows lie 2000 row numbers apart, so each is a range of its own. A piece is the
  // running count divided by 2000, rounded down: counts 1 to 1999 give piece 0, 2000 to 3999 piece
  // 1, and 4000 to 5000 piece 2.
  expect(counts.flat()).toEqual([1999, 2000, 1001].map((total) => ({ source: 'old', total })));
  await databases.close();
});
