import type { Page } from 'playwright-core';
import { recordTrace } from './record_trace.ts';

interface TraceEvent {
  readonly name: string;
  readonly args: { readonly hasPartialUpdate?: boolean };
}

export interface FrameCount {
  readonly drawn: number;
  readonly dropped: number;
}

/** By the browser's own record: the frames that had something new to show, in time or too late. */
export async function countFrames(page: Page, act: () => Promise<void>): Promise<FrameCount> {
  // All others would be recorded as well, and take minutes to read.
  const categories = ['-*', 'disabled-by-default-devtools.timeline.frame'];
  const events = await recordTrace<TraceEvent>(page, categories, act);
  const count = (wanted: string) =>
    // A frame that shows only some of the news in time is late with the rest, but doesn't stand still.
    events.filter(({ name, args }) => name === wanted && !args.hasPartialUpdate).length;
  return { drawn: count('DrawFrame'), dropped: count('DroppedFrame') };
}
