import { readText } from '../../platform/database/row_readers.ts';
import type { SqlSession } from '../../platform/database/sql_session.ts';
import type { SqlValue } from '../../platform/host/databases.ts';

const ROWS_AT_ONCE = 2000;
/** Pieces name ranges of at most so many row numbers instead of each row: a million would take 14 MB. */
const RANGE_LENGTH = 100;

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
  const range = `rowid / ${RANGE_LENGTH}`;
  // Rows that came over months lie far apart, and the many that others have between them aren't read.
  const pieces = await session.query(
    `SELECT json_group_array(json_array(first, last)) AS ranges FROM (
       SELECT MIN(rowid) AS first, MAX(rowid) AS last,
         SUM(COUNT(*)) OVER (ORDER BY ${range}) / ${ROWS_AT_ONCE} AS piece
       FROM ${table} WHERE ${condition} GROUP BY ${range})
     GROUP BY piece ORDER BY piece`,
    values,
  );
  return pieces.map(
    (row) =>
      `rowid IN (SELECT ${table}.rowid FROM json_each('${readText(row, 'ranges')}')
         JOIN ${table} ON ${table}.rowid BETWEEN value ->> 0 AND value ->> 1)`,
  );
}
