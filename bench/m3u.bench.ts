import { once } from 'node:events';
import { get, type IncomingMessage } from 'node:http';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { Worker } from 'node:worker_threads';
import { createHttp } from '../host/http/http.ts';
import { Address } from '../src/platform/address/address.ts';
import { m3uEntryStream } from '../src/sources/m3u/m3u_entries.ts';
import type { Measurement } from '../tools/measurement.ts';

const ENTRY_COUNT = 500_000;
const ROUNDS = 10;
const MIB = 1_048_576;

/** A provider in a thread of its own, so that its work isn't taken for the app's. */
const PROVIDER = `
  const { parentPort, workerData } = require('node:worker_threads');
  const server = require('node:http').createServer((_request, response) => response.end(workerData));
  server.listen(0, '127.0.0.1', () => parentPort.postMessage(server.address().port));
`;

/** How fast a huge playlist becomes entries, against Node merely finding its lines. */
export async function measure(): Promise<Measurement[]> {
  const provider = new Worker(PROVIDER, {
    eval: true,
    workerData: new TextEncoder().encode(makePlaylist()),
  });
  const [port] = (await once(provider, 'message')) as [number];
  const url = `http://127.0.0.1:${port}/`;
  let finding = Infinity;
  let reading = Infinity;
  try {
    // In turns, and the best of each: other programs disturb both alike.
    for (let round = 0; round < ROUNDS; round++) {
      finding = Math.min(finding, await findLines(url));
      reading = Math.min(reading, await readEntries(url));
    }
    if (process.env.SHOW) console.log(finding, reading);
    return [
      {
        name: 'A playlist of 500,000 entries read, against Node finding its lines',
        value: reading / finding,
        unit: 'times',
        atMost: 5,
      },
      {
        name: 'Memory held at the end of that playlist beyond that held at its start',
        value: await memoryGrowth(url),
        unit: 'MB',
        atMost: 4,
      },
    ];
  } finally {
    await provider.terminate();
  }
}

async function findLines(url: string): Promise<number> {
  const start = performance.now();
  const [answer] = (await once(get(url), 'response')) as [IncomingMessage];
  const decoder = new TextDecoder();
  let lines = 0;
  for await (const chunk of answer) {
    const text = decoder.decode(chunk as Buffer, { stream: true });
    for (let at = text.indexOf('\n'); at !== -1; at = text.indexOf('\n', at + 1)) lines++;
  }
  const duration = performance.now() - start;
  if (lines !== 2 * ENTRY_COUNT + 1) throw new Error('The playlist is not whole.');
  return duration;
}

async function readEntries(url: string, look?: (count: number) => void): Promise<number> {
  const http = await createHttp();
  const options = { userAgent: 'bench', timeoutMs: 60_000 };
  const start = performance.now();
  let count = 0;
  for await (const entries of m3uEntryStream(http, Address.parse(url)!, options)) {
    count += entries.length;
    look?.(count);
  }
  const duration = performance.now() - start;
  await http.close();
  if (count !== ENTRY_COUNT) throw new Error('The playlist is not whole.');
  return duration;
}

/** From the first tenth of the playlist to the last. */
async function memoryGrowth(url: string): Promise<number> {
  setFlagsFromString('--expose-gc');
  const collectGarbage = runInNewContext('gc') as () => void;
  const held: number[] = [];
  await readEntries(url, (count) => {
    if (count < (ENTRY_COUNT / 10) * (1 + 8 * held.length)) return;
    collectGarbage();
    const { heapUsed, arrayBuffers } = process.memoryUsage();
    held.push((heapUsed + arrayBuffers) / MIB);
  });
  const [first = 0, last = Infinity] = held;
  return last - first;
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
