/*
 * Starts the built host as a child process, finds the address in what it prints, and opens it in a
 * Chromium shaped like the chosen surface. What the host prints and what the pages report goes
 * into one log, which serves to find the address, to explain a failed start and to leave traces.
 * An instance comes only from `start`, and should end with `close` or `kill`, since host and
 * browser are processes that outlive a forgotten object.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { mkdir, writeFile } from 'node:fs/promises';
import { dirname } from 'node:path';
import { setTimeout as wait } from 'node:timers/promises';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { findBrowser } from '../../../../tools/find_browser.mjs';
import type { AppSurface } from '../../../core/environment/app_surface.ts';
import { hasReadSources } from './read_sources.ts';
import { Remote } from './remote.ts';

const PROGRAM = 'dist/host/main.js';
/**
 * Group 1 is the address, up to the next white space. The `m` flag lets the line follow other
 * output in the log.
 */
const READY = /^Orvy is ready: (\S+)/m;
const LOOK_EVERY_MS = 100;
const PICTURE_MS = 10_000;
/** For each step, on a machine that may be busy. */
const PATIENCE_MS = 60_000;

const SCREENS = {
  tv: { viewport: { width: 960, height: 540 }, deviceScaleFactor: 2 },
  mobile: { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, hasTouch: true },
  desktop: { viewport: { width: 1280, height: 800 } },
} as const;

export interface RunningAppOptions {
  readonly dataFolder: string;
  readonly surface: AppSurface;
  readonly backend?: string;
  /** Where pictures of titles come from. */
  readonly images?: string;
  /** The device's language. */
  readonly locale?: string;
  /** Another build than the last one. */
  readonly program?: string;
}

/** The built host as a program of its own, and its page in a browser. */
export class RunningApp {
  readonly remote: Remote;

  private constructor(
    private readonly options: RunningAppOptions,
    private readonly host: ChildProcess,
    private readonly browser: Browser,
    private readonly context: BrowserContext,
    readonly page: Page,
    private readonly log: readonly string[],
  ) {
    this.remote = new Remote(page);
  }

  static async start(options: RunningAppOptions): Promise<RunningApp> {
    const host = startHost(options);
    const log: string[] = [];
    for (const output of [host.stdout!, host.stderr!]) {
      // Decoding in the stream keeps a character whole when its bytes arrive in two chunks.
      output.setEncoding('utf8').on('data', (text: string) => log.push(text));
    }
    // Listens before the browser launches, as the host may print or end in the meantime and `once`
    // would miss it. The log's listener was added earlier, so the first chunk is in the log when
    // this resolves. A host that ends without a word also settles the race; no address is found
    // then, and the `goto` below fails instead of waiting.
    const firstLine = Promise.race([once(host.stdout!, 'data'), once(host, 'close')]);
    const browser = await chromium.launch({
      executablePath: findBrowser(),
      chromiumSandbox: false,
    });
    const { surface, locale = 'en-GB' } = options;
    const context = await browser.newContext({ ...SCREENS[surface], locale });
    context.setDefaultTimeout(PATIENCE_MS);
    context.on('console', (message) => log.push(`${message.text()}\n`));
    context.on('weberror', (event) => log.push(`${String(event.error().stack)}\n`));
    const app = new RunningApp(options, host, browser, context, await context.newPage(), log);
    try {
      await firstLine;
      await app.page.goto(READY.exec(log.join(''))?.[1] ?? '');
      return app;
    } catch (cause) {
      // Closes before it throws, since the caller gets no instance with which to end the browser
      // and the host.
      await app.close();
      throw new Error(`Orvy did not start:\n${log.join('')}`, { cause });
    }
  }

  /** Ends when this device has read its sources and their guides. */
  async sourcesAreRead(timeoutMs = PATIENCE_MS): Promise<void> {
    const end = Date.now() + timeoutMs;
    // Looks at the files in the data folder and not at the page, so it works whatever the page
    // shows. The time limit is checked between two looks and does not cut one short.
    while (!(await hasReadSources(this.options.dataFolder))) {
      if (Date.now() > end) throw new Error('The sources were not read in time.');
      await wait(LOOK_EVERY_MS);
    }
  }

  /** Leaves a picture of each page, and all that host and pages have said, as files that begin alike. */
  async leaveTraces(begin: string): Promise<void> {
    await mkdir(dirname(begin), { recursive: true });
    // The log goes first, so that it is there even if a picture fails. With `begin` ending in
    // `tv_1`, the files end in `tv_1.log`, `tv_1_1.png`, `tv_1_2.png` and so on.
    await writeFile(`${begin}.log`, this.log.join(''));
    for (const [index, page] of this.context.pages().entries()) {
      await page.screenshot({ path: `${begin}_${index + 1}.png`, timeout: PICTURE_MS });
    }
  }

  async close(): Promise<void> {
    // The pages go before the host, so that none is left asking a host that is gone; `kill` takes
    // the other order on purpose, with a signal the host cannot handle, so it gets no chance to
    // finish its writing.
    await this.context.close();
    await this.browser.close();
    await this.end('SIGTERM');
  }

  /** As when the power fails. */
  async kill(): Promise<void> {
    await this.end('SIGKILL');
    await this.browser.close();
  }

  private async end(signal: NodeJS.Signals): Promise<void> {
    // For a process that has already ended, `exit` would never come and the wait would not end.
    // Both fields are needed: `exitCode` stays null after a signal, and `signalCode` after an
    // ordinary end.
    if (this.host.exitCode !== null || this.host.signalCode !== null) return;
    const exit = once(this.host, 'exit');
    this.host.kill(signal);
    await exit;
  }
}

function startHost(options: RunningAppOptions): ChildProcess {
  const { dataFolder, surface, backend, images, program = PROGRAM } = options;
  // The build of other tests has no page beside it.
  const { ORVY_HOST_BUILD: _, ...env } = process.env;
  const words = ['--no-window', '--data', dataFolder, '--surface', surface];
  if (backend) words.push('--backend', backend);
  if (images) words.push('--images', images);
  // Runs under the same Node as the tests. Both outputs are pipes, which is why `start` may take
  // `stdout` and `stderr` as present.
  return spawn(process.execPath, [program, ...words], { env, stdio: ['ignore', 'pipe', 'pipe'] });
}
