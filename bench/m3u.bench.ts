import { once } from 'node:events';
import { createServer } from 'node:http';
import type { AddressInfo } from 'node:net';
import { Worker } from 'node:worker_threads';
import { buildProgram } from '../test/build_program.ts';
import type { Measurement } from '../tools/measurement.ts';
import type { ReadingResult, ReadingTask } from './m3u_reading.ts';

const ENTRY_COUNT = 500_000;
const ROUNDS = 9;

/** How fast a huge playlist becomes entries, against Node merely finding its lines. */
export async function measure(): Promise<Measurement[]> {
  const playlist = Buffer.from(makePlaylist());
  const server = createServer((_request, response) => response.end(playlist));
  server.listen(0, '127.0.0.1');
  await once(server, 'listening');
  const url = `http://127.0.0.1:${(server.address() as AddressInfo).port}/`;
  try {
    const { ratios, memoryGrowthMb } = await readInThread(url);
    return [
      {
        name: 'A playlist of 500,000 entries read, against Node finding its lines',
        // The rounds differ by what else the machine does; the best one would be luck.
        value: ratios.toSorted((a, b) => a - b)[Math.floor(ROUNDS / 2)] ?? Infinity,
        unit: 'times',
        atMost: 5,
      },
      {
        name: 'Memory that reading it takes at the end beyond that at the start',
        value: memoryGrowthMb,
        unit: 'MB',
        atMost: 4,
      },
    ];
  } finally {
    server.close();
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

function makePlaylist(): string {
  const entries = Array.from({ length: ENTRY_COUNT }, (_, index) => makeEntry(index));
  return `#EXTM3U url-tvg="http://guide.example/all.xml.gz"\n${entries.join('')}`;
}

/** Two channels, five films and three episodes in ten. */
function makeEntry(number: number): string {
  const place = number % 10;
  const [title, group, path] =
    place < 2
      ? [`FR| Chaîne ${number} HD`, 'FR| GENERAL', `live/anna/lamp/${number}.ts`]
      : place < 7
        ? [`Le film numéro ${number} (2011) 1080p`, 'FILMS VF', `movie/anna/lamp/${number}.mkv`]
        : [`La série S02E${number % 24}`, 'SERIES VF', `series/anna/lamp/${number}.mp4`];
  return (
    `#EXTINF:-1 tvg-id="channel${number}.example" tvg-name="${title}" ` +
    `tvg-logo="http://pictures.example/${number}.png" group-title="${group}",${title}\n` +
    `http://panel.example:8080/${path}\n`
  );
}
