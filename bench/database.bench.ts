/*
 * Writes the same 200,000 rows in two ways, through the app's openDatabase on thread databases and
 * through writeAlone, and reports the speed of the first as a share of the second. The rows are
 * made once, before any clock starts. Both ways take the table, the insert statement and the rows
 * from here, while the chunk size and settings come from write_alone.ts.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { dirname, join } from 'node:path';
import { createThreadDatabases } from '../host/databases/databases.ts';
import { openDatabase } from '../src/platform/database/open_database.ts';
import type { SqlValue } from '../src/platform/host/databases.ts';
import type { Measurement } from '../tools/measurement.ts';
import { CHUNK_SIZE, SETTINGS, writeAlone } from './write_alone.ts';

const ROW_COUNT = 200_000;
const ROUNDS = 8;

const TABLE = `CREATE TABLE titles (id TEXT PRIMARY KEY, source TEXT, kind TEXT, title TEXT,
  search_text TEXT, group_title TEXT, year INTEGER, stream INTEGER, url TEXT, adult INTEGER)`;
/**
 * Ten places for the ten columns of the table, filled by position from makeRow.
 */
const INSERT = 'INSERT OR REPLACE INTO titles VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)';

/** How fast a job writes many rows, against SQLite's binding alone doing the same. */
export async function measure(): Promise<Measurement[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
  const rows = Array.from({ length: ROW_COUNT }, (_, number) => makeRow(number));
  const table = { schema: [TABLE], insert: INSERT, rows };
  let alone = Infinity;
  let job = Infinity;
  try {
    // In turns, and the best of each: other programs disturb both alike.
    for (let round = 0; round < ROUNDS; round++) {
      // Every round gets new files, so neither way ever meets rows of an earlier round, which it
      // would have to replace.
      alone = Math.min(alone, writeAlone(join(folder, `alone_${round}.db`), table));
      job = Math.min(job, await writeAsJob(join(folder, `job_${round}.db`), rows));
    }
  } finally {
    rmSync(folder, { recursive: true });
  }
  // A share, so higher is better: 400 ms alone against 500 ms as a job gives 80 %, which just
  // passes.
  return [
    {
      name: '200,000 rows written by a job, against better-sqlite3 alone',
      value: (100 * alone) / job,
      unit: '%',
      atLeast: 80,
    },
  ];
}

async function writeAsJob(path: string, rows: readonly SqlValue[][]): Promise<number> {
  const folder = dirname(path);
  const databases = await createThreadDatabases({ support: folder, temporary: folder });
  const database = await openDatabase(
    { databases },
    {
      path,
      version: 1,
      // Applies the settings that are shared with write_alone.ts, so that a difference in them
      // doesn't count as a difference in speed.
      async configure(session) {
        for (const setting of SETTINGS) await session.query(setting);
      },
      async create(session) {
        await session.execute(TABLE);
      },
    },
  );
  // Starts after the database is open and its table exists, and ends before closing, so only the
  // writing is timed.
  const start = performance.now();
  for (let at = 0; at < rows.length; at += CHUNK_SIZE) {
    await database.executeMany(INSERT, rows.slice(at, at + CHUNK_SIZE));
  }
  const duration = performance.now() - start;
  await databases.close();
  return duration;
}

/**
 * The id contains the number and is thus unique, so no row replaces another. Years repeat after 70
 * rows: number 71 gets 1951.
 */
function makeRow(number: number): SqlValue[] {
  const title = `The Title Number ${number}`;
  const url = `http://panel.example/movie/user/word/${number}.mkv`;
  const year = 1950 + (number % 70);
  return [
    `movie_${number}`,
    'one',
    'movie',
    title,
    title.toLowerCase(),
    null,
    year,
    number,
    url,
    0,
  ];
}
