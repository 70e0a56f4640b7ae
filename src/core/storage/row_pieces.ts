import { readNumber } from '../../platform/database/row_readers.ts';
import type { SqlSession } from '../../platform/database/sql_session.ts';
import type { SqlValue } from '../../platform/host/databases.ts';

const ROWS_AT_ONCE = 2000;

/**
 * Cuts the rows that meet a condition into pieces, each with a condition of its own that takes no value. What
 * one statement changes is in memory until it ends, and what one transaction changes is on the disk twice.
 * They come in the order of the file: in that of an index it takes up to five times as long.
 */
export async function rowPieces(
  session: SqlSession,
  table: string,
  condition: string,
  values: readonly SqlValue[],
): Promise<string[]> {
  const pieces = await session.query(
    `SELECT DISTINCT rowid / ${ROWS_AT_ONCE} AS piece FROM ${table}
     WHERE ${condition} ORDER BY piece`,
    values,
  );
  return pieces.map((row) => {
    const first = (readNumber(row, 'piece') ?? 0) * ROWS_AT_ONCE;
    return `rowid >= ${first} AND rowid < ${first + ROWS_AT_ONCE}`;
  });
}
