import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import react from '@vitejs/plugin-react';
import { chromium, type Page } from 'playwright-core';
import { build, preview } from 'vite';
import { browserFlags } from '../host/window/browser_flags.ts';
import { TURN_MS } from '../src/orvy_design/hero/use_rotation.ts';
import { pictureAnswer } from '../test/world/film_database/film_pictures.ts';
import { StandInServer } from '../test/world/stand_in_server.ts';
import { findBrowser } from '../tools/find_browser.mjs';
import type { Measurement } from '../tools/measurement.ts';
import { countFrames } from './count_frames.ts';
import { usedMemory } from './used_memory.ts';

const WALKS = 6;
const ROWS = 20;
const STEPS_IN_ROW = 2;
/** Until the page has scrolled and the art has changed: people look before they press again. */
const PAUSE_MS = 300;
/** By then the first pictures have come. */
const CALM_MS = 2000;
const SCRIPT_RUNS = 10;

/** How smoothly the TV's home moves under the remote, what it does at rest, how much memory it fills and how fast scripts are there. */
export async function measure(): Promise<Measurement[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
  const options = {
    configFile: false,
    logLevel: 'error',
    root: 'bench/tv_home_page',
    build: { outDir: folder },
  } as const;
  await build({ ...options, plugins: [react()] });
  const server = await preview({ ...options, preview: { host: '127.0.0.1', port: 0 } });
  const address = new URL(server.resolvedUrls?.local[0] ?? '');
  const pictures = await servePictures(address.origin);
  const program = await chromium.launchServer({
    executablePath: findBrowser(),
    // As on a TV, not as for tests.
    ignoreDefaultArgs: true,
    args: [...browserFlags('tv', join(folder, 'profile')), '--headless', '--no-sandbox'],
  });
  try {
    const browser = await chromium.connect(program.wsEndpoint());
    const page = await browser.newPage({
      viewport: { width: 960, height: 540 },
      deviceScaleFactor: 2,
    });
    address.searchParams.set('pictures', pictures.origin);
    await page.goto(address.toString());
    await page.locator('[data-focus-id="hero:play"]').focus();
    await page.waitForTimeout(CALM_MS);
    const rest = await countFrames(page, () => page.waitForTimeout(TURN_MS));
    const readMemory = () => usedMemory(program.process().pid!);
    const memoryAtRest = readMemory();
    const memory: number[] = [];
    let onTime = 0;
    for (let walk = 0; walk < WALKS; walk++) {
      // The best walk: other programs only ever make it less smooth.
      const { drawn, dropped } = await countFrames(page, () => walkThrough(page));
      onTime = Math.max(onTime, drawn / (drawn + dropped));
      memory.push(readMemory());
    }
    const inPage: number[] = [];
    const inNode: number[] = [];
    for (let run = 0; run < SCRIPT_RUNS; run++) {
      inPage.push(await page.evaluate(makeObjects));
      inNode.push(makeObjects());
    }
    return [
      {
        name: "Frames that the TV's home draws at rest, while one title gives way to the next",
        value: rest.drawn,
        unit: 'frames',
        atMost: 150,
      },
      {
        name: "Frames on time while the focus walks through the TV's home",
        value: 100 * onTime,
        unit: '%',
        atLeast: 95,
      },
      {
        name: `Memory of the browser after ${WALKS} such walks, against the first`,
        value: memory.at(-1)! / memory[0]!,
        unit: 'times',
        atMost: 1.35,
      },
      {
        // Parts of the program count once for each process, so all of it would tell little.
        name: 'Memory that these walks have filled',
        value: (memory.at(-1)! - memoryAtRest) / 1024,
        unit: 'MB',
        atMost: 300,
      },
      {
        name: "Making many small objects in a TV's page, against Node",
        // The best of each: other programs disturb both alike.
        value: Math.min(...inPage) / Math.min(...inNode),
        unit: 'times',
        atMost: 0.5,
      },
    ];
  } finally {
    await program.close();
    await server.close();
    await pictures.close();
    rmSync(folder, { recursive: true, maxRetries: 5 });
  }
}

/** As the host does, for a page of another origin. */
async function servePictures(pageOrigin: string): Promise<StandInServer> {
  const server = await StandInServer.start();
  return server.serve('/image', ({ query }) => {
    const { headers, body } = pictureAnswer({ path: new URL(query.get('url') ?? '').pathname });
    const access = {
      'access-control-allow-origin': pageOrigin,
      'access-control-allow-credentials': 'true',
      'cache-control': 'max-age=3600',
    };
    return { headers: { ...headers, ...access }, body };
  });
}

/** Down all rows, some steps into each, and back to the top. */
async function walkThrough(page: Page): Promise<void> {
  const press = async (key: string): Promise<void> => {
    await page.keyboard.press(key);
    await page.waitForTimeout(PAUSE_MS);
  };
  for (let row = 0; row < ROWS; row++) {
    await press('ArrowDown');
    for (let step = 0; step < STEPS_IN_ROW; step++) await press('ArrowRight');
  }
  await press('Escape');
}

/** Milliseconds for small objects that live for a moment, as those of long lists do. Runs in the page, too. */
function makeObjects(): number {
  const begin = performance.now();
  let list: object[] = [];
  for (let round = 0; round < 20; round++) {
    list = [];
    for (let id = 0; id < 50_000; id++) list.push({ id, next: undefined });
  }
  return performance.now() - begin;
}
