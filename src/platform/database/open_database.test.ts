/*
 * Opens real database files in a temporary folder through the host's own implementation, so
 * SQLite's locks, journal and rollbacks take part. The tests share one host and build their
 * options on those of `firstVersion`, overriding what they are about; new paths keep their files
 * apart. They go through racing openings, refusals, failed transactions, upgrades, damaged files,
 * full-text search and a file deleted while open. What was stored is then read back through the
 * sessions themselves.
 */
import { copyFileSync, mkdtempSync, readdirSync, rmSync, writeFileSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { afterAll, expect, test } from 'vitest';
import { createDatabases } from '../../../host/databases/databases.ts';
import { HostError } from '../host/errors.ts';
import { type DatabaseOptions, openDatabase } from './open_database.ts';
import { readFlag, readNumber, readText } from './row_readers.ts';
import type { SqlSession } from './sql_session.ts';

const folder = mkdtempSync(join(tmpdir(), 'orvy_open_database_'));
const databases = await createDatabases({ support: folder, temporary: folder });
const host = { databases };
// The handles are closed before their folder is removed, so that no file is deleted while still in
// use.
afterAll(async () => {
  await databases.close();
  rmSync(folder, { recursive: true });
});

let fileCount = 0;
const newPath = (): string => join(folder, `${++fileCount}.db`);

const firstVersion = (path: string): DatabaseOptions => ({
  path,
  version: 1,
  async configure(database) {
    await database.query('PRAGMA journal_mode = WAL');
    await database.query('PRAGMA busy_timeout = 5000');
  },
  create: async (transaction) => {
    await transaction.execute('CREATE TABLE films (id INTEGER PRIMARY KEY, title TEXT, seen)');
  },
});

/**
 * SQLite gives one row per column, in the order of the table, so added columns come last.
 */
async function columns(database: SqlSession): Promise<(string | undefined)[]> {
  const rows = await database.query('PRAGMA table_info(films)');
  return rows.map((row) => readText(row, 'name'));
}

// Openings that all read version 0 queue up for a transaction. The first creates the table and
// stores version 1; the others read the version again inside theirs, find 1 and leave. A second
// `create` would fail, as the table exists.
test('many openings of one new file create it once', async () => {
  const path = newPath();
  const opened = await Promise.all(
    Array.from({ length: 6 }, () => openDatabase(host, firstVersion(path))),
  );
  await Promise.all(
    opened.map((database, index) =>
      database.transaction(async (transaction) => {
        await transaction.execute('INSERT INTO films (title) VALUES (?)', [`Film ${index}`]);
      }),
    ),
  );
  // One handle sees the rows that the six wrote, so they share one file.
  expect(await countLater(opened[0]!)).toBe(6);
  await Promise.all(opened.map((database) => database.close()));
});

async function countLater(session: SqlSession): Promise<number | undefined> {
  const [row] = await session.query('SELECT count(*) AS count FROM films');
  return row && readNumber(row, 'count');
}

test('whoever is refused while another one opens the file tries again', async () => {
  // Counts down over the attempts: 2 and 1 are refused, and at 0 the third gets through to the
  // real `configure`.
  let refusals = 2;
  const options = firstVersion(newPath());
  const database = await openDatabase(host, {
    ...options,
    async configure(session) {
      if (refusals-- > 0) throw new HostError('DATABASE_BUSY', 'database is locked');
      await options.configure?.(session);
    },
  });
  expect(await countLater(database)).toBe(0);
  await database.close();
});

test('a transaction whose work fails leaves nothing and tells the first error', async () => {
  const database = await openDatabase(host, firstVersion(newPath()));
  const work = database.transaction(async (transaction) => {
    await transaction.execute('INSERT INTO films (title, seen) VALUES (?, ?)', ['Lost', 1]);
    throw new Error('changed my mind');
  });
  // The error of the work itself has to arrive, not one from the rollback that follows it.
  await expect(work).rejects.toThrow('changed my mind');
  // Shows that the rollback has ended the transaction: the database takes statements again, and
  // `Lost` is missing below.
  await database.execute('INSERT INTO films (title, seen) VALUES (?, ?)', ['Kept', 1]);
  const rows = await database.query('SELECT * FROM films');
  expect(rows.map((row) => [readText(row, 'title'), readFlag(row, 'seen')])).toEqual([
    ['Kept', true],
  ]);
  await database.close();
});

test('an upgrade cut off half-way leaves the old version, and the next opening finishes it', async () => {
  const path = newPath();
  const first = await openDatabase(host, firstVersion(path));
  await first.execute("INSERT INTO films (title) VALUES ('Old')");

  const cutOff = newPath();
  const seen: number[][] = [];
  const upgraded: DatabaseOptions = {
    ...firstVersion(path),
    version: 3,
    // Runs twice in this test, first on `path` and later on the copy. The copy is taken in the
    // first run, between the two new columns.
    async upgrade(transaction, from, to) {
      seen.push([from, to]);
      await transaction.execute('ALTER TABLE films ADD COLUMN year INTEGER');
      // What lies on the disk now is what a killed host would leave.
      if (seen.length === 1) {
        copyFileSync(path, cutOff);
        // In WAL mode committed pages may still be in this second file, so the main file alone
        // could lack the table or its row. Changes without a commit there are ignored when the
        // copy is opened.
        copyFileSync(`${path}-wal`, `${cutOff}-wal`);
      }
      await transaction.execute('ALTER TABLE films ADD COLUMN length INTEGER');
    },
  };
  await openDatabase(host, upgraded);

  // Opening with version 1 runs no upgrade, so this shows the state that the copy was left in.
  const old = await openDatabase(host, firstVersion(cutOff));
  expect(await columns(old)).toEqual(['id', 'title', 'seen']);
  expect(await countLater(old)).toBe(1);
  await old.close();
  const finished = await openDatabase(host, { ...upgraded, path: cutOff });
  expect(await columns(finished)).toEqual(['id', 'title', 'seen', 'year', 'length']);
  // The second run starts from 1 again, since the version is stored in the same transaction as the
  // columns and was lost with them.
  expect(seen).toEqual([
    [1, 3],
    [1, 3],
  ]);

  // The file at `path` is at version 3 by now. Setting aside is for damage, so it doesn't help
  // against a newer version.
  for (const whenDamaged of ['fail', 'setAside'] as const) {
    await expect(openDatabase(host, { ...firstVersion(path), whenDamaged })).rejects.toMatchObject({
      code: 'DATABASE_NEWER',
    });
  }
  // The newer file is deleted and a new one created, hence the three columns of version 1.
  const anew = await openDatabase(host, { ...firstVersion(path), whenDamaged: 'replace' });
  expect(await columns(anew)).toEqual(['id', 'title', 'seen']);
  await Promise.all([anew, finished].map((database) => database.close()));
});

test('a damaged file is an error, or is kept under another name when the opener allows it', async () => {
  const path = newPath();
  const sound = await openDatabase(host, firstVersion(path));
  await sound.close();
  // Overwrites the header by which SQLite knows its files, so the next opening meets damage.
  writeFileSync(path, 'x'.repeat(5000));

  await expect(openDatabase(host, firstVersion(path))).rejects.toMatchObject({
    code: 'DATABASE_DAMAGED',
  });
  const anew = await openDatabase(host, { ...firstVersion(path), whenDamaged: 'setAside' });
  expect(await countLater(anew)).toBe(0);
  // The rest of the new name is left open; what counts is that the old content is still kept
  // beside the new file.
  expect(
    readdirSync(folder).some((name) => join(folder, name).startsWith(`${path}.damaged-`)),
  ).toBe(true);
  await anew.close();
});

test('full-text search follows its table', async () => {
  const database = await openDatabase(host, {
    ...firstVersion(newPath()),
    // The index keeps no text of its own but points to rows of `films`, so triggers have to keep
    // it in step. To take out an entry, FTS5 needs the old text handed to it again.
    async create(transaction) {
      await transaction.batch([
        { sql: 'CREATE TABLE films (id TEXT PRIMARY KEY, title TEXT)' },
        {
          sql: "CREATE VIRTUAL TABLE films_fts USING fts5(title, content='films', content_rowid='rowid')",
        },
        {
          sql: `CREATE TRIGGER films_fts_ai AFTER INSERT ON films BEGIN
                INSERT INTO films_fts(rowid, title) VALUES (new.rowid, new.title); END`,
        },
        {
          sql: `CREATE TRIGGER films_fts_ad AFTER DELETE ON films BEGIN
                INSERT INTO films_fts(films_fts, rowid, title) VALUES ('delete', old.rowid, old.title); END`,
        },
      ]);
    },
  });
  await database.executeMany('INSERT INTO films VALUES (?, ?)', [
    ['a', 'The Northern Line'],
    ['b', 'Le Café du Nord'],
    ['c', 'Southern Line'],
  ]);
  await database.execute("DELETE FROM films WHERE id = 'c'");
  const find = async (words: string) => {
    const rows = await database.query(
      'SELECT id FROM films WHERE rowid IN (SELECT rowid FROM films_fts WHERE films_fts MATCH ?)',
      [words],
    );
    return rows.map((row) => readText(row, 'id'));
  };
  // The star matches beginnings of words, in either case. Film `c` had the word too, but is
  // deleted.
  expect(await find('line*')).toEqual(['a']);
  // The default tokenizer drops accents, so `cafe` finds `Café`.
  expect(await find('cafe*')).toEqual(['b']);
  await database.close();
});

test('a database knows when its file was deleted under it', async () => {
  const path = newPath();
  const database = await openDatabase(host, firstVersion(path));
  await databases.delete(path);
  await expect(columns(database)).rejects.toMatchObject({ code: 'DATABASE_CLOSED' });
  // Checked after the failed query, because it is that failure which tells the link that its
  // handle is gone.
  expect(database.isOpen).toBe(false);
});
