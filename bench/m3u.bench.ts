import { once } from 'node:events';
import { Worker } from 'node:worker_threads';
import { M3uSourceAdapter } from '../src/sources/m3u/m3u_source_adapter.ts';
import { buildProgram } from '../test/build_program.ts';
import { startTemporaryHost } from '../test/temporary_host.ts';
import type { Measurement } from '../tools/measurement.ts';
import type { ReadingResult, ReadingTask } from './m3u_reading.ts';
import { median } from './median.ts';
import { playlistEntry } from './playlist_entry.ts';
import { serveInThread } from './serve_in_thread.ts';
import { watchTasks } from './watch_tasks.ts';

const ENTRY_COUNT = 500_000;
const ROUNDS = 15;

/** How fast a huge playlist becomes entries, and whether the app stays awake while it gets its channels. */
export async function measure(): Promise<Measurement[]> {
  const provider = await serveInThread(new TextEncoder().encode(makePlaylist()));
  try {
    const { ratios, memoryGrowthMb } = await readInThread(provider.url);
    return [
      {
        name: 'A playlist of 500,000 entries read, against Node finding its lines',
        // The rounds differ by what else the machine does; the best one would be luck.
        value: median(ratios),
        unit: 'times',
        atMost: 6,
      },
      {
        name: 'Memory that reading it takes at the end beyond that at the start',
        value: memoryGrowthMb,
        unit: 'MB',
        atMost: 4,
      },
      {
        name: "Longest task of the app's event loop while it gets the 100,000 channels",
        value: median(await longestTasks(provider.url)),
        unit: 'ms',
        atMost: 50,
      },
    ];
  } finally {
    await provider.close();
  }
}

/** Built and in a thread, as the app's own jobs are. */
async function readInThread(url: string): Promise<ReadingResult> {
  const workerData: ReadingTask = { url, entryCount: ENTRY_COUNT, rounds: ROUNDS };
  const thread = new Worker(await buildProgram('bench/m3u_reading.ts'), { workerData });
  const [result] = (await once(thread, 'message')) as [ReadingResult];
  await thread.terminate();
  return result;
}

async function longestTasks(m3uUrl: string): Promise<number[]> {
  const { host, end } = await startTemporaryHost();
  const longest: number[] = [];
  try {
    for (let round = 0; round < ROUNDS; round++) {
      const adapter = new M3uSourceAdapter(host);
      const watch = watchTasks();
      const options = { userAgent: 'bench', timeoutMs: 60_000 };
      const { channels } = await adapter.fetchLiveCatalog({ m3uUrl }, options);
      longest.push(watch.end());
      if (channels.length !== ENTRY_COUNT / 5) throw new Error('The playlist is not whole.');
    }
  } finally {
    await end();
  }
  return longest;
}

function makePlaylist(): string {
  const entries = Array.from({ length: ENTRY_COUNT }, (_, index) => playlistEntry(index));
  return `#EXTM3U url-tvg="http://guide.example/all.xml.gz"\n${entries.join('')}`;
}
