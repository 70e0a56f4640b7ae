import type { BrowserWindow } from './browser_window.ts';

const TELEVISION_WIDTH = 960;

/** A television that fills its screen is 960 × 540 logical pixels, whatever the screen has. */
export async function scaleToTelevision(browser: BrowserWindow, isFull: boolean): Promise<void> {
  await browser.send('Emulation.clearDeviceMetricsOverride');
  if (!isFull) return;
  const [width = 0, height = 0, density = 1] = (await browser.evaluate(
    '[screen.width, screen.height, devicePixelRatio]',
  )) as number[];
  const scale = width / TELEVISION_WIDTH;
  if (scale <= 0) return;
  await browser.send('Emulation.setDeviceMetricsOverride', {
    width: TELEVISION_WIDTH,
    height: Math.round(height / scale),
    deviceScaleFactor: density * scale,
    scale,
    mobile: false,
    // Else the browser shrinks the page's part of the window and leaves the rest white.
    dontSetVisibleSize: true,
  });
}
