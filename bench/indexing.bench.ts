import { once } from 'node:events';
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { monitorEventLoopDelay } from 'node:perf_hooks';
import { Worker } from 'node:worker_threads';
import Sqlite from 'better-sqlite3';
import { createHost } from '../host/create_host.ts';
import { indexSourceJob } from '../src/catalog/search_index/indexing/index_source_job.ts';
import { runJob } from '../src/platform/jobs/run_job.ts';
import type { SqlValue } from '../src/platform/host/databases.ts';
import type { Measurement, MeasurementOptions } from '../tools/measurement.ts';

const ENTRY_COUNT = 200_000;
const HUGE_COUNT = 2_600_000;
const CHUNK_SIZE = 500;
const ROUNDS = 3;
const MIB = 1_048_576;

const SETTINGS = ['PRAGMA journal_mode = WAL', 'PRAGMA synchronous = NORMAL'];
const TABLES = {
  'orvy_source_search.db': 'search_index_entries',
  'orvy_live_catalog.db': 'live_channels',
};

/** A provider in a thread of its own, which makes up as many entries as it is asked for. */
const PROVIDER = `
  const { parentPort } = require('node:worker_threads');
  const { Readable } = require('node:stream');
  const entry = (number) => {
    const place = number % 10;
    const [title, group, path] =
      place < 2
        ? ['FR| Chaîne ' + number + ' HD', 'FR| GENERAL', 'live/anna/lamp/' + number + '.ts']
        : place < 7
          ? ['Le film numéro ' + number + ' (2011) 1080p', 'FILMS VF', 'movie/anna/lamp/' + number + '.mkv']
          : ['La série S02E' + (number % 24), 'SERIES VF', 'series/anna/lamp/' + number + '.mp4'];
    return '#EXTINF:-1 tvg-id="channel' + number + '.example" tvg-name="' + title +
      '" tvg-logo="http://pictures.example/' + number + '.png" group-title="' + group + '",' +
      title + '\\nhttp://panel.example:8080/' + path + '\\n';
  };
  function* playlist(count) {
    yield '#EXTM3U\\n';
    for (let start = 0; start < count; start += 1000) {
      yield Array.from({ length: Math.min(1000, count - start) }, (_, index) => entry(start + index)).join('');
    }
  }
  const server = require('node:http').createServer((request, response) =>
    Readable.from(playlist(Number(request.url.slice(1)))).pipe(response));
  server.listen(0, '127.0.0.1', () => parentPort.postMessage(server.address().port));
`;

/** How fast a source gets into the catalogues, against SQLite's binding alone writing the same rows. */
export async function measure({ long }: MeasurementOptions): Promise<Measurement[]> {
  const provider = new Worker(PROVIDER, { eval: true });
  const [port] = (await once(provider, 'message')) as [number];
  const url = `http://127.0.0.1:${port}`;
  let indexing = Infinity;
  let alone = Infinity;
  try {
    for (let round = 0; round < ROUNDS; round++) {
      const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
      const { durationMs } = await index(folder, `${url}/${ENTRY_COUNT}`, ENTRY_COUNT);
      indexing = Math.min(indexing, durationMs);
      alone = Math.min(alone, writeAlone(folder));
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

async function index(folder: string, m3uUrl: string, count: number) {
  const host = await createHost({ dataFolder: folder });
  const { support } = await host.files.folders();
  const memoryBefore = process.memoryUsage.rss();
  let memory = memoryBefore;
  // Also while nothing is told: the new rows take their places at the end.
  const watch = setInterval(() => {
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
  delay.disable();
  clearInterval(watch);
  await host.close();
  if (result.titles + result.liveChannels !== count) throw new Error('The index is not whole.');
  if (progressCount === 0) throw new Error('Nobody heard of the progress.');
  return { durationMs, longestHoldUpMs: delay.max / 1e6, memoryMib: (memory - memoryBefore) / MIB };
}

/** The rows of the finished catalogues, into new ones with the same tables and indexes. */
function writeAlone(folder: string): number {
  let total = 0;
  for (const [fileName, table] of Object.entries(TABLES)) {
    const finished = new Sqlite(join(folder, 'support', fileName), { readonly: true });
    const rows = finished.prepare(`SELECT * FROM ${table}`).raw().all() as SqlValue[][];
    // The tables inside a full-text index, which creates them itself, have quoted names.
    const schema = finished
      .prepare(`SELECT sql FROM sqlite_master WHERE sql NOT LIKE 'CREATE TABLE ''%'`)
      .pluck()
      .all() as string[];
    finished.close();

    const database = new Sqlite(join(folder, fileName));
    for (const setting of SETTINGS) database.exec(setting);
    for (const sql of schema) database.exec(sql);
    const places = rows[0]?.map(() => '?').join(', ');
    const insert = database.prepare(`INSERT OR REPLACE INTO ${table} VALUES (${places})`);
    const write = database.transaction((chunk: readonly SqlValue[][]) => {
      for (const row of chunk) insert.run(row);
    });
    const start = performance.now();
    for (let at = 0; at < rows.length; at += CHUNK_SIZE) write(rows.slice(at, at + CHUNK_SIZE));
    total += performance.now() - start;
    database.close();
  }
  return total;
}
