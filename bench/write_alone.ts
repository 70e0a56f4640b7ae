import Sqlite from 'better-sqlite3';
import type { SqlValue } from '../src/platform/host/databases.ts';

export const CHUNK_SIZE = 500;
export const SETTINGS = ['PRAGMA journal_mode = WAL', 'PRAGMA synchronous = NORMAL'];

export interface NewRows {
  /** The statements that make its tables and indexes. */
  readonly schema: readonly string[];
  readonly insert: string;
  readonly rows: readonly SqlValue[][];
}

/** Milliseconds that SQLite's binding alone takes to write rows into a new file. */
export function writeAlone(path: string, { schema, insert, rows }: NewRows): number {
  const database = new Sqlite(path);
  for (const sql of [...SETTINGS, ...schema]) database.exec(sql);
  const statement = database.prepare(insert);
  const write = database.transaction((chunk: readonly SqlValue[][]) => {
    for (const row of chunk) statement.run(row);
  });
  const start = performance.now();
  for (let at = 0; at < rows.length; at += CHUNK_SIZE) write(rows.slice(at, at + CHUNK_SIZE));
  const duration = performance.now() - start;
  database.close();
  return duration;
}
