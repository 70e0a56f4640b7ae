/*
 * Builds a page of cards into a temporary folder, serves it locally and times how long arrow keys
 * take to show their effect in the browser. Each way is walked once untimed, then in five timed
 * rounds, and the lowest of their medians is reported. Every walk begins where the last one ended,
 * so a way has to lead back to its start.
 */
import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import react from '@vitejs/plugin-react';
import { chromium } from 'playwright-core';
import type { Page } from 'playwright-core';
import { build, preview } from 'vite';
import { findBrowser } from '../tools/find_browser.mjs';
import type { Measurement } from '../tools/measurement.ts';
import { median } from './median.ts';
import { timeKeys } from './time_keys.ts';

const ROUNDS = 5;
/**
 * Right, three Down, Left and three Up close a loop, as do the pairs of Left and Right. A way that
 * ended elsewhere would take each round over other cards.
 */
const WAYS = {
  'among 300 cards': {
    way: ['Right', 'Down', 'Down', 'Down', 'Left', 'Up', 'Up', 'Up'],
    atMost: 20,
  },
  'into the rail and back': { way: ['Left', 'Right', 'Left', 'Right'], atMost: 16 },
};
/** Until the page has scrolled: people look before they press again. */
const PAUSE_MS = 350;

/** How long the focus of the remote takes in the TV shell, from the key to the screen. */
export async function measure(): Promise<Measurement[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
  // Build and preview share these, because the preview serves the very folder that the build
  // writes.
  const options = {
    configFile: false,
    logLevel: 'error',
    root: 'bench/tv_focus_page',
    build: { outDir: folder },
  } as const;
  await build({ ...options, plugins: [react()] });
  // Port 0 lets the system pick a free one, so the address has to be read from the server
  // afterwards.
  const server = await preview({ ...options, preview: { host: '127.0.0.1', port: 0 } });
  const browser = await chromium.launch({ executablePath: findBrowser() });
  try {
    const page = await browser.newPage({
      viewport: { width: 960, height: 540 },
      deviceScaleFactor: 2,
    });
    await page.goto(server.resolvedUrls?.local[0] ?? '');
    // Keys pressed before a card has the focus would not start from the known place.
    await page.waitForSelector('[data-focus-id]:focus');
    const measurements: Measurement[] = [];
    for (const [where, { way, atMost }] of Object.entries(WAYS)) {
      await moveAround(page, way);
      // The best round: other programs only ever make it slower.
      let best = Infinity;
      for (let round = 0; round < ROUNDS; round++) {
        best = Math.min(best, median(await timeKeys(page, () => moveAround(page, way))));
      }
      const name = `From an arrow key to the painted focus ${where}, median`;
      measurements.push({ name, value: best, unit: 'ms', atMost });
    }
    return measurements;
  } finally {
    await browser.close();
    await server.close();
    rmSync(folder, { recursive: true });
  }
}

async function moveAround(page: Page, way: readonly string[]): Promise<void> {
  for (const direction of way) {
    await page.keyboard.press(`Arrow${direction}`);
    await page.waitForTimeout(PAUSE_MS);
  }
}
