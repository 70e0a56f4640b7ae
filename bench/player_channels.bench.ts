/*
 * Moves the focus from the channels of a TV's player to their groups, then counts the layouts that
 * the browser makes while one key leads back. The browser keeps a running total, so it is read
 * before and after that key, and the list must be complete before the first reading.
 */
import type { CDPSession, Page } from 'playwright-core';
import type { Measurement } from '../tools/measurement.ts';
import { openWorkbench } from './open_workbench.ts';

/** How often the page is laid out for the key that leads into a group of 300 channels in a TV's player. */
export async function measure(): Promise<Measurement[]> {
  const workbench = await openWorkbench();
  const { page } = workbench;
  try {
    await page.setViewportSize({ width: 960, height: 540 });
    await workbench.show("Channels in a TV's player", 'tv');
    await page.getByRole('button', { name: 'Channels', exact: true }).click();
    await press(page, 'ArrowLeft', 'groups:300');
    // The last of the 300 channels is in the page now, so building the list doesn't count as work
    // of the key.
    await page.locator('[data-focus-id="channels:300-299"]').waitFor({ state: 'attached' });
    const browser = await page.context().newCDPSession(page);
    await browser.send('Performance.enable');
    const before = await layoutCount(browser);
    await press(page, 'ArrowRight', 'channels:300-150');
    return [
      {
        name: "Layouts for the key that enters 300 channels of a TV's player",
        value: (await layoutCount(browser)) - before,
        unit: 'layouts',
        atMost: 20,
      },
    ];
  } finally {
    await workbench.close();
  }
}

async function press(page: Page, key: string, focused: string): Promise<void> {
  // A key goes to whatever has the focus, so something must have it before the press.
  await page.locator('[data-focus-id]:focus').waitFor();
  await page.keyboard.press(key);
  await page.locator(`[data-focus-id="${focused}"]:focus`).waitFor();
}

/** Since the session began. */
async function layoutCount(browser: CDPSession): Promise<number> {
  const { metrics } = await browser.send('Performance.getMetrics');
  return metrics.find(({ name }) => name === 'LayoutCount')!.value;
}
