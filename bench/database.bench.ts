import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import Sqlite from 'better-sqlite3';
import { createThreadDatabases } from '../host/databases/databases.ts';
import { openDatabase } from '../src/platform/database/open_database.ts';
import type { SqlValue } from '../src/platform/host/databases.ts';
import type { Measurement } from '../tools/measurement.ts';

const ROW_COUNT = 200_000;
const CHUNK_SIZE = 500;
const ROUNDS = 8;

const SETTINGS = ['PRAGMA journal_mode = WAL', 'PRAGMA synchronous = NORMAL'];
const TABLE = `CREATE TABLE titles (id TEXT PRIMARY KEY, source TEXT, kind TEXT, title TEXT,
  search_text TEXT, group_title TEXT, year INTEGER, stream INTEGER, url TEXT, adult INTEGER)`;
const INSERT = 'INSERT OR REPLACE INTO titles VALUES (?, ?, ?, ?, ?, ?, ?, ?, ?, ?)';

/** How fast a job writes many rows, against SQLite's binding alone doing the same. */
export async function measure(): Promise<Measurement[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
  const chunks = makeChunks();
  let alone = Infinity;
  let job = Infinity;
  try {
    // In turns, and the best of each: other programs disturb both alike.
    for (let round = 0; round < ROUNDS; round++) {
      alone = Math.min(alone, writeAlone(join(folder, `alone_${round}.db`), chunks));
      job = Math.min(job, await writeAsJob(join(folder, `job_${round}.db`), chunks));
    }
  } finally {
    rmSync(folder, { recursive: true });
  }
  return [
    {
      name: '200,000 rows written by a job, against better-sqlite3 alone',
      value: (100 * alone) / job,
      unit: '%',
      atLeast: 80,
    },
  ];
}

function writeAlone(path: string, chunks: readonly SqlValue[][][]): number {
  const database = new Sqlite(path);
  for (const setting of SETTINGS) database.exec(setting);
  database.exec(TABLE);
  const start = performance.now();
  const insert = database.prepare(INSERT);
  const write = database.transaction((rows: readonly SqlValue[][]) => {
    for (const row of rows) insert.run(row);
  });
  for (const chunk of chunks) write(chunk);
  const duration = performance.now() - start;
  database.close();
  return duration;
}

async function writeAsJob(path: string, chunks: readonly SqlValue[][][]): Promise<number> {
  const databases = createThreadDatabases();
  const database = await openDatabase(
    { databases },
    {
      path,
      version: 1,
      async configure(session) {
        for (const setting of SETTINGS) await session.query(setting);
      },
      async create(session) {
        await session.execute(TABLE);
      },
    },
  );
  const start = performance.now();
  for (const chunk of chunks) await database.executeMany(INSERT, chunk);
  const duration = performance.now() - start;
  await databases.close();
  return duration;
}

function makeChunks(): SqlValue[][][] {
  return Array.from({ length: ROW_COUNT / CHUNK_SIZE }, (_, chunk) =>
    Array.from({ length: CHUNK_SIZE }, (__, index) => makeRow(chunk * CHUNK_SIZE + index)),
  );
}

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
