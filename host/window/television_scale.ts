import type { WindowPage, WindowState } from './window_page.ts';

const TELEVISION = { width: 960, height: 540 };

/** Where no window manager runs, a full screen is only as large as the window was. */
export async function fillScreen(page: WindowPage): Promise<void> {
  const [width = 0, height = 0] = (await page.evaluate(
    '[screen.width, screen.height]',
  )) as number[];
  await page.resize({ left: 0, top: 0, width, height });
}

/** A television that fills its screen is 960 × 540 logical pixels, whatever the screen has. */
export async function scaleToTelevision(page: WindowPage, state: WindowState): Promise<void> {
  await page.send('Emulation.clearDeviceMetricsOverride');
  if (state === 'normal') await page.resize(TELEVISION);
  if (state !== 'fullscreen') return;
  const [width = 0, height = 0, density = 1] = (await page.evaluate(
    '[screen.width, screen.height, devicePixelRatio]',
  )) as number[];
  const scale = width / TELEVISION.width;
  if (scale <= 0) return;
  await page.send('Emulation.setDeviceMetricsOverride', {
    width: TELEVISION.width,
    height: Math.round(height / scale),
    deviceScaleFactor: density * scale,
    scale,
    mobile: false,
    // Else the browser shrinks the page's part of the window and leaves the rest white.
    dontSetVisibleSize: true,
  });
}
