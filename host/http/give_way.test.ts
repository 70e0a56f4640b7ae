/*
 * Measures how givingWay shares a line, on a simulated clock that moves on when a chunk arrives or
 * the code waits, so an hour passes without real waiting. The source never ends, and each test
 * says in which seconds something else lacks data.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { givingWay } from './give_way.ts';

const CHUNK = Buffer.alloc(64_000);
/** 50 Mbit/s */
const CHUNK_MS = 10;

let now = 0;
vi.mock('node:timers/promises', () => ({
  setTimeout: async (ms: number) => {
    // At least 1 ms, so that the clock moves on even when no time or a negative one is asked for.
    now += Math.max(1, ms);
  },
}));
beforeEach(() => {
  now = 0;
  vi.spyOn(performance, 'now').mockImplementation(() => now);
});
afterEach(() => vi.restoreAllMocks());

async function* arriving(): AsyncGenerator<Buffer> {
  for (;;) {
    now += CHUNK_MS;
    yield CHUNK;
  }
}

/** How many kilobytes of a list have come by the end of each second. */
async function read(seconds: number, lacksData: (second: number) => boolean): Promise<number[]> {
  const loaded = Array.from({ length: seconds }, () => 0);
  let bytes = 0;
  const lacksNow = async () => lacksData(Math.floor(now / 1000));
  for await (const chunk of givingWay({ destroyed: false }, arriving(), lacksNow)) {
    if (now >= seconds * 1000) break;
    bytes += chunk.length;
    // Fills up to the end, so a second without a chunk keeps the total before it.
    loaded.fill(bytes / 1000, Math.floor(now / 1000));
  }
  return loaded;
}

test('a list comes at full speed while nothing lacks data', async () => {
  // 999 chunks of 64 KB arrive before the tenth second ends: 63,936.
  expect((await read(10, () => false)).at(-1)).toBeGreaterThan(63_000);
});

test('while something lacks data all the time, a list goes on, and 100 MB come within the hour', async () => {
  const loaded = await read(3600, () => true);
  // 8,192 bytes per 250 ms are about 32.8 KB a second, at best some 118,000 KB an hour.
  expect(loaded.at(-1)).toBeGreaterThan(100_000);
  expect(loaded[99]).toBeLessThan(4000);
  // One chunk uses up nearly eight looks, about two seconds, so shorter steps could show no
  // growth.
  for (let second = 10; second < 3600; second += 10) {
    expect(loaded[second]).toBeGreaterThan(loaded[second - 10]!);
  }
});

test('what has just enough again keeps the line, and a good line soon serves both', async () => {
  // Four seconds are about 16 looks, fewer than the 24 of a long lack, so the share grows by 1.2 a
  // look.
  const loaded = await read(30, (second) => second < 4);
  expect(loaded[5]! - loaded[3]!).toBeLessThan(300);
  expect(loaded[29]! - loaded[28]!).toBeGreaterThan(6000);
});

test('after a long lack a list gets faster only slowly, as the line may be weak', async () => {
  // About 40 looks make a long lack, so growth is 1.05 a look.
  const loaded = await read(60, (second) => second < 10);
  expect(loaded[15]! - loaded[10]!).toBeLessThan(500);
  expect(loaded.at(-1)).toBeGreaterThan(50_000);
});

test('a channel that lacks data before each of its parts holds up no list on a good line', async () => {
  const loaded = await read(60, (second) => second % 6 >= 3);
  expect(loaded.at(-1)).toBeGreaterThan(50_000);
});
