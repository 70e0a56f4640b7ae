import type { Page } from 'playwright-core';
import { recordTrace } from './record_trace.ts';

interface TraceEvent {
  readonly name: string;
  readonly args: { readonly data?: { readonly type?: string; readonly duration?: number } };
}

/** The browser's own record of each key that is pressed, up to the picture that shows what it did. */
export async function timeKeys(page: Page, press: () => Promise<void>): Promise<number[]> {
  const events = await recordTrace<TraceEvent>(page, ['devtools.timeline'], press);
  return events.flatMap(({ name, args: { data } }) =>
    name === 'EventTiming' && data?.type === 'keydown' ? [data.duration ?? Infinity] : [],
  );
}
