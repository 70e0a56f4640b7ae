import type { HostWindow } from '../../src/platform/host/window.ts';
import type { HostEventHub } from '../events.ts';
import type { BrowserWindow, WindowState } from './browser_window.ts';

const SCREEN_LOCK = `(async () => {
  // A hidden page is refused, and asked again when it is seen.
  if (document.hidden) return;
  globalThis.screenLock ??= await navigator.wakeLock.request('screen');
  globalThis.screenLock.onrelease = () => { globalThis.screenLock = undefined; };
})()`;
const SCREEN_UNLOCK = 'globalThis.screenLock?.release()';

/** The window that a browser shows; without one every call does nothing. */
export function createWindow(events: HostEventHub, browser?: BrowserWindow): HostWindow {
  let screenStaysOn = false;

  async function applyScreen(): Promise<void> {
    if (!browser?.isOpen) return;
    await browser.grant(['wakeLockScreen']);
    await browser.evaluate(screenStaysOn ? SCREEN_LOCK : SCREEN_UNLOCK);
  }
  async function change(state: WindowState): Promise<void> {
    if (browser?.isOpen) await browser.setState(state);
  }
  async function isIn(state: WindowState): Promise<boolean> {
    return browser?.isOpen === true && (await browser.readState()) === state;
  }

  browser?.onEvent((event) => {
    if (event !== 'shown') events.emit('window', event);
    // The browser drops the lock of a page that nobody sees.
    else if (screenStaysOn) applyScreen().catch(() => {});
  });

  return {
    async focus() {
      if (browser?.isOpen) await browser.bringToFront();
    },
    maximize: () => change('maximized'),
    restore: () => change('normal'),
    minimize: () => change('minimized'),
    isMaximized: () => isIn('maximized'),
    async setFullScreen(on) {
      if (on) await change('fullscreen');
      else if (await isIn('fullscreen')) await change('normal');
    },
    isFullScreen: () => isIn('fullscreen'),
    async keepScreenOn(on) {
      screenStaysOn = on;
      await applyScreen();
    },
    async close() {
      if (browser) events.emit('window', 'close');
    },
  };
}
