/*
 * Runs the indexing job on a playlist served by a worker, and reports its speed both in entries a
 * second and as a share of what writeAlone achieves. For that share, writeAgain reads the finished
 * catalogues back and has their rows written to new files. The long variant indexes a far larger
 * playlist once and reports how long the event loop was held up and how much memory was added.
 */
import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { Worker } from 'node:worker_threads';
import Sqlite from 'better-sqlite3';
import { createHost } from '../host/create_host.ts';
import { indexSourceJob } from '../src/indexing/reading/index_source_job.ts';
import type { SqlValue } from '../src/platform/host/databases.ts';
import { runJob } from '../src/platform/jobs/run_job.ts';
import { buildProgram } from '../test/build_program.ts';
import type { Measurement, MeasurementOptions } from '../tools/measurement.ts';
import { writeAlone } from './write_alone.ts';

const ENTRY_COUNT = 200_000;
const HUGE_COUNT = 2_600_000;
const ROUNDS = 3;
const MIB = 1_048_576;

/**
 * Each catalogue file with the table whose rows writeAgain copies from it.
 */
const TABLES = {
  'orvy_source_search.db': 'search_index_entries',
  'orvy_live_catalog.db': 'live_channels',
};

/** How fast a source gets into the catalogues, against SQLite's binding alone writing the same rows. */
export async function measure({ long }: MeasurementOptions): Promise<Measurement[]> {
  // In a thread of its own, so that producing the playlist doesn't hold up the event loop that
  // index watches.
  const provider = new Worker(await buildProgram('bench/playlist_provider.ts'));
  // The first message of the worker is its port. The number of entries wanted is then the path of
  // the address.
  const [port] = (await once(provider, 'message')) as [number];
  const url = `http://127.0.0.1:${port}`;
  let indexing = Infinity;
  let alone = Infinity;
  try {
    for (let round = 0; round < ROUNDS; round++) {
      const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
      const { durationMs } = await index(folder, `${url}/${ENTRY_COUNT}`, ENTRY_COUNT);
      indexing = Math.min(indexing, durationMs);
      // Has to stand between index and the removal of the folder, since it reads the files that
      // index left there.
      alone = Math.min(alone, writeAgain(folder));
      rmSync(folder, { recursive: true });
    }
    return [
      {
        name: 'Entries of a playlist of 200,000 indexed',
        value: ENTRY_COUNT / (indexing / 1000),
        unit: 'a second',
        atLeast: 5_000,
      },
      {
        name: 'The same as a share of what better-sqlite3 writes alone',
        value: (100 * alone) / indexing,
        unit: '%',
        atLeast: 60,
      },
      ...(long ? await measureHuge(`${url}/${HUGE_COUNT}`) : []),
    ];
  } finally {
    await provider.terminate();
  }
}

/**
 * Runs once, without a best of several, because it looks for the worst hold-up and the peak of
 * memory.
 */
async function measureHuge(url: string): Promise<Measurement[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
  const { longestHoldUpMs, memoryMib } = await index(folder, url, HUGE_COUNT);
  rmSync(folder, { recursive: true });
  return [
    {
      name: 'The longest hold-up of the app while 2,600,000 entries are indexed',
      value: longestHoldUpMs,
      unit: 'ms',
      atMost: 50,
    },
    {
      name: 'Memory that this takes at most',
      value: memoryMib,
      unit: 'MB',
      atMost: 500,
    },
  ];
}

/**
 * Indexes one playlist with a new host and returns the duration, the longest delay of the event
 * loop and the growth in memory. It throws unless the job accounts for every entry and has
 * reported progress.
 */
async function index(folder: string, m3uUrl: string, count: number) {
  const host = await createHost({ dataFolder: folder });
  const { support } = await host.files.folders();
  const memoryBefore = process.memoryUsage.rss();
  let memory = memoryBefore;
  // Also while nothing is told: the new rows take their places at the end.
  const watch = setInterval(() => {
    // The rss covers the whole process with all its threads. Sampling every 50 ms can miss a
    // shorter peak.
    memory = Math.max(memory, process.memoryUsage.rss());
  }, 50);
  let progressCount = 0;
  const delay = monitorEventLoopDelay({ resolution: 5 });
  delay.enable();
  const start = performance.now();
  const result = await runJob(
    host,
    indexSourceJob,
    {
      appSupportPath: support,
      sourceId: 's1',
      sourceName: 'Home',
      sourceKind: 'm3u',
      configValues: { m3uUrl },
      userAgent: 'bench',
      timeoutMs: 60_000,
    },
    {
      onProgress() {
        progressCount++;
      },
    },
  );
  const durationMs = performance.now() - start;
  // Stopped before the host closes, so closing doesn't count as a hold-up.
  delay.disable();
  clearInterval(watch);
  await host.close();
  // The series are found besides.
  const entries = result.titles - result.series + result.liveChannels;
  // With 150 titles, 10 of them series, and 60 live channels, the playlist had 200 entries.
  if (entries !== count) throw new Error('The index is not whole.');
  if (progressCount === 0) throw new Error('Nobody heard of the progress.');
  // The delay comes in nanoseconds and the memory in bytes, hence the divisions.
  return { durationMs, longestHoldUpMs: delay.max / 1e6, memoryMib: (memory - memoryBefore) / MIB };
}

/** The rows of the finished catalogues, into new ones with the same tables and indexes. */
function writeAgain(folder: string): number {
  let total = 0;
  for (const [fileName, table] of Object.entries(TABLES)) {
    const finished = new Sqlite(join(folder, 'support', fileName), { readonly: true });
    // As arrays, whose values fit the places of the insert by position. Everything is read into
    // memory before the writing starts.
    const rows = finished.prepare(`SELECT * FROM ${table}`).raw().all() as SqlValue[][];
    // The tables inside a full-text index, which creates them itself, have quoted names.
    const schema = finished
      .prepare(`SELECT sql FROM sqlite_master WHERE sql NOT LIKE 'CREATE TABLE ''%'`)
      .pluck()
      .all() as string[];
    // Indexes that SQLite makes by itself have a null in sql, which the condition drops as well.
    // They come back with their tables.
    finished.close();
    const places = rows[0]?.map(() => '?').join(', ');
    const insert = `INSERT OR REPLACE INTO ${table} VALUES (${places})`;
    // The new file lies in the folder itself and the finished one in its support folder, so the
    // same name doesn't clash.
    total += writeAlone(join(folder, fileName), { schema, insert, rows });
  }
  return total;
}
