import { type ChildProcess, spawn } from 'node:child_process';
import { once } from 'node:events';
import { type Browser, type BrowserContext, chromium, type Page } from 'playwright-core';
import { findBrowser } from '../../../../tools/find_browser.mjs';
import type { AppSurface } from '../../../core/environment/app_surface.ts';

const PROGRAM = 'dist/host/main.js';
const READY = /^Orvy is ready: (\S+)/m;

const SCREENS = {
  tv: { viewport: { width: 960, height: 540 }, deviceScaleFactor: 2 },
  mobile: { viewport: { width: 390, height: 844 }, deviceScaleFactor: 2, hasTouch: true },
  desktop: { viewport: { width: 1280, height: 800 } },
} as const;

interface RunningAppOptions {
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
  private constructor(
    private readonly host: ChildProcess,
    private readonly browser: Browser,
    private readonly context: BrowserContext,
    readonly page: Page,
  ) {}

  static async start(options: RunningAppOptions): Promise<RunningApp> {
    const { dataFolder, surface, backend, images, locale = 'en-GB', program = PROGRAM } = options;
    // The build of other tests has no page beside it.
    const { ORVY_HOST_BUILD: _, ...env } = process.env;
    const words = ['--no-window', '--data', dataFolder, '--surface', surface];
    if (backend) words.push('--backend', backend);
    if (images) words.push('--images', images);
    const host = spawn(process.execPath, [program, ...words], {
      env,
      stdio: ['ignore', 'pipe', 2],
    });
    const [line] = (await once(host.stdout!, 'data')) as [Buffer];
    const browser = await chromium.launch({
      executablePath: findBrowser(),
      chromiumSandbox: false,
    });
    const context = await browser.newContext({ ...SCREENS[surface], locale });
    const page = await context.newPage();
    await page.goto(READY.exec(line.toString())?.[1] ?? '');
    return new RunningApp(host, browser, context, page);
  }

  async close(): Promise<void> {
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
    if (this.host.exitCode !== null || this.host.signalCode !== null) return;
    const exit = once(this.host, 'exit');
    this.host.kill(signal);
    await exit;
  }
}
