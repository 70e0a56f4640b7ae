import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { chmod, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { DEFAULT_FLAGS } from 'chrome-launcher/dist/flags.js';
import { chromium, type Page } from 'playwright-core';
import { findBrowser } from '../tools/find_browser.mjs';

const LOOK_EVERY_MS = 50;
const EMPTY_PAGE = 'data:text/html,<title>Empty</title><p>.';

/** When the page showed what is waited for, as a time of the clock. */
type SeePicture = (page: Page) => Promise<number>;

/** The browser of the machine, but it needs no display and lets us look in. */
export async function makeBrowser(folder: string): Promise<string> {
  const program = join(folder, 'browser');
  const command = `exec "${findBrowser()}" --headless --remote-debugging-port=0 "$@"`;
  await writeFile(program, `#!/bin/sh\n${command}\n`);
  await chmod(program, 0o755);
  return program;
}

/** Milliseconds from the start command until the app shows what is waited for. */
export async function startApp(
  folder: string,
  browser: string,
  see: SeePicture,
  words: readonly string[] = [],
): Promise<number> {
  const data = join(folder, 'data');
  const environment = { ...process.env, CHROMIUM_PATH: browser, DISPLAY: ':0' };
  return timeToPaint(join(data, 'window'), see, () =>
    spawn(process.execPath, ['tools/start.mjs', '--data', data, ...words], {
      env: environment,
      stdio: 'ignore',
    }),
  );
}

/** The same for the bare browser. */
export async function openEmptyPage(folder: string, browser: string): Promise<number> {
  const profile = join(folder, 'empty');
  const flags = [...DEFAULT_FLAGS, '--no-sandbox', `--user-data-dir=${profile}`];
  return timeToPaint(profile, seeFirstPaint('data:'), () =>
    spawn(browser, [...flags, `--app=${EMPTY_PAGE}`], { stdio: 'ignore' }),
  );
}

/** The first picture of a page at such an address. */
export function seeFirstPaint(address: string): SeePicture {
  return async (page) => {
    const painted = await page.waitForFunction((wanted) => {
      const [paint] = performance.getEntriesByName('first-contentful-paint');
      return location.href.startsWith(wanted) && paint && performance.timeOrigin + paint.startTime;
    }, address);
    return Number(await painted.jsonValue());
  };
}

/** The home, once it has rows with all these titles. */
export function seeRows(titles: readonly string[]): SeePicture {
  return async (page) => {
    const seen = await page.waitForFunction((wanted) => {
      const shown = [...document.querySelectorAll('main h2')].map(({ textContent }) => textContent);
      return (
        wanted.every((title) => shown.includes(title)) && performance.timeOrigin + performance.now()
      );
    }, titles);
    return Number(await seen.jsonValue());
  };
}

async function timeToPaint(
  profile: string,
  see: SeePicture,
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
    return page ? (await see(page)) - startedAt : Infinity;
  } finally {
    program.kill();
    await once(program, 'exit');
  }
}
