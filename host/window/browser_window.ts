import { type ChildProcess, spawn } from 'node:child_process';
import type { Readable, Writable } from 'node:stream';
import type { DeviceKind } from '../../src/platform/host/device.ts';
import type { WindowEvent } from '../../src/platform/host/window.ts';
import { browserFlags } from './browser_flags.ts';
import { DebuggingPipe } from './debugging_pipe.ts';
import { scaleToTelevision } from './television_scale.ts';

const START_LIMIT_MS = 30_000;
const END_LIMIT_MS = 3000;
/** Our scripts live beside those of the page, where it can't see them. */
const WORLD = 'orvy_window';
const SIGNAL = 'orvyWindowSignal';
const SIGNALS = ['focus', 'blur', 'resize', 'visibilitychange'] as const;

type Signal = (typeof SIGNALS)[number];
export type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen';

export interface BrowserWindowOptions {
  readonly program: string;
  readonly profileFolder: string;
  readonly surface: DeviceKind;
  /** More flags for the browser; tests show no window. */
  readonly flags?: readonly string[];
  readonly onClosed?: () => void;
}

interface Page {
  readonly pipe: DebuggingPipe;
  readonly targetId: string;
  readonly sessionId: string;
}

interface Evaluation {
  readonly result: { readonly value?: unknown };
  readonly exceptionDetails?: { readonly exception?: { readonly description?: string } };
}

/** A browser of our own that shows one page without tabs and address bar. */
export class BrowserWindow {
  private process?: ChildProcess;
  private page?: Page;
  private state: WindowState = 'normal';
  private listener: (event: WindowEvent | 'shown') => void = () => {};

  constructor(private readonly options: BrowserWindowOptions) {}

  get isOpen(): boolean {
    return this.page !== undefined;
  }

  /** One listener: the window service, which passes them on. */
  onEvent(listener: (event: WindowEvent | 'shown') => void): void {
    this.listener = listener;
  }

  /** The address carries a token, so it goes through the pipe, never on a command line. */
  async open(address: string): Promise<void> {
    await this.close();
    const { program, surface, profileFolder, flags = [] } = this.options;
    const browser = spawn(program, [...(await browserFlags(surface, profileFolder)), ...flags], {
      stdio: ['ignore', 'ignore', 'ignore', 'pipe', 'pipe'],
    });
    this.process = browser;
    const failed = new Promise<never>((_, reject) => {
      browser.once('error', reject);
      browser.once('exit', () => reject(new Error('The browser ended at once.')));
      AbortSignal.timeout(START_LIMIT_MS).addEventListener('abort', () =>
        reject(new Error('The browser shows no window.')),
      );
    });
    // It also fires when the browser ends much later.
    failed.catch(() => {});
    browser.once('exit', () => this.forget(browser));
    const pipe = new DebuggingPipe(browser.stdio[3] as Writable, browser.stdio[4] as Readable);
    this.page = await Promise.race([this.attach(pipe), failed]);
    this.state = 'normal';
    if (surface === 'tv') await this.setState('fullscreen');
    await this.send('Page.navigate', { url: address });
  }

  async close(): Promise<void> {
    const browser = this.process;
    if (!browser || browser.exitCode !== null || browser.signalCode !== null) return;
    const ended = new Promise((resolve) => browser.once('exit', resolve));
    const timer = setTimeout(() => browser.kill('SIGKILL'), END_LIMIT_MS);
    this.page?.pipe.send('Browser.close').catch(() => {}); // The answer may lose the race.
    if (!this.page) browser.kill();
    await ended;
    clearTimeout(timer);
  }

  async bringToFront(): Promise<void> {
    if ((await this.readState()) === 'minimized') await this.setState('normal');
    await this.page?.pipe.send('Target.activateTarget', { targetId: this.page.targetId });
    await this.send('Page.bringToFront');
  }

  async readState(): Promise<WindowState> {
    return (await this.readWindow()).state;
  }

  async setState(wanted: WindowState): Promise<void> {
    const { windowId, state } = await this.readWindow();
    if (state === wanted) return;
    const change = (windowState: WindowState) =>
      this.page?.pipe.send('Browser.setWindowBounds', { windowId, bounds: { windowState } });
    // The browser changes only from and to the normal state.
    if (state !== 'normal') await change('normal');
    if (wanted !== 'normal') await change(wanted);
    await this.noticeState();
  }

