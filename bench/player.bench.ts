import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium, type Page } from 'playwright-core';
import { startWorld } from '../test/world/world.ts';
import { findBrowser } from '../tools/find_browser.mjs';
import type { Measurement } from '../tools/measurement.ts';

/** Where the workbench looks for its media. */
const WORLD_PORT = 47_810;
const ROUNDS = 5;
const READY = /^Orvy is ready: (\S+)/m;

const TITLES = [
  { name: 'a film', button: 'A film that was seen', alone: 'A film' },
  { name: 'a channel', button: 'A channel', alone: 'A channel' },
] as const;

/** How long people look at a black picture, against the engine alone. */
export async function measure(): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy_bench_'));
  const world = await startWorld(WORLD_PORT);
  const words = ['--workbench', '--no-window', '--data', folder];
  const host = spawn(process.execPath, ['dist/host/main.js', ...words], {
    stdio: ['ignore', 'pipe', 2],
  });
  const [line] = (await once(host.stdout!, 'data')) as [Buffer];
  const browser = await chromium.launch({ executablePath: findBrowser(), chromiumSandbox: false });
  try {
    const page = await browser.newPage();
    await page.goto(READY.exec(line.toString())?.[1] ?? '');
    await page.waitForURL(({ search }) => !search.includes('token'));
    const figures: Measurement[] = [];
    for (const { name, button, alone } of TITLES) {
      const player: number[] = [];
      const engine: number[] = [];
      for (let round = 0; round < ROUNDS; round++) {
        player.push(await timeToPicture(page, 'Player: films and channels', button));
        engine.push(await timeToPicture(page, 'Player: its engine alone', alone));
      }
      figures.push({
        name: `From the launch of ${name} to its picture, against the engine alone`,
        // The best of each: other programs disturb both alike.
        value: Math.min(...player) / Math.min(...engine),
        unit: 'times',
        atMost: 1.5,
      });
    }
    return figures;
  } finally {
    await browser.close();
    host.kill();
    await once(host, 'exit');
    await world.close();
    await rm(folder, { recursive: true, maxRetries: 5 });
  }
}

async function timeToPicture(page: Page, item: string, button: string): Promise<number> {
  const query = new URLSearchParams({ item, surface: 'desktop', alone: '' });
  await page.goto(`${new URL(page.url()).origin}/workbench.html?${query}`);
  await page.getByRole('button', { name: button, exact: true }).click();
  const picture = await page.waitForFunction(
    () => {
      const canvas = document.querySelector('canvas');
      const context = new OffscreenCanvas(1, 1).getContext('2d');
      if (!canvas || !context) return 0;
      context.drawImage(canvas, 0, 0, 1, 1);
      const [red = 0, green = 0, blue = 0] = context.getImageData(0, 0, 1, 1).data;
      const [launch] = performance.getEntriesByName('playback launched');
      return red + green + blue > 0 && launch ? performance.now() - launch.startTime : 0;
    },
    undefined,
    { polling: 'raf' },
  );
  return picture.jsonValue();
}
