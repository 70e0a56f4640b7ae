import { once } from 'node:events';
import { get, type IncomingMessage } from 'node:http';
import { setFlagsFromString } from 'node:v8';
import { runInNewContext } from 'node:vm';
import { parentPort, workerData } from 'node:worker_threads';
import { createHttp } from '../host/http/http.ts';
import { Address } from '../src/platform/address/address.ts';
import { m3uEntryStream } from '../src/sources/m3u/client/m3u_entries.ts';
import { median } from './median.ts';

/** What the thread of `m3u.bench.ts` is told, and what it answers. */
export interface ReadingTask {
  readonly url: string;
  readonly entryCount: number;
  readonly rounds: number;
}

export interface ReadingResult {
  /** Of each round: how many times longer reading took than finding the lines. */
  readonly ratios: readonly number[];
  /** Held near the end of the playlist beyond what was held near its start. */
  readonly memoryGrowthMb: number;
}

const MIB = 1_048_576;
/** What is just on its way differs by some megabytes each time. */
const LOOKS = 20;
const READINGS = 3;

const { url, entryCount, rounds } = workerData as ReadingTask;

const ratios: number[] = [];
for (let round = 0; round < rounds; round++) {
  const finding = await timeOf(findLines);
  ratios.push((await timeOf(readEntries)) / finding);
}
const growths: number[] = [];
for (let reading = 0; reading < READINGS; reading++) growths.push(await measureMemory());
const result: ReadingResult = { ratios, memoryGrowthMb: median(growths) };
parentPort?.postMessage(result);

async function timeOf(work: () => Promise<void>): Promise<number> {
  const start = performance.now();
  await work();
  return performance.now() - start;
}

async function findLines(): Promise<void> {
  const [answer] = (await once(get(url), 'response')) as [IncomingMessage];
  const decoder = new TextDecoder();
  let lines = 0;
  for await (const chunk of answer) {
    const text = decoder.decode(chunk as Buffer, { stream: true });
    for (let at = text.indexOf('\n'); at !== -1; at = text.indexOf('\n', at + 1)) lines++;
  }
  if (lines <= 2 * entryCount) throw new Error('The playlist is not whole.');
}

async function readEntries(onCount?: (count: number) => void): Promise<void> {
  const http = await createHttp();
  const options = { userAgent: 'bench', timeoutMs: 60_000 };
  let count = 0;
  for await (const entries of m3uEntryStream(http, Address.parse(url)!, options)) {
    count += entries.length;
    onCount?.(count);
  }
  await http.close();
  if (count !== entryCount) throw new Error('The playlist is not whole.');
}

async function measureMemory(): Promise<number> {
  setFlagsFromString('--expose-gc');
  const collectGarbage = runInNewContext('gc') as () => void;
  const held: number[] = [];
  await readEntries((count) => {
    const isNearEnd = held.length >= LOOKS;
    const share = (isNearEnd ? 0.6 : 0.05) + held.length / 100;
    if (held.length === 2 * LOOKS || count < entryCount * share) return;
    collectGarbage();
    const { heapUsed, arrayBuffers } = process.memoryUsage();
    held.push((heapUsed + arrayBuffers) / MIB);
  });
  if (held.length < 2 * LOOKS) throw new Error('The playlist came in too few pieces.');
  return median(held.slice(LOOKS)) - median(held.slice(0, LOOKS));
}