  async grant(permissions: readonly string[]): Promise<void> {
    await this.page?.pipe.send('Browser.grantPermissions', { permissions });
  }

  /** Runs a script beside the page, as if the user had just pressed a key. */
  async evaluate(expression: string): Promise<unknown> {
    const { frameTree } = await this.send<{ frameTree: { frame: { id: string } } }>(
      'Page.getFrameTree',
    );
    const { executionContextId } = await this.send<{ executionContextId: number }>(
      'Page.createIsolatedWorld',
      { frameId: frameTree.frame.id, worldName: WORLD },
    );
    const { result, exceptionDetails } = await this.send<Evaluation>('Runtime.evaluate', {
      expression,
      contextId: executionContextId,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    });
    if (exceptionDetails) {
      throw new Error(exceptionDetails.exception?.description ?? 'The page refused.');
    }
    return result.value;
  }

  async send<Result>(method: string, params?: object): Promise<Result> {
    if (!this.page) throw new Error('The window is closed.');
    return this.page.pipe.send<Result>(method, params, this.page.sessionId);
  }

  private async attach(pipe: DebuggingPipe): Promise<Page> {
    const targetId = await firstPage(pipe);
    const { sessionId } = await pipe.send<{ sessionId: string }>('Target.attachToTarget', {
      targetId,
      flatten: true,
    });
    const send = (method: string, params?: object) => pipe.send(method, params, sessionId);
    pipe.on('Target.targetDestroyed', (gone) => {
      if (gone.targetId === targetId) this.forget(this.process);
    });
    pipe.on('Target.targetCrashed', (crashed) => {
      if (crashed.targetId === targetId) void send('Page.reload').catch(() => {});
    });
    pipe.on('Runtime.bindingCalled', ({ name, payload }) => {
      if (name === SIGNAL) this.hear(payload as Signal);
    });
    await Promise.all([
      send('Page.enable'),
      send('Runtime.enable'),
      send('Runtime.addBinding', { name: SIGNAL, executionContextName: WORLD }),
      send('Page.addScriptToEvaluateOnNewDocument', {
        worldName: WORLD,
        source: `for (const name of ${JSON.stringify(SIGNALS)}) {
          addEventListener(name, (event) => ${SIGNAL}(event.type));
        }
        // A page that is drawn at a fixed size hears of no other change.
        matchMedia('(display-mode: fullscreen)').onchange = () => ${SIGNAL}('resize');`,
      }),
    ]);
    return { pipe, targetId, sessionId };
  }

  private hear(signal: Signal): void {
    if (signal === 'focus' || signal === 'blur') this.listener(signal);
    else void this.noticeState().catch(() => {}); // The window may close meanwhile.
    if (signal === 'visibilitychange') this.listener('shown');
  }

  private async noticeState(): Promise<void> {
    const before = this.state;
    const now = await this.readState();
    if (now === this.state || before !== this.state) return;
    this.state = now;
    if (this.options.surface === 'tv') await scaleToTelevision(this, now === 'fullscreen');
    for (const event of eventsBetween(before, now)) this.listener(event);
  }

  private async readWindow(): Promise<{ windowId: number; state: WindowState }> {
    if (!this.page) throw new Error('The window is closed.');
    const { pipe, targetId } = this.page;
    const { windowId, bounds } = await pipe.send<{
      windowId: number;
      bounds: { windowState?: WindowState };
    }>('Browser.getWindowForTarget', { targetId });
    return { windowId, state: bounds.windowState ?? 'normal' };
  }

  private forget(browser: ChildProcess | undefined): void {
    if (browser !== this.process || !this.page) return;
    this.page = undefined;
    this.options.onClosed?.();
  }
}

async function firstPage(pipe: DebuggingPipe): Promise<string> {
  const found = new Promise<string>((resolve) => {
    pipe.on('Target.targetCreated', ({ targetInfo }) => {
      if (targetInfo.type === 'page') resolve(targetInfo.targetId);
    });
  });
  await pipe.send('Target.setDiscoverTargets', { discover: true });
  return found;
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

function eventsBetween(before: WindowState, now: WindowState): WindowEvent[] {
  return [LEFT[before], ENTERED[now]].filter((event) => event !== undefined);
}
