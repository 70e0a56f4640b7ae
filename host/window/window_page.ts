/*
 * Controls one page and the window around it by sending commands through a DebuggingPipe. attach
 * finds the page, opens a session on it, subscribes to events and installs a script that reports
 * focus, size and visibility through a binding. Commands for the page go through send, which adds
 * the session; those for the window or the whole browser go straight to the pipe. Window states
 * are read afresh before each change, as the user may have changed them.
 */
import type { DebuggingPipe } from './debugging_pipe.ts';

/** Our scripts live beside those of the page, where it can't see them. */
const WORLD = 'orvy_window';
/**
 * The name of the function that the binding puts into our world. The script calls it, and the
 * events are told apart by it.
 */
const SIGNAL = 'orvyWindowSignal';

export type WindowState = 'normal' | 'minimized' | 'maximized' | 'fullscreen';
export type PageSignal = 'focus' | 'blur' | 'resize' | 'visibilitychange';

const SIGNALS: readonly PageSignal[] = ['focus', 'blur', 'resize', 'visibilitychange'];
/**
 * The binding takes one string, so only the event's type is passed on.
 */
const TELL_SIGNALS = `
  for (const name of ${JSON.stringify(SIGNALS)}) {
    addEventListener(name, (event) => ${SIGNAL}(event.type));
  }
  // A page that is drawn at a fixed size hears of no other change.
  matchMedia('(display-mode: fullscreen)').onchange = () => ${SIGNAL}('resize');
`;

interface Evaluation {
  readonly result: { readonly value?: unknown };
  readonly exceptionDetails?: { readonly exception?: { readonly description?: string } };
}

interface BrowserWindowBounds {
  readonly windowId: number;
  readonly bounds: { readonly windowState?: WindowState };
}

interface WindowPageEvents {
  readonly onSignal: (signal: PageSignal) => void;
  readonly onGone: () => void;
}

/** The one page of a browser window, and the window around it. */
export class WindowPage {
  private constructor(
    private readonly pipe: DebuggingPipe,
    private readonly targetId: string,
    private readonly sessionId: string,
  ) {}

  /**
   * The script is installed for documents that are created later, so the app's address has to be
   * opened after this has ended. Listeners come before the commands that turn the events on, so
   * that no early event is missed.
   */
  static async attach(pipe: DebuggingPipe, events: WindowPageEvents): Promise<WindowPage> {
    const targetId = await firstPage(pipe);
    const { sessionId } = await pipe.send<{ sessionId: string }>('Target.attachToTarget', {
      targetId,
      flatten: true,
    });
    const page = new WindowPage(pipe, targetId, sessionId);
    pipe.on('Target.targetDestroyed', (gone) => {
      // Discovery reports other targets too, such as workers, so the id decides.
      if (gone.targetId === targetId) events.onGone();
    });
    pipe.on('Target.targetCrashed', (crashed) => {
      // A crashed page is loaded again; only if that fails does it count as gone.
      if (crashed.targetId === targetId) page.send('Page.reload').catch(events.onGone);
    });
    // The mouse's back button must not lead out of the app, to the empty page that was there first.
    pipe.on('Page.domContentEventFired', () => {
      page.send('Page.resetNavigationHistory').catch(() => {}); // The window may close meanwhile.
    });
    pipe.on('Runtime.bindingCalled', ({ name, payload }) => {
      // The payload is free text. Looking it up in the list drops what is unknown and gives the
      // rest its type.
      const signal = SIGNALS.find((known) => known === payload);
      if (name === SIGNAL && signal) events.onSignal(signal);
    });
    await Promise.all([
      page.send('Page.enable'),
      page.send('Runtime.enable'),
      // Else each line that the app logs has the browser parse scripts anew, to name their lines.
      page.send('Runtime.setMaxCallStackSizeToCapture', { size: 0 }),
      page.send('Runtime.addBinding', { name: SIGNAL, executionContextName: WORLD }),
      page.send('Page.addScriptToEvaluateOnNewDocument', {
        worldName: WORLD,
        source: TELL_SIGNALS,
      }),
    ]);
    return page;
  }

