import type { Page } from 'playwright-core';
import { recordTrace } from './record_trace.ts';

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly ts: number;
  readonly args: {
    readonly data?: { readonly type?: string; readonly duration?: number };
    readonly elementCount?: number;
    readonly beginData?: { readonly dirtyObjects?: number };
  };
}

/**
 * How many elements the browser styles and lays out from a key to the picture that shows what it did, and how
 * many are seen once the page has come to rest. However slow or busy the machine is, they are the same.
 */
export async function workForKey(
  page: Page,
  key: string,
  restMs: number,
): Promise<{ readonly done: number; readonly seen: number }> {
  const events = await recordTrace<TraceEvent>(page, ['devtools.timeline'], async () => {
    await page.keyboard.press(key);
    await page.waitForTimeout(restMs);
  });
  const press = events.find(
    ({ name, args: { data } }) => name === 'EventTiming' && data?.type === 'keydown',
  )!;
  const end = press.ts + 1000 * (press.args.data?.duration ?? Infinity);
  const done = events
    .filter(({ pid, ts }) => pid === press.pid && ts >= press.ts && ts < end)
    .map(({ args }) => args.elementCount ?? args.beginData?.dirtyObjects ?? 0)
    .reduce((sum, count) => sum + count, 0);
  return { done, seen: await page.evaluate(countSeen) };
}

/** Runs in the page. */
function countSeen(): number {
  return [...document.querySelectorAll('body *')].filter((element) => {
    const { left, top, right, bottom } = element.getBoundingClientRect();
    const isInWindow = right > 0 && bottom > 0 && left < innerWidth && top < innerHeight;
    return isInWindow && element.checkVisibility();
  }).length;
}
