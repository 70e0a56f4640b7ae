import type { Page } from 'playwright-core';

interface TraceEvent {
  readonly name: string;
  readonly args: { readonly data?: { readonly type?: string; readonly duration?: number } };
}

/** The browser's own record of each key that is pressed, up to the picture that shows what it did. */
export async function timeKeys(page: Page, press: () => Promise<void>): Promise<number[]> {
  const browser = page.context().browser()!;
  await browser.startTracing(page, { categories: ['devtools.timeline'] });
  await press();
  const trace = JSON.parse((await browser.stopTracing()).toString()) as {
    readonly traceEvents: readonly TraceEvent[];
  };
  return trace.traceEvents.flatMap(({ name, args: { data } }) =>
    name === 'EventTiming' && data?.type === 'keydown' ? [data.duration ?? Infinity] : [],
  );
}
