import type { Page } from 'playwright-core';

/** What the browser itself records of a page while something happens there. */
export async function recordTrace<Event>(
  page: Page,
  categories: string[],
  act: () => Promise<void>,
): Promise<readonly Event[]> {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories });
  await act();
  const trace = JSON.parse((await browser.stopTracing()).toString()) as {
    readonly traceEvents: readonly Event[];
  };
  return trace.traceEvents;
}
