import type { WindowPage } from './window_page.ts';

const TELEVISION_WIDTH = 960;

/** A television that fills its screen is 960 × 540 logical pixels, whatever the screen has. */
export async function scaleToTelevision(page: WindowPage, isFull: boolean): Promise<void> {
  await page.send('Emulation.clearDeviceMetricsOverride');
  if (!isFull) return;
  const [width = 0, height = 0, density = 1] = (await page.evaluate(
    '[screen.width, screen.height, devicePixelRatio]',
  )) as number[];
  const scale = width / TELEVISION_WIDTH;
  if (scale <= 0) return;
  await page.send('Emulation.setDeviceMetricsOverride', {
    width: TELEVISION_WIDTH,
    height: Math.round(height / scale),
    deviceScaleFactor: density * scale,
    scale,
    mobile: false,
    // Else the browser shrinks the page's part of the window and leaves the rest white.
    dontSetVisibleSize: true,
  });
}
