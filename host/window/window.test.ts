/*
 * Drives a real headless browser through BrowserWindow and the window object made from it, against
 * a small local server that hands out a page and large pictures. openWindow builds all of this for
 * a test and registers its end, so the tests share no state unless they pass the same profile
 * folder. Some tests go through the app's own calls, others reach past them to the page, to act as
 * the user would or to read what the browser itself knows.
 */
import { readdir, stat } from 'node:fs/promises';
import { join } from 'node:path';
import { expect, onTestFinished, test, vi } from 'vitest';
import type { DeviceKind } from '../../src/platform/host/device.ts';
import type { WindowEvent } from '../../src/platform/host/window.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import { findBrowser } from '../../tools/find_browser.mjs';
import { readClipboard, writeClipboard } from '../device/clipboard.ts';
import { HostEventHub } from '../host_event_hub.ts';
import { closeServer, listenOnLoopback, portOf } from '../server/loopback_server.ts';
import { BrowserWindow } from './browser_window.ts';
import { DebuggingPipe } from './debugging_pipe.ts';
import { createWindow } from './window.ts';

/**
 * A million bytes each, so that the 120 pictures of the cache test come to 120 MB, well above the
 * 90 MB it allows.
 */
const PICTURE = Buffer.alloc(1_000_000, 'picture');

async function openWindow(surface: DeviceKind = 'desktop', folder?: string) {
  // A test that passes a folder can open a second window on the profile of the first.
  const profileFolder = folder ?? (await temporaryFolder());
  const pictures: string[] = [];
  const server = await listenOnLoopback(({ url = '' }, response) => {
    if (url.startsWith('/picture')) {
      pictures.push(url);
      // Fresh for 86,400 seconds, a day: a repeated fetch can be answered from the browser's cache
      // and then leaves no trace in pictures.
      response.setHeader('cache-control', 'private, max-age=86400').end(PICTURE);
    } else {
      response.setHeader('content-type', 'text/html').end('<title>Orvy</title>');
    }
  });
  const onClosed = vi.fn<() => void>();
  const browser = new BrowserWindow({
    program: findBrowser() ?? '',
    profileFolder,
    surface,
    flags: ['--headless'],
    onClosed,
  });
  // Registered before the window opens, so that browser and server are ended even when opening
  // fails.
  onTestFinished(async () => {
    await browser.close();
    await closeServer(server);
  });
  const events = new HostEventHub();
  const heard: WindowEvent[] = [];
  events.listen('window', (event) => heard.push(event));
  const window = createWindow(events, browser);
  await browser.open(async () => `http://127.0.0.1:${portOf(server)}/`);
  return { browser, window, heard, onClosed, pictures, profileFolder };
}

test('the app controls its window and hears what happens to it', async () => {
  const { browser, window, heard, onClosed } = await openWindow();
  await window.maximize();
  expect(await window.isMaximized()).toBe(true);
  await window.setFullScreen(true);
  expect(await window.isFullScreen()).toBe(true);
  await window.setFullScreen(false);
  expect(await window.isFullScreen()).toBe(false);
  // Focus and blur are left out because the test has no hold on when they come. The order of the
  // rest matters: a maximized window stops being so before it enters full screen.
  expect(heard.filter((event) => event !== 'focus' && event !== 'blur')).toEqual([
    'maximize',
    'unmaximize',
    'enterFullScreen',
    'leaveFullScreen',
  ]);

  // Quotes, backticks, a line break and ${ would break a script that took the text in unescaped,
  // and the last letters show a wrong encoding. In single quotes ${with} is plain text.
  const text = 'a "quoted" `text`\n${with} é and 電';
  await writeClipboard(browser, text);
  expect(await readClipboard(browser)).toBe(text);

  await browser.close();
  expect(onClosed).toHaveBeenCalledOnce();
  // Once the window is gone the question is still answered, with false, and doesn't fail.
  expect(await window.isMaximized()).toBe(false);
});

