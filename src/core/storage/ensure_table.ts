/*
 * Creates a table or adapts an existing one by comparing what SQLite reports about it with the
 * wanted columns and key. A missing column is added in place, while a different primary key has
 * the rows copied into a second table that then takes over the name. That copy's name is fixed, so
 * a later run can find one left behind and settle it before anything else.
 */
import { readNumber, readText } from '../../platform/database/row_readers.ts';
import type { SqlSession } from '../../platform/database/sql_session.ts';

export interface TableDefinition {
  readonly name: string;
  /** Type and constraint of each column. */
  readonly columns: Readonly<Record<string, string>>;
  readonly primaryKey: readonly string[];
}

/**
 * Brings a table to its definition by comparing them, whatever an earlier version left: its rows are
 * kept. It changes nothing when they agree.
 */
export async function ensureTable(session: SqlSession, table: TableDefinition): Promise<void> {
  // Must come before the creation: otherwise an empty table would take the name, and the copy
  // holding the rows would be dropped as superfluous.
  await finishRebuild(session, table.name);
  await session.execute(creation(table, table.name));
  // Before the rebuild, whose SELECT names every defined column and would fail on one the old
  // table lacks.
  await addMissingColumns(session, table);
  if (!(await hasPrimaryKey(session, table))) await rebuild(session, table);
}

/** Earlier versions could be cut off between dropping the old table and renaming the new one. */
async function finishRebuild(session: SqlSession, name: string): Promise<void> {
  const copy = rebuiltName(name);
  const rows = await session.query(
    "SELECT name FROM sqlite_master WHERE type = 'table' AND name IN (?, ?)",
    [name, copy],
  );
  const found = rows.map((row) => readText(row, 'name'));
  if (!found.includes(copy)) return;
  // With both tables there, the old one still has its rows and the copy goes; a copy alone holds
  // the rows and gets the name.
  await session.execute(
    found.includes(name) ? `DROP TABLE ${copy}` : `ALTER TABLE ${copy} RENAME TO ${name}`,
  );
}

async function addMissingColumns(session: SqlSession, table: TableDefinition): Promise<void> {
  const stored = new Set((await readColumns(session, table.name)).map(({ name }) => name));
  for (const [column, definition] of Object.entries(table.columns)) {
    if (stored.has(column)) continue;
    // SQLite refuses to add a NOT NULL column without a default other than NULL.
    await session.execute(`ALTER TABLE ${table.name} ADD COLUMN ${column} ${definition}`);
  }
}

async function hasPrimaryKey(
  session: SqlSession,
  { name, primaryKey }: TableDefinition,
): Promise<boolean> {
  const key = (await readColumns(session, name)).filter((column) => column.isKey);
  return (
    key.length === primaryKey.length && key.every((column) => primaryKey.includes(column.name))
  );
}

/** SQLite can't change a primary key in place. */
async function rebuild(session: SqlSession, table: TableDefinition): Promise<void> {
  // Columns outside the definition are not copied. Rows that share the new key collapse into one:
  // with the key (a), of (1, x) and (1, y) the one inserted last stays.
  const copy = rebuiltName(table.name);
  const columns = Object.keys(table.columns).join(', ');
  await session.batch([
    { sql: creation(table, copy) },
    { sql: `INSERT OR REPLACE INTO ${copy} (${columns}) SELECT ${columns} FROM ${table.name}` },
    { sql: `DROP TABLE ${table.name}` },
    { sql: `ALTER TABLE ${copy} RENAME TO ${table.name}` },
  ]);
}

function creation({ columns, primaryKey }: TableDefinition, name: string): string {
  const lines = Object.entries(columns).map(([column, definition]) => `${column} ${definition}`);
  return `CREATE TABLE IF NOT EXISTS ${name} (${lines.join(', ')}, PRIMARY KEY (${primaryKey.join(', ')}))`;
}

async function readColumns(
  session: SqlSession,
  table: string,
): Promise<{ name: string; isKey: boolean }[]> {
  // Here `pk` is 0 for a column outside the key, else its place in the key counted from 1.
  const rows = await session.query(`PRAGMA table_info(${table})`);
  return rows.map((row) => ({
    name: readText(row, 'name') ?? '',
    isKey: (readNumber(row, 'pk') ?? 0) > 0,
  }));
}

function rebuiltName(table: string): string {
  return `${table}__rebuild`;
}
