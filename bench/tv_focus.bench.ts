import { mkdtempSync, rmSync } from 'node:fs';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import react from '@vitejs/plugin-react';
import { chromium } from 'playwright-core';
import type { Page } from 'playwright-core';
import { build, preview } from 'vite';
import { findBrowser } from '../tools/find_browser.mjs';
import type { Measurement } from '../tools/measurement.ts';

const MOVES = 48;
/** People press slower than that, and the page has scrolled by then. */
const PAUSE_MS = 350;
const WAY = ['Right', 'Down', 'Down', 'Down', 'Left', 'Up', 'Up', 'Up'];

/** How long the focus of the remote takes on a page of 300 cards, from the key to its picture. */
export async function measure(): Promise<Measurement[]> {
  const folder = mkdtempSync(join(tmpdir(), 'orvy_bench_'));
  const options = {
    configFile: false,
    logLevel: 'error',
    root: 'bench/tv_focus_page',
    build: { outDir: folder },
  } as const;
  await build({ ...options, plugins: [react()] });
  const server = await preview({ ...options, preview: { host: '127.0.0.1', port: 0 } });
  const browser = await chromium.launch({ executablePath: findBrowser() });
  try {
    const page = await browser.newPage({
      viewport: { width: 960, height: 540 },
      deviceScaleFactor: 2,
    });
    await page.goto(server.resolvedUrls?.local[0] ?? '');
    const times = await moveAround(page);
    return [
      {
        name: 'From an arrow key to the painted focus among 300 cards, median',
        value: times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)] ?? Infinity,
        unit: 'ms',
        atMost: 16,
      },
    ];
  } finally {
    await browser.close();
    await server.close();
    rmSync(folder, { recursive: true });
  }
}

async function moveAround(page: Page): Promise<number[]> {
  await page.waitForFunction(() => document.activeElement?.hasAttribute('data-focus-id'));
  for (let move = 0; move < MOVES; move++) {
    await page.keyboard.press(`Arrow${WAY[move % WAY.length]}`);
    await page.waitForTimeout(PAUSE_MS);
  }
  return page.evaluate(() => window.focusTimesMs);
}
