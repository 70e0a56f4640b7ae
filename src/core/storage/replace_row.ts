import { placeholders } from '../../platform/database/placeholders.ts';
import type { SqlRow, SqlStatement } from '../../platform/host/databases.ts';

/** Writes a row whole; one with the same key makes room for it. */
export function replaceRow(table: string, row: SqlRow): SqlStatement {
  return insertion('INSERT OR REPLACE', table, row);
}

/** Writes a row unless there is one with the same key. */
export function addRow(table: string, row: SqlRow): SqlStatement {
  return insertion('INSERT OR IGNORE', table, row);
}

function insertion(verb: string, table: string, row: SqlRow): SqlStatement {
  const columns = Object.keys(row);
  return {
    sql: `${verb} INTO ${table} (${columns.join(', ')}) VALUES (${placeholders(columns)})`,
    values: Object.values(row),
  };
}
