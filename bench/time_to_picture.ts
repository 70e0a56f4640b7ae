import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { chmod, readFile, rm, writeFile } from 'node:fs/promises';
import { join } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { DEFAULT_FLAGS } from 'chrome-launcher/dist/flags.js';
import { WebSocket } from 'ws';
import { findBrowser } from '../tools/find_browser.mjs';

const LOOK_EVERY_MS = 10;
const EMPTY_PAGE = 'data:text/html,<title>Empty</title><p>.';
/** Those asked for before the first picture was on the screen. They are all there once a later one is. */
const COUNT_SCRIPTS = `(() => {
  const [paint] = performance.getEntriesByName('first-contentful-paint');
  const scripts = performance.getEntriesByType('resource')
    .filter(({ name }) => new URL(name).pathname.endsWith('.js'));
  const before = scripts.filter(({ startTime }) => startTime < paint.startTime);
  return scripts.length === 0 || before.length < scripts.length ? before.length : undefined;
})()`;

/** An expression for the page: when it showed what is waited for, as a time of the clock, or nothing yet. */
type Look = string;

interface Start {
  readonly ms: number;
  /** Asked for before the first picture was on the screen. */
  readonly scripts: number;
}

/** The browser of the machine, but it needs no display and lets us look in. */
export async function makeBrowser(folder: string): Promise<string> {
  const program = join(folder, 'browser');
  const command = `exec "${findBrowser()}" --headless --remote-debugging-port=0 "$@"`;
  await writeFile(program, `#!/bin/sh\n${command}\n`);
  await chmod(program, 0o755);
  return program;
}

/** From the start command until the app shows what is waited for. */
export async function startApp(
  folder: string,
  browser: string,
  look: Look,
  words: readonly string[] = [],
): Promise<Start> {
  const data = join(folder, 'data');
  const environment = { ...process.env, CHROMIUM_PATH: browser, DISPLAY: ':0' };
  return timeToPaint(join(data, 'window'), look, () =>
    spawn(process.execPath, ['tools/start.mjs', '--data', data, ...words], {
      env: environment,
      stdio: 'ignore',
    }),
  );
}

/** Milliseconds that the bare browser takes. */
export async function openEmptyPage(folder: string, browser: string): Promise<number> {
  const profile = join(folder, 'empty');
  const flags = [...DEFAULT_FLAGS, '--no-sandbox', `--user-data-dir=${profile}`];
  const { ms } = await timeToPaint(profile, seeFirstPaint('data:'), () =>
    spawn(browser, [...flags, `--app=${EMPTY_PAGE}`], { stdio: 'ignore' }),
  );
  return ms;
}

/** The first picture of a page at such an address. */
export function seeFirstPaint(address: string): Look {
  return `(() => {
    const [paint] = performance.getEntriesByName('first-contentful-paint');
    const isThere = location.href.startsWith(${JSON.stringify(address)}) && paint;
    return isThere ? performance.timeOrigin + paint.startTime : undefined;
  })()`;
}

/** The home, once it has rows with all these titles. */
export function seeRows(titles: readonly string[]): Look {
  return `(() => {
    const shown = [...document.querySelectorAll('main h2')].map((title) => title.textContent);
    const isThere = ${JSON.stringify(titles)}.every((title) => shown.includes(title));
    return isThere ? performance.timeOrigin + performance.now() : undefined;
  })()`;
}

async function timeToPaint(profile: string, look: Look, start: () => ChildProcess): Promise<Start> {
  const portFile = join(profile, 'DevToolsActivePort');
  await rm(portFile, { force: true });
  const startedAt = Date.now();
  const program = start();
  try {
    const page = await connectToPage(portFile);
    const seenAt = await ask(page, look);
    const scripts = await ask(page, COUNT_SCRIPTS);
    page.terminate();
    return { ms: seenAt - startedAt, scripts };
  } finally {
    program.kill();
    await once(program, 'exit');
  }
}

/** By hand, since test tools listen to all that a page logs, which slows its start. */
async function connectToPage(portFile: string): Promise<WebSocket> {
  for (;;) {
    await wait(LOOK_EVERY_MS);
    const [port] = (await readFile(portFile, 'utf8').catch(() => '')).split('\n');
    if (!port) continue;
    const answer = await fetch(`http://127.0.0.1:${port}/json`);
    const targets = (await answer.json()) as { type: string; webSocketDebuggerUrl: string }[];
    const target = targets.find(({ type }) => type === 'page');
    if (!target) continue;
    const page = new WebSocket(target.webSocketDebuggerUrl);
    await once(page, 'open');
    return page;
  }
}

/** Asks until there is a number. */
async function ask(page: WebSocket, expression: string): Promise<number> {
  const params = { expression, returnByValue: true };
  const question = JSON.stringify({ id: 1, method: 'Runtime.evaluate', params });
  for (;;) {
    page.send(question);
    const [answer] = (await once(page, 'message')) as [Buffer];
    const { result } = JSON.parse(answer.toString()) as {
      result?: { result?: { value?: unknown } };
    };
    const value = result?.result?.value;
    if (typeof value === 'number') return value;
    await wait(LOOK_EVERY_MS);
  }
}
