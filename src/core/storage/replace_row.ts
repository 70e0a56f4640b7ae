import { placeholders } from '../../platform/database/placeholders.ts';
import type { SqlRow, SqlStatement } from '../../platform/host/databases.ts';

/** Writes a row whole; one with the same key makes room for it. */
export function replaceRow(table: string, row: SqlRow): SqlStatement {
  const columns = Object.keys(row);
  return {
    sql: `INSERT OR REPLACE INTO ${table} (${columns.join(', ')}) VALUES (${placeholders(columns)})`,
    values: Object.values(row),
  };
}
