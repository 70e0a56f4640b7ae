import { resolve } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { chromium } from 'playwright-core';
import { HostEventHub } from '../host/host_event_hub.ts';
import { createMedia } from '../host/media/media.ts';
import { startServer } from '../host/server/server.ts';
import type { Host } from '../src/platform/host/host.ts';
import { findBrowser } from '../tools/find_browser.mjs';
import type { Measurement, MeasurementOptions } from '../tools/measurement.ts';
import { usedMemory } from './used_memory.ts';

const FILMS = [
  { name: '1080p25', file: '1080p25.mkv', width: 1920, height: 1080, rate: 25, atLeast: 99 },
  { name: '720p50', file: '720p50.mpegts', width: 1280, height: 720, rate: 50, atLeast: 95 },
] as const;

const WARM_UP_MS = 3000;
const PLAYED_MS = 15_000;
const LONG_MINUTES = 10;

interface Player {
  open(film: (typeof FILMS)[number]): Promise<void>;
  /** Pictures shown, and lost anywhere between the decoder and the canvas. */
  count(): Promise<{ shown: number; lost: number }>;
  close(): Promise<void>;
}

/** How much of a film reaches the window, through the engine's process and the page. */
export async function measure({ long }: MeasurementOptions): Promise<Measurement[]> {
  const player = await startPlayer();
  try {
    const figures: Measurement[] = [];
    for (const film of FILMS) {
      const name = `Pictures shown of a ${film.name} film`;
      figures.push({
        name,
        value: await shareShown(player, film),
        unit: '%',
        atLeast: film.atLeast,
      });
    }
    if (long) figures.push(await memoryGrowth(player));
    return figures;
  } finally {
    await player.close();
  }
}

async function shareShown(player: Player, film: (typeof FILMS)[number]): Promise<number> {
  await player.open(film);
  await wait(WARM_UP_MS);
  const before = await player.count();
  await wait(PLAYED_MS);
  const after = await player.count();
  const shown = after.shown - before.shown;
  if (shown < (PLAYED_MS / 1000) * film.rate * 0.5) throw new Error(`${film.name} hardly played`);
  return (100 * shown) / (shown + after.lost - before.lost);
}

async function memoryGrowth(player: Player): Promise<Measurement> {
  await player.open(FILMS[0]);
  const minutes: number[] = [];
  for (let minute = 0; minute < LONG_MINUTES; minute++) {
    await wait(60_000);
    minutes.push(usedMemory(process.pid));
  }
  // Lowest values, because collected garbage comes and goes.
  const start = Math.min(...minutes.slice(0, 3));
  const end = Math.min(...minutes.slice(-3));
  const name = `Memory after ${LONG_MINUTES} minutes of playing, against the first ones`;
  return { name, value: (100 * end) / start, unit: '%', atMost: 105 };
}

/** The player of the workbench, filling a window of the film's size. */
async function startPlayer(): Promise<Player> {
  const server = await startServer({ pageFolder: resolve('dist/page') });
  const events = new HostEventHub();
  const media = await createMedia(events, server.access);
  server.serve({ media, listen: events.listen.bind(events) } as unknown as Host);
  const browser = await chromium.launch({ executablePath: findBrowser(), chromiumSandbox: false });
  const page = await browser.newPage();
  const entrance = server.newAddress('/workbench.html');
  await page.goto(entrance);
  await page.waitForURL((url) => url.pathname === '/workbench.html');
  let player = 0;
  events.listen('media', (event) => (player = event.player));
  const numberOf = async (property: string): Promise<number> =>
    Number((await media.getProperty(player, property)) ?? 0);
  return {
    async open({ file, width, height }) {
      await page.setViewportSize({ width, height });
      await page.goto(`${server.access.pageOrigin}/workbench.html?item=Player&alone`);
      await page.getByLabel('Address').fill(resolve(`bench/media_films/${file}`));
      await page.getByRole('button', { name: 'Open' }).click();
      await page.locator('output').waitFor();
      await media.setProperty(player, 'loop-file', 'inf');
    },
    async count() {
      const text = (await page.locator('output').textContent()) ?? '';
      const [shown = 0, missed = 0] = (text.match(/\d+/g) ?? []).map(Number);
      const late = await numberOf('frame-drop-count');
      return { shown, lost: missed + late + (await numberOf('decoder-frame-drop-count')) };
    },
    async close() {
      await browser.close();
      await server.close();
      await media.close();
    },
  };
}