  send<Result>(method: string, params?: object): Promise<Result> {
    return this.pipe.send<Result>(method, params, this.sessionId);
  }

  /** Runs a script beside the page, as if the user had just pressed a key. */
  async evaluate(expression: string): Promise<unknown> {
    // Frame and context are asked for before each script, because a context ends with its document
    // and an id kept from before a reload would be refused. The world's name stays the same, so
    // scripts can find what earlier ones left in globalThis.
    const { frameTree } = await this.send<{ frameTree: { frame: { id: string } } }>(
      'Page.getFrameTree',
    );
    const { executionContextId } = await this.send<{ executionContextId: number }>(
      'Page.createIsolatedWorld',
      { frameId: frameTree.frame.id, worldName: WORLD },
    );
    // A promise is awaited first, and its result travels as JSON, so an expression must end in
    // something that can be serialized.
    const { result, exceptionDetails } = await this.send<Evaluation>('Runtime.evaluate', {
      expression,
      contextId: executionContextId,
      awaitPromise: true,
      returnByValue: true,
      userGesture: true,
    });
    // A script that throws still counts as an answered command, so its error has to be raised
    // here.
    if (exceptionDetails) {
      throw new Error(exceptionDetails.exception?.description ?? 'The page refused.');
    }
    return result.value;
  }

  async grant(permissions: readonly string[]): Promise<void> {
    await this.pipe.send('Browser.grantPermissions', { permissions });
  }

  async readState(): Promise<WindowState> {
    return (await this.readBounds()).bounds.windowState ?? 'normal';
  }

  /**
   * Minimized to maximized takes two steps, 'normal' and then 'maximized'. Full screen to 'normal'
   * takes one, which may end in a maximized window. Maximized to full screen goes directly, so the
   * browser remembers where to return.
   */
  async setState(wanted: WindowState): Promise<void> {
    const { windowId, bounds } = await this.readBounds();
    const change = (windowState: WindowState) =>
      this.pipe.send('Browser.setWindowBounds', { windowId, bounds: { windowState } });
    if (bounds.windowState === wanted) return;
    // From there the browser leads only back, be it to a maximized window.
    const goesBack = bounds.windowState === 'minimized' || bounds.windowState === 'fullscreen';
    if (goesBack) await change('normal');
    if (!goesBack || wanted !== 'normal') await change(wanted);
  }

  /**
   * Sent without a windowState, which the browser doesn't accept together with a size. A left or
   * top that is not given stays as it is.
   */
  async resize(bounds: { left?: number; top?: number; width: number; height: number }) {
    const { windowId } = await this.readBounds();
    await this.pipe.send('Browser.setWindowBounds', { windowId, bounds });
  }

  async bringToFront(): Promise<void> {
    // Only a minimized window is restored; a maximized or full one keeps its state.
    if ((await this.readState()) === 'minimized') await this.setState('normal');
    await this.pipe.send('Target.activateTarget', { targetId: this.targetId });
    await this.send('Page.bringToFront');
  }

  private readBounds(): Promise<BrowserWindowBounds> {
    return this.pipe.send('Browser.getWindowForTarget', { targetId: this.targetId });
  }
}

async function firstPage(pipe: DebuggingPipe): Promise<string> {
  const found = new Promise<string>((resolve) => {
    // Listening starts before discovery does, since the browser then reports the targets that
    // already exist. Further pages change nothing: a promise keeps its first value.
    pipe.on('Target.targetCreated', ({ targetInfo }) => {
      if (targetInfo.type === 'page') resolve(targetInfo.targetId);
    });
  });
  await pipe.send('Target.setDiscoverTargets', { discover: true });
  return found;
}
