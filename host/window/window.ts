/*
 * Turns the app's window calls into calls on the browser's page, and passes the browser's events
 * on to the hub. The state of the window isn't kept here but read from the browser at each
 * question, so changes that the user makes count too. Only the wish to keep the screen on is
 * remembered, because the lock must be requested again when the page is shown.
 */
import type { HostWindow } from '../../src/platform/host/window.ts';
import type { HostEventHub } from '../host_event_hub.ts';
import type { BrowserWindow } from './browser_window.ts';
import type { WindowState } from './window_page.ts';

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
    await browser?.page?.grant(['wakeLockScreen']);
    await browser?.page?.evaluate(screenStaysOn ? SCREEN_LOCK : SCREEN_UNLOCK);
  }
  async function change(state: WindowState): Promise<void> {
    await browser?.setState(state);
  }
  async function isIn(state: WindowState): Promise<boolean> {
    // Without a page this compares undefined with a state, which gives false.
    return (await browser?.page?.readState()) === state;
  }

  browser?.onEvent((event) => {
    if (event !== 'shown') events.emit('window', event);
    // The browser drops the lock of a page that nobody sees.
    else if (screenStaysOn) applyScreen().catch(() => {});
  });

  return {
    async focus() {
      await browser?.page?.bringToFront();
    },
    maximize: () => change('maximized'),
    restore: () => change('normal'),
    minimize: () => change('minimized'),
    isMaximized: () => isIn('maximized'),
    async setFullScreen(on) {
      // Only a window in full screen is changed; otherwise setFullScreen(false) would shrink a
      // maximized one.
      if (on) await change('fullscreen');
      else if (await isIn('fullscreen')) await change('normal');
    },
    isFullScreen: () => isIn('fullscreen'),
    async keepScreenOn(on) {
      // Noted before it is applied, so that a page hidden now gets the lock when it is shown.
      screenStaysOn = on;
      await applyScreen();
    },
    async close() {
      // Closes nothing itself, but tells the hub's listeners.
      if (browser) events.emit('window', 'close');
    },
  };
}