test('the app hears what its user does to the window', async () => {
  const { browser, heard } = await openWindow();
  // Past the window's own calls, as a press on its title bar.
  await browser.page!.setState('maximized');
  await vi.waitFor(() => expect(heard).toContain('maximize'));
});

test('a maximized window fills the screen at once, so that it comes back maximized', async () => {
  const { window } = await openWindow();
  await window.maximize();
  // Spied on the prototype, since the pipe is made inside BrowserWindow. The real method still
  // runs, and the earlier maximize isn't counted.
  const send = vi.spyOn(DebuggingPipe.prototype, 'send');
  onTestFinished(() => send.mockRestore());
  await window.setFullScreen(true);
  const changes = send.mock.calls.filter(([method]) => method === 'Browser.setWindowBounds');
  // A detour by way of 'normal' would show up as a second change, and the browser would then
  // forget that the window was maximized.
  expect(changes.map(([, params]) => params)).toEqual([
    expect.objectContaining({ bounds: { windowState: 'fullscreen' } }),
  ]);
});

test('a window comes back in the size that it was left in, and a phone has another', async () => {
  const folder = await temporaryFolder();
  const sizeOf = async (surface: DeviceKind, next?: { width: number; height: number }) => {
    const { browser } = await openWindow(surface, folder);
    const size = await browser.page!.evaluate('[outerWidth, outerHeight]');
    // Resized only after it was measured, so the new size shows in the next window that opens on
    // this folder.
    if (next) await browser.page!.resize(next);
    await browser.close();
    return size;
  };
  // The first window finds an empty profile and takes the default size. The third finds the 700 ×
  // 500 that the first left, which also shows that the phone's window between them didn't
  // overwrite it.
  expect(await sizeOf('desktop', { width: 700, height: 500 })).toEqual([1280, 800]);
  expect(await sizeOf('mobile')).toEqual([390, 844]);
  expect(await sizeOf('desktop')).toEqual([700, 500]);
});

test('the browser keeps pictures, but not those of months', async () => {
  const { browser, pictures, profileFolder } = await openWindow();
  const show = (first: number, last: number) =>
    browser.page!.evaluate(`(async () => {
      for (let index = ${first}; index <= ${last}; index++) {
        await (await fetch('/picture?' + index)).arrayBuffer();
      }
    })()`);
  await show(1, 10);
  await show(1, 10);
  // Twenty fetches, ten requests: the second round came from the cache.
  expect(pictures).toHaveLength(10);
  await show(11, 120);
  // The browser clears its cache in its own time, so the size is asked for until it fits.
  await vi.waitFor(async () => {
    expect(await sizeOfFolder(join(profileFolder, 'Default/Cache'))).toBeLessThan(90_000_000);
  });
});

test('nothing lies behind the app in the history of its window', async () => {
  const { browser } = await openWindow();
  const readHistory = async () => {
    const { entries } = await browser.page!.send<{ entries: { url: string }[] }>(
      'Page.getNavigationHistory',
    );
    return entries.map(({ url }) => url);
  };
  // The history is reset after the page has loaded, and nobody waits for that, hence the repeated
  // look.
  await vi.waitFor(async () => {
    expect(await readHistory()).toEqual([expect.stringMatching('^http://127')]);
  });
});

test('without a window its calls do nothing, and the clipboard says why', async () => {
  const window = createWindow(new HostEventHub());
  await window.maximize();
  await window.keepScreenOn(true);
  expect(await window.isFullScreen()).toBe(false);
  await expect(writeClipboard(undefined, 'text')).rejects.toMatchObject({ code: 'NOT_SUPPORTED' });
});

async function sizeOfFolder(folder: string): Promise<number> {
  const names = await readdir(folder, { recursive: true });
  // The browser may delete some meanwhile.
  const files = names.map((name) => stat(join(folder, name)).catch(() => ({ size: 0 })));
  return (await Promise.all(files)).reduce((sum, { size }) => sum + size, 0);
}
