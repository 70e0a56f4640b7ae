import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { chmod, mkdtemp, readFile, rm, writeFile } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { DEFAULT_FLAGS } from 'chrome-launcher/dist/flags.js';
import { chromium } from 'playwright-core';
import { findBrowser } from '../tools/find_browser.mjs';
import type { Measurement } from '../tools/measurement.ts';

const STARTS = 8;
const LOOK_EVERY_MS = 50;
const EMPTY_PAGE = 'data:text/html,<title>Empty</title><p>.';

/** How long people wait for the first page when they start Orvy again, against the bare browser. */
export async function measure(): Promise<Measurement[]> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy_bench_'));
  const browser = await makeBrowser(folder);
  const app: number[] = [];
  const empty: number[] = [];
  try {
    // The first start fills the browser's caches and the data folder.
    for (let start = 0; start <= STARTS; start++) {
      const time = await startApp(folder, browser);
      if (start > 0) app.push(time);
      empty.push(await openEmptyPage(folder, browser));
    }
  } finally {
    await rm(folder, { recursive: true, maxRetries: 5 });
  }
  return [
    {
      name: "A second start until the app's first page, against an empty page",
      // The best of each: other programs disturb both alike.
      value: Math.min(...app) / Math.min(...empty),
      unit: 'times',
      atMost: 2.5,
    },
  ];
}

/** The browser of the machine, but it needs no display and lets us look in. */
async function makeBrowser(folder: string): Promise<string> {
  const program = join(folder, 'browser');
  const command = `exec "${findBrowser()}" --headless --remote-debugging-port=0 "$@"`;
  await writeFile(program, `#!/bin/sh\n${command}\n`);
  await chmod(program, 0o755);
  return program;
}

async function startApp(folder: string, browser: string): Promise<number> {
  const data = join(folder, 'data');
  const environment = { ...process.env, CHROMIUM_PATH: browser, DISPLAY: ':0' };
  return timeToPaint(join(data, 'window'), 'http:', () =>
    spawn(process.execPath, ['tools/start.mjs', '--data', data], {
      env: environment,
      stdio: 'ignore',
    }),
  );
}

async function openEmptyPage(folder: string, browser: string): Promise<number> {
  const profile = join(folder, 'empty');
  const flags = [...DEFAULT_FLAGS, '--no-sandbox', `--user-data-dir=${profile}`];
  return timeToPaint(profile, 'data:', () =>
    spawn(browser, [...flags, `--app=${EMPTY_PAGE}`], { stdio: 'ignore' }),
  );
}

/** Milliseconds from the start of a program until its browser shows something at such an address. */
async function timeToPaint(
  profile: string,
  address: string,
  start: () => ChildProcess,
): Promise<number> {
  const portFile = join(profile, 'DevToolsActivePort');
  await rm(portFile, { force: true });
  const startedAt = Date.now();
  const program = start();
  try {
    let port = '';
    while (!port) {
      await wait(LOOK_EVERY_MS);
      [port = ''] = (await readFile(portFile, 'utf8').catch(() => '')).split('\n');
    }
    const browser = await chromium.connectOverCDP(`http://127.0.0.1:${port}`);
    const page = browser.contexts()[0]?.pages()[0];
    const painted = await page?.waitForFunction((wanted) => {
      const [paint] = performance.getEntriesByName('first-contentful-paint');
      return location.href.startsWith(wanted) && paint && performance.timeOrigin + paint.startTime;
    }, address);
    return Number(await painted?.jsonValue()) - startedAt;
  } finally {
    program.kill();
    await once(program, 'exit');
  }
}
