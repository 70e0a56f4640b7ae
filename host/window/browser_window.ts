/*
 * Runs a browser as a child process and steers its single page through a debugging pipe. `open`
 * ends the browser before, starts a new one, attaches to its page and only then navigates. Signals
 * from the page make the window state be read again; `state` holds the last one noticed, and
 * events come from comparing the two. When the process or the page goes, the page is forgotten and
 * the owner is told.
 */
import { type ChildProcess, spawn } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import { setTimeout as wait } from 'node:timers/promises';
import type { DeviceKind } from '../../src/platform/host/device.ts';
import type { WindowEvent } from '../../src/platform/host/window.ts';
import { browserFlags } from './browser_flags.ts';
import { DebuggingPipe } from './debugging_pipe.ts';
import { fillScreen, scaleToTelevision } from './television_scale.ts';
import { type PageSignal, WindowPage, type WindowState } from './window_page.ts';

const START_LIMIT_MS = 30_000;
const END_LIMIT_MS = 3000;

interface BrowserWindowOptions {
  readonly program: string;
  readonly profileFolder: string;
  readonly surface: DeviceKind;
  /** More flags for the browser; tests show no window. */
  readonly flags?: readonly string[];
  readonly onClosed?: () => void;
}

/** A browser of our own that shows one page without tabs and address bar. */
export class BrowserWindow {
  /** Nothing while the window is closed. */
  page?: WindowPage;
  private process?: ChildProcess;
  private pipe?: DebuggingPipe;
  private state: WindowState = 'normal';
  /**
   * Does nothing until `onEvent` is called, so earlier events are dropped.
   */
  private listener: (event: WindowEvent | 'shown') => void = () => {};

  constructor(private readonly options: BrowserWindowOptions) {}

  /** One listener: the window service, which passes them on. */
  onEvent(listener: (event: WindowEvent | 'shown') => void): void {
    this.listener = listener;
  }

  /**
   * The address carries a token, so it goes through the pipe, never on a command line. It is needed
   * only when the browser has started.
   */
  async open(address: () => Promise<string>): Promise<void> {
    // Waits for the old process to exit, so that the new one finds the profile folder free.
    await this.close();
    try {
      const page = await this.start();
      this.page = page;
      // A new window counts as normal, whatever the last one was. Going to full screen on a
      // television is thus a change, and `noticeState` scales the page for it.
      this.state = 'normal';
      if (this.options.surface === 'tv') {
        await fillScreen(page);
        await this.setState('fullscreen');
      } else {
        // It comes back maximized if it was left so.
        this.state = await page.readState();
      }
      await page.send('Page.navigate', { url: await address() });
    } catch (error) {
      // Without this, a browser that started but failed at a later step would keep running.
      await this.close();
      throw error;
    }
  }

  async close(): Promise<void> {
    const browser = this.process;
    // A process without a pid never started, and one with an exit code or signal is gone. Neither
    // would send another 'exit', and the wait below would not end.
    if (!browser?.pid || browser.exitCode !== null || browser.signalCode !== null) return;
    // Listens before the command is sent, so that a quick exit isn't missed.
    const ended = new Promise((resolve) => browser.once('exit', resolve));
    // Ends the wait for a browser that ignores the command or whose pipe no longer works.
    const timer = setTimeout(() => browser.kill('SIGKILL'), END_LIMIT_MS);
    this.pipe?.send('Browser.close').catch(() => {}); // The browser may end before it answers.
    await ended;
    clearTimeout(timer);
  }

  async setState(state: WindowState): Promise<void> {
    await this.page?.setState(state);
    await this.noticeState();
  }

  private async start(): Promise<WindowPage> {
    const { program, surface, profileFolder, flags = [] } = this.options;
    const browser = spawn(program, [...browserFlags(surface, profileFolder), ...flags], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    });
    this.process = browser;
    const gone = (): void => {
      // An old browser may report its end late; it must not take away the page of the one that
      // followed.
      if (browser === this.process) this.forgetPage();
    };
    browser.once('exit', gone);
    // With its debugging pipe switched on, the browser reads commands from descriptor 3 and writes
    // answers and events to 4.
    this.pipe = new DebuggingPipe(browser.stdio[3] as Writable, browser.stdio[4] as Readable);
    const onSignal = (signal: PageSignal): void => this.hear(signal);
    // `failureOf` can only reject, so this yields the page or the first reason why there is none.
    return Promise.race([
      WindowPage.attach(this.pipe, { onSignal, onGone: gone }),
      failureOf(browser),
    ]);
  }

  private hear(signal: PageSignal): void {
    // Focus and blur are passed on as they are. Other signals only hint that the window may have
    // changed, so its state is read.
    if (signal === 'focus' || signal === 'blur') this.listener(signal);
    else this.noticeState().catch(() => {}); // The window may close meanwhile.
    if (signal === 'visibilitychange') this.listener('shown');
  }

  private async noticeState(): Promise<void> {
    const before = this.state;
    const now = (await this.page?.readState()) ?? before;
    // Several signals can come for one change. If two calls start at 'normal' and both read
    // 'maximized', the first stores it; the second then finds `state` altered during its wait and
    // stops, so the event is told once.
    if (!this.page || now === before || before !== this.state) return;
    // Stored before the scaling is awaited, so that a call in the meantime already compares with
    // the new state.
    this.state = now;
    if (this.options.surface === 'tv') await scaleToTelevision(this.page, now);
    for (const event of eventsBetween(before, now)) this.listener(event);
  }

  private forgetPage(): void {
    // Both the end of the process and the loss of the page lead here; only the first of them tells
    // the owner. A browser that fails before `open` has its page isn't reported as closed either.
    if (!this.page) return;
    this.page = undefined;
    this.options.onClosed?.();
  }
}

/**
 * Never resolves. Once the page has won the race in `start`, the later rejection has no effect,
 * and the timer doesn't keep our own process alive.
 */
async function failureOf(browser: ChildProcess): Promise<never> {
  const reason = await Promise.race([
    new Promise<string>((resolve) => {
      browser.once('error', (error) => resolve(error.message));
      browser.once('exit', () => resolve('the browser ended at once'));
    }),
    wait(START_LIMIT_MS, 'the browser shows no page', { ref: false }),
  ]);
  throw new Error(reason);
}

const LEFT: Partial<Record<WindowState, WindowEvent>> = {
  minimized: 'restore',
  maximized: 'unmaximize',
  fullscreen: 'leaveFullScreen',
};
const ENTERED: Partial<Record<WindowState, WindowEvent>> = {
  minimized: 'minimize',
  maximized: 'maximize',
  fullscreen: 'enterFullScreen',
};

/**
 * Leaving comes before entering: from 'maximized' to 'fullscreen' gives 'unmaximize', then
 * 'enterFullScreen'. 'normal' is in neither table, so from there to 'minimized' gives 'minimize'
 * alone.
 */
function eventsBetween(before: WindowState, now: WindowState): WindowEvent[] {
  return [LEFT[before], ENTERED[now]].filter((event) => event !== undefined);
}
