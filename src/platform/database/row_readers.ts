import type { SqlRow } from '../host/databases.ts';

/** The text in a column; none when it is NULL, absent or something else. */
export function readText(row: SqlRow, column: string): string | undefined {
  const value = row[column];
  return typeof value === 'string' ? value : undefined;
}

export function readNumber(row: SqlRow, column: string): number | undefined {
  const value = row[column];
  return typeof value === 'number' ? value : undefined;
}

/** Booleans are stored as 1 and 0. */
export function readFlag(row: SqlRow, column: string): boolean {
  return row[column] === 1;
}
