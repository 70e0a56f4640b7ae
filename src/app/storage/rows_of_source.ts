import type { SqlStatement } from '../../platform/host/databases.ts';

/**
 * A condition for the rows of a source, which lie together. It goes through them in the order of the
 * file: by their groups, as an index has them, SQLite takes up to five times as long.
 */
export function rowsOfSource(table: string, sourceId: string): Required<SqlStatement> {
  const place = (end: string): string => `(SELECT ${end}(rowid) FROM ${table} WHERE source_id = ?)`;
  return {
    sql: `+source_id = ? AND rowid BETWEEN ${place('min')} AND ${place('max')}`,
    values: [sourceId, sourceId, sourceId],
  };
}
