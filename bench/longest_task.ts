import type { Page } from 'playwright-core';
import { recordTrace } from './record_trace.ts';

interface TraceEvent {
  readonly name: string;
  readonly pid: number;
  readonly tid: number;
  /** Of the processor alone: other programs only make it wait. */
  readonly tdur?: number;
  readonly args: { readonly name?: string };
}

/** The browser's own record of how long the page was busy at once, in milliseconds. */
export async function longestTask(page: Page, work: () => Promise<void>): Promise<number> {
  const events = await recordTrace<TraceEvent>(page, ['toplevel', '__metadata'], work);
  const threadOf = ({ pid, tid }: TraceEvent): string => `${pid}:${tid}`;
  const pages = events.filter(({ args }) => args.name === 'CrRendererMain');
  const ofPage = new Set(pages.map(threadOf));
  const tasks = events.filter((event) => ofPage.has(threadOf(event)));
  return Math.max(...tasks.map(({ tdur = 0 }) => tdur / 1000));
}
