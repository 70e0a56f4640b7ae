import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { chromium } from 'playwright-core';
import type { Page } from 'playwright-core';
import { closeServer, listenOnLoopback, portOf } from '../host/server/loopback_server.ts';
import { findBrowser } from '../tools/find_browser.mjs';
import type { Measurement } from '../tools/measurement.ts';

const STARTS = 9;
const EMPTY_PAGE = '<!doctype html><title>Empty</title><p>.</p>';

/** How soon the app's first page is painted when Orvy ran before, against a page with one dot. */
export async function measure(): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy_bench_'));
  const emptyServer = await listenOnLoopback((_, response) => {
    response.setHeader('content-type', 'text/html').end(EMPTY_PAGE);
  });
  const emptyAddress = `http://127.0.0.1:${portOf(emptyServer)}/`;
  const app: number[] = [];
  const empty: number[] = [];
  try {
    // The first one fills the browser's caches and the data folder.
    for (let start = 0; start <= STARTS; start++) {
      const times = await startOnce(folder, emptyAddress, start % 2 === 0);
      if (start === 0) continue;
      app.push(times.app);
      empty.push(times.empty);
    }
  } finally {
    await closeServer(emptyServer);
    await rm(folder, { recursive: true, maxRetries: 5 });
  }
  console.log(app.map(Math.round).join(" "), "|", empty.map(Math.round).join(" "));
  return [
    {
      name: "First paint of a second start, against the browser's empty page",
      value: median(app) / median(empty),
      unit: 'times',
      atMost: 2.5,
    },
  ];
}

/** A host and a browser of their own, as when people start Orvy. */
async function startOnce(folder: string, emptyAddress: string, emptyFirst: boolean) {
  const program = join(process.env.ORVY_HOST_BUILD ?? '', 'main.js');
  const words = [program, '--no-window', '--port', '0', '--data', join(folder, 'data')];
  const host = spawn(process.execPath, words, { stdio: ['ignore', 'pipe', 'inherit'] });
  const [line] = (await once(host.stdout, 'data')) as [Buffer];
  const address = /http:\S+/.exec(line.toString())?.[0] ?? '';
  const browser = await chromium.launchPersistentContext(join(folder, 'browser'), {
    executablePath: findBrowser(),
  });
  try {
    const paint = async (url: string): Promise<number> => {
      const page = await browser.newPage();
      await page.goto(url);
      const time = await firstPaint(page);
      await page.close();
      return time;
    };
    // In turns: the first page of a browser is slower.
    const before = emptyFirst ? await paint(emptyAddress) : 0;
    const app = await paint(address);
    return { app, empty: emptyFirst ? before : await paint(emptyAddress) };
  } finally {
    await browser.close();
    host.kill();
    await once(host, 'exit');
  }
}

/** Milliseconds from the request for the page until it shows something. */
async function firstPaint(page: Page): Promise<number> {
  const entry = await page.waitForFunction(() => {
    const [paint] = performance.getEntriesByName('first-contentful-paint');
    return paint?.startTime;
  });
  return (await entry.jsonValue()) ?? Infinity;
}

function median(times: readonly number[]): number {
  return times.toSorted((a, b) => a - b)[Math.floor(times.length / 2)] ?? Infinity;
}
