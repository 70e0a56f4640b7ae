import type { Page } from 'playwright-core';
import type { Measurement } from '../tools/measurement.ts';
import { median } from './median.ts';
import { openWorkbench, type OpenWorkbench } from './open_workbench.ts';
import { timeKeys } from './time_keys.ts';

const ROUNDS = 7;
const KEYS = 12;
/** People look before they press again. */
const PAUSE_MS = 250;
const CHANNEL = '[data-focus-id^="player:live-channel-picker:channel:"]';

/** What a group of 2,000 channels costs those who open it, scroll it, or walk through it with a remote. */
export async function measure(): Promise<Measurement[]> {
  const workbench = await openWorkbench();
  const { page } = workbench;
  try {
    await page.setViewportSize({ width: 1440, height: 900 });
    const opening: Record<number, number> = { 20: Infinity, 2000: Infinity };
    // In turns, and the best of each: other programs disturb both alike.
    for (let round = 0; round < ROUNDS; round++) {
      for (const size of [20, 2000]) {
        opening[size] = Math.min(opening[size] ?? 0, await timeToOpen(workbench, size));
      }
    }
    const list = await bestRate(page, CHANNEL);
    await page.setContent(
      '<div style="height: 100vh; overflow: auto"><p id="empty" style="height: 190000px">.</p></div>',
    );
    const empty = await bestRate(page, '#empty');
    return [
      {
        name: 'Until a first list of 2,000 channels stands open, against one of 20',
        value: (opening[2000] ?? 0) / (opening[20] ?? 0),
        unit: 'times',
        atMost: 2,
      },
      {
        name: 'Frames of that list at 3,000 px a second, of those of an empty page',
        value: (100 * list) / empty,
        unit: '%',
        atLeast: 75,
      },
      {
        name: 'From a key of the remote to the painted focus in that list, median',
        value: await timeFocus(workbench),
        unit: 'ms',
        atMost: 16,
      },
    ];
  } finally {
    await workbench.close();
  }
}

/** Milliseconds from the press until the list has slid in and its channels are painted. */
async function timeToOpen(workbench: OpenWorkbench, size: number): Promise<number> {
  const { page } = workbench;
  await workbench.show('Lists of live channels', 'desktop');
  const button = page.getByRole('button', { name: `A group of ${size}`, exact: true });
  await button.waitFor();
  const opened = page.evaluate(timeToElement, CHANNEL);
  await button.click();
  return opened;
}

/** Runs in the page: from the next click to the frame that shows such an element in an open list. */
async function timeToElement(selector: string): Promise<number> {
  const clickedAt = await new Promise<number>((resolve) => {
    window.addEventListener('click', ({ timeStamp }) => resolve(timeStamp), {
      once: true,
      capture: true,
    });
  });
  const isOpen = (): boolean => {
    const list = document.querySelector(selector)?.closest('[role=dialog]');
    return list?.getBoundingClientRect().left === 0;
  };
  do {
    await new Promise(requestAnimationFrame);
  } while (!isOpen());
  await new Promise(requestAnimationFrame);
  return performance.now() - clickedAt;
}

async function bestRate(page: Page, content: string): Promise<number> {
  let best = 0;
  for (let round = 0; round < ROUNDS; round++) {
    best = Math.max(best, await page.evaluate(scrollFast, content));
  }
  return best;
}

/** Runs in the page: scrolls the box around the element for two seconds, and answers the frames a second. */
async function scrollFast(content: string): Promise<number> {
  const pixelsPerMs = 3;
  const durationMs = 2000;
  let box = document.querySelector(content)?.parentElement;
  while (box && box.scrollHeight <= box.clientHeight + 1) box = box.parentElement;
  if (!box) throw new Error('Nothing scrolls.');
  box.scrollTop = 0;
  const start = await new Promise<number>(requestAnimationFrame);
  let frames = 0;
  for (let now = start; now - start < durationMs; frames++) {
    box.scrollTop = (now - start) * pixelsPerMs;
    now = await new Promise<number>(requestAnimationFrame);
  }
  if (box.scrollTop < durationMs) throw new Error('The list did not scroll.');
  return (1000 * frames) / durationMs;
}

async function timeFocus(workbench: OpenWorkbench): Promise<number> {
  const { page } = workbench;
  await page.setViewportSize({ width: 960, height: 540 });
  await workbench.show('Lists of live channels', 'tv');
  await page.getByRole('button', { name: 'A group of 2000' }).click();
  await page.locator(`${CHANNEL}:focus`).waitFor();
  const walk = async (): Promise<void> => {
    for (let key = 0; key < KEYS; key++) {
      await page.keyboard.press('ArrowDown');
      await page.waitForTimeout(PAUSE_MS);
    }
  };
  await walk();
  // The best round: other programs only ever make it slower.
  let best = Infinity;
  for (let round = 0; round < ROUNDS; round++) {
    best = Math.min(best, median(await timeKeys(page, walk)));
  }
  return best;
}
