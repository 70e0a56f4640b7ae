/*
 * Leads the running app through the same round of pages twenty times and notes its memory after
 * each. A round opens a film from the home, plays it, leaves the player and visits the live and
 * settings pages. Growth is judged by the last reading against the second, so what the first round
 * loads once isn't taken for a leak.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import { fillDataFolder } from '../src/app/root/testing/fill_data_folder.ts';
import { RunningApp } from '../src/app/root/testing/running_app.ts';
import { sourceOf } from '../src/sources/testing/source_of.ts';
import { startWorld } from '../test/world/world.ts';
import type { Measurement } from '../tools/measurement.ts';
import { usedMemory } from './used_memory.ts';

const ROUNDS = 20;
const FILM = 'The Lamp at Grey Point';
const WATCHED_MS = 2000;

/** Whether Orvy can stay open for many evenings. */
export async function measure(): Promise<Measurement[]> {
  const dataFolder = await mkdtemp(join(tmpdir(), 'orvy_bench_'));
  const world = await startWorld();
  const panel = sourceOf('panel', { type: 'xtream', configValues: world.xtream.config });
  await fillDataFolder(dataFolder, [panel]);
  const app = await RunningApp.start({
    dataFolder,
    surface: 'desktop',
    backend: world.backend.url,
  });
  const memory: number[] = [];
  try {
    await app.sourcesAreRead();
    for (let round = 0; round < ROUNDS; round++) {
      await spendEvening(app.page);
      // The rss of this process comes in bytes and is divided to KiB before it is subtracted, so
      // the measuring process itself doesn't count.
      memory.push(usedMemory(process.pid) - process.memoryUsage().rss / 1024);
    }
  } finally {
    await app.close();
    await world.close();
    await rm(dataFolder, { recursive: true, maxRetries: 5 });
  }
  // With 500,000 after the second round, 600,000 after the last would give 1.2, the most that
  // passes.
  return [
    {
      name: `Memory after ${ROUNDS} rounds through all pages, against the second`,
      value: memory.at(-1)! / memory[1]!,
      unit: 'times',
      atMost: 1.2,
    },
  ];
}

async function spendEvening(page: Page): Promise<void> {
  // Locators are looked up anew at each use, so they can be made before their pages are open.
  const tab = (name: string) => page.getByText(name, { exact: true }).first();
  const home = page.getByRole('main', { name: 'Home' });
  // The home below the film's page has such a button too.
  const play = page.getByRole('button', { name: /^(Play|Resume)/ }).last();
  await tab('Home').click();
  await home.getByText(FILM).first().click();
  // Waits for the film's page, since until then the last such button could still be one of the
  // home.
  await page.getByRole('button', { name: 'Where to watch' }).waitFor();
  await play.click();
  await page.locator('canvas').waitFor();
  await wait(WATCHED_MS);
  await page.keyboard.press('Escape');
  // The button is back once the player is gone, and only then are the tabs pressed.
  await play.waitFor();
  await tab('Live').click();
  await wait(WATCHED_MS);
  await tab('Settings').click();
  await wait(WATCHED_MS);
}
