import { mkdir, mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { createPreferences } from '../host/preferences/preferences.ts';
import { fillDataFolder } from '../src/app/root/testing/fill_data_folder.ts';
import { RunningApp } from '../src/app/root/testing/running_app.ts';
import { GUEST_KEY } from '../src/sources/store/storage_keys.ts';
import { sourceOf } from '../src/sources/testing/source_of.ts';
import { startWorld, type World } from '../test/world/world.ts';
import type { Measurement } from '../tools/measurement.ts';
import { median } from './median.ts';
import { timeKeys } from './time_keys.ts';
import { makeBrowser, seeRows, startApp } from './time_to_picture.ts';
import { usedMemory } from './used_memory.ts';

const SMALL = 200;
const LARGE = 200_000;
const AT_ONCE = 1000;
const STARTS = 5;
const ROUNDS = 4;
const PAUSE_MS = 350;
const READING_TIMEOUT_MS = 600_000;
const FILMS = 'Movies from your sources';

interface Figures {
  readonly startMs: number;
  readonly memory: number;
  readonly keyMs: number;
}

/** Whether a TV feels the same with a thousand times as many channels and titles. */
export async function measure(): Promise<Measurement[]> {
  const world = await startWorld();
  try {
    const small = await liveWith(SMALL, world);
    const large = await liveWith(LARGE, world);
    return [
      {
        name: 'A second start until home, with 200,000 channels and titles against 200',
        value: large.startMs / small.startMs,
        unit: 'times',
        atMost: 1.2,
      },
      {
        name: 'Memory once each tab was open, with 200,000 against 200',
        value: large.memory / small.memory,
        unit: 'times',
        atMost: 1.4,
      },
      {
        name: 'From an arrow key to the painted focus while 200,000 are read anew, median',
        value: large.keyMs,
        unit: 'ms',
        atMost: 16,
      },
    ];
  } finally {
    await world.close();
  }
}

async function liveWith(count: number, world: World): Promise<Figures> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy_bench_'));
  const dataFolder = join(folder, 'data');
  const path = `/${count}.m3u`;
  const { server } = world.media;
  server.serve(path, () => ({ body: playlistOf(count, server.origin) }));
  const configValues = { m3uUrl: `${server.origin}${path}` };
  try {
    await mkdir(dataFolder);
    await fillDataFolder(dataFolder, [sourceOf('list', { type: 'm3u', configValues })]);
    await withApp(dataFolder, async () => untilRead(dataFolder));
    const browser = await makeBrowser(folder);
    const starts: number[] = [];
    for (let start = 0; start < STARTS; start++) {
      const { ms } = await startApp(folder, browser, seeRows([FILMS]), ['--surface', 'tv']);
      starts.push(ms);
    }
    const memory = await withApp(dataFolder, async (tv) => {
      await openTabs(tv);
      return usedMemory(process.pid) - process.memoryUsage().rss / 1024;
    });
    await forgetWhenRead(dataFolder);
    const keyMs = await withApp(dataFolder, (tv) => timeKeysWhileReading(tv, dataFolder));
    return { startMs: Math.min(...starts), memory, keyMs };
  } finally {
    await rm(folder, { recursive: true, maxRetries: 5 });
  }
}

function* entriesOf(count: number, origin: string): Generator<string> {
  for (let number = 0; number < count; number++) {
    yield `#EXTINF:-1 group-title="Group ${number % 100}",Channel ${number}\n${origin}/live/harbour.ts?n=${number}\n`;
    yield `#EXTINF:-1 group-title="Films",Evening Film ${number} (2011)\n${origin}/movie/film.mkv?n=${number}\n`;
  }
}

async function* playlistOf(count: number, origin: string): AsyncGenerator<Uint8Array> {
  yield Buffer.from('#EXTM3U\n');
  let piece: string[] = [];
  for (const entry of entriesOf(count, origin)) {
    piece.push(entry);
    if (piece.length < AT_ONCE) continue;
    yield Buffer.from(piece.join(''));
    piece = [];
  }
  yield Buffer.from(piece.join(''));
}

async function withApp<T>(dataFolder: string, work: (tv: Page) => Promise<T>): Promise<T> {
  const app = await RunningApp.start({ dataFolder, surface: 'tv' });
  try {
    await app.page.getByRole('main', { name: 'Home' }).locator('[data-focus-id]:focus').waitFor();
    return await work(app.page);
  } finally {
    await app.close();
  }
}

async function untilRead(dataFolder: string): Promise<void> {
  const end = Date.now() + READING_TIMEOUT_MS;
  while (!(await isRead(dataFolder))) {
    if (Date.now() > end) throw new Error('The playlist was not read.');
    await wait(1000);
  }
  // What follows the reading: groups, languages, the guide.
  await wait(10_000);
}

/** The newest line of the preferences tells. */
async function isRead(dataFolder: string): Promise<boolean> {
  const text = await readFile(join(dataFolder, 'preferences.jsonl'), 'utf8');
  const sources = text.split('\n').findLast((line) => line.includes(GUEST_KEY)) ?? '';
  return /"indexState\W+ready/.test(sources) && sources.includes('lastIndexedAt');
}

/** So that the next start reads the source anew. */
async function forgetWhenRead(dataFolder: string): Promise<void> {
  const preferences = await createPreferences(dataFolder);
  const stored = (await preferences.readAll())[GUEST_KEY];
  const [source] = JSON.parse(String(stored)) as Record<string, unknown>[];
  delete source?.lastIndexedAt;
  await preferences.write(GUEST_KEY, JSON.stringify([source]));
  await preferences.close();
}

async function timeKeysWhileReading(tv: Page, dataFolder: string): Promise<number> {
  // The best round: other programs only ever make it slower.
  let best = Infinity;
  for (let round = 0; round < ROUNDS && !(await isRead(dataFolder)); round++) {
    best = Math.min(best, median(await timeKeys(tv, () => moveAround(tv))));
  }
  return best;
}

async function moveAround(tv: Page): Promise<void> {
  for (const direction of ['Right', 'Right', 'Down', 'Right', 'Left', 'Up', 'Left', 'Left']) {
    await tv.keyboard.press(`Arrow${direction}`);
    await wait(PAUSE_MS);
  }
}

async function openTabs(tv: Page): Promise<void> {
  const open = async (tab: string): Promise<void> => {
    await tv.locator(`[data-focus-id="rail:${tab}"]`).click();
    await wait(3000);
  };
  for (const tab of ['Search', 'Settings', 'Live']) await open(tab);
  await tv.keyboard.press('Escape');
  await tv.keyboard.press('Escape');
  await open('Home');
  await tv.getByRole('heading', { name: FILMS }).waitFor();
}
