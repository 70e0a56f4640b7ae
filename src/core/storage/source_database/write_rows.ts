import type { SqlSession } from '../../../platform/database/sql_session.ts';
import type { SqlRow } from '../../../platform/host/databases.ts';
import { replaceRow } from '../replace_row.ts';

const ROWS_AT_ONCE = 500;

/** Cut into pieces that are each written whole, so that readers and other writers get their turn. */
export function* pieces<Row>(rows: readonly Row[]): Generator<readonly Row[]> {
  for (let start = 0; start < rows.length; start += ROWS_AT_ONCE) {
    yield rows.slice(start, start + ROWS_AT_ONCE);
  }
}

/** Writes rows of the same columns; those with the same keys make room for them. */
export async function writeRows(
  session: SqlSession,
  table: string,
  rows: readonly SqlRow[],
): Promise<void> {
  const [first] = rows;
  if (!first) return;
  await session.executeMany(
    replaceRow(table, first).sql,
    rows.map((row) => Object.values(row)),
  );
}
