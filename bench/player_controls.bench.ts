import { setTimeout as wait } from 'node:timers/promises';
import type { Locator, Page } from 'playwright-core';
import type { Measurement } from '../tools/measurement.ts';
import { median } from './median.ts';
import { type OpenWorkbench, openWorkbench, serveFastFilm } from './open_workbench.ts';
import { processorTime } from './processor_time.ts';
import { timeKeys } from './time_keys.ts';

const PLAYER = { item: 'Player: films and channels', film: 'A film that was seen' };
const ENGINE_ALONE = { item: 'Player: its engine alone', film: 'A film' };
const PICTURES_PER_SECOND = 50;
const ROUNDS = 7;
const KEYS = 5;
/** The controls of a TV go by themselves. */
const HIDDEN_AFTER_MS = 5500;
const PLAYED_MS = 10_000;
/** By then a key has shown on the screen. */
const PAINTED_MS = 500;

/** What the picture's worker told last, and when. */
interface Count {
  readonly shown: number;
  readonly time: number;
}

/** How quickly the controls answer, and what they cost a film that plays below them. */
export async function measure(): Promise<Measurement[]> {
  const workbench = await openWorkbench();
  const { page, world } = workbench;
  await page.setViewportSize({ width: 1280, height: 720 });
  try {
    const seek = {
      name: 'From a press on the seek bar to the new picture, against the engine alone',
      value: (await seekWithControls(workbench)) / (await seekAlone(workbench)),
      unit: 'times',
      atMost: 2.5,
    };
    await serveFastFilm(world);
    const below: number[] = [];
    const alone: number[] = [];
    for (let round = 0; round < 2; round++) {
      below.push(await workOf(workbench, PLAYER));
      alone.push(await workOf(workbench, ENGINE_ALONE));
    }
    const cost = {
      name: 'Processor time of a film below hidden controls, against its bare picture',
      // What else the machine does only adds to it.
      value: Math.min(...below) / Math.min(...alone),
      unit: 'times',
      atMost: 1.15,
    };
    return [seek, cost, ...(await showControls(workbench))];
  } finally {
    await workbench.close();
  }
}

async function seekWithControls(workbench: OpenWorkbench): Promise<number> {
  const { page } = workbench;
  await workbench.show(PLAYER.item, 'desktop');
  await page.getByRole('button', { name: PLAYER.film }).click();
  await page.getByRole('button', { name: 'Pause' }).click();
  return timeSeeks(page, page.getByRole('slider'));
}

async function seekAlone(workbench: OpenWorkbench): Promise<number> {
  const { page, world } = workbench;
  await workbench.show('Player', 'desktop');
  await page.getByLabel('Address').fill(world.media.longFilmUrl);
  await page.getByRole('button', { name: 'Open' }).click();
  await page.locator('output').waitFor();
  await page.getByRole('button', { name: 'Pause' }).click();
  return timeSeeks(page, page.getByLabel('Position'));
}

/** Milliseconds from a press on the bar of a paused film to another picture; the best of some. */
async function timeSeeks(page: Page, bar: Locator): Promise<number> {
  // Until all is loaded.
  await wait(3000);
  const times: number[] = [];
  for (let round = 1; round <= ROUNDS; round++) {
    // Hidden controls come with the mouse.
    await page.mouse.move(600, 200 + round);
    await bar.waitFor();
    const changed = page.evaluate(timeToOtherPicture);
    const { width = 0, height = 0 } = (await bar.boundingBox()) ?? {};
    await bar.click({ position: { x: (width * round) / (ROUNDS + 1), y: height / 2 } });
    times.push(await changed);
    await wait(500);
  }
  return Math.min(...times);
}

/** Runs in the page. */
async function timeToOtherPicture(): Promise<number> {
  const context = new OffscreenCanvas(64, 36).getContext('2d', { willReadFrequently: true })!;
  const look = (): string => {
    context.drawImage(document.querySelector('canvas')!, 0, 0, 64, 36);
    return context.getImageData(0, 0, 64, 36).data.join();
  };
  const before = look();
  const pressedAt = await new Promise<number>((resolve) => {
    window.addEventListener('pointerdown', ({ timeStamp }) => resolve(timeStamp), {
      once: true,
      capture: true,
    });
  });
  do {
    await new Promise(requestAnimationFrame);
  } while (look() === before);
  return performance.now() - pressedAt;
}

/** Seconds of processor time for some seconds of the film. */
async function workOf(workbench: OpenWorkbench, { item, film }: typeof PLAYER): Promise<number> {
  const { page } = workbench;
  await workbench.show(item, 'tv');
  await page.getByRole('button', { name: film, exact: true }).click();
  await page.locator('canvas').waitFor();
  await wait(2 * HIDDEN_AFTER_MS);
  const before = processorTime();
  await wait(PLAYED_MS);
  return processorTime() - before;
}

async function showControls(workbench: OpenWorkbench): Promise<Measurement[]> {
  const { page } = workbench;
  await page.addInitScript(countPictures);
  await workbench.show(PLAYER.item, 'tv');
  await page.getByRole('button', { name: PLAYER.film }).click();
  await page.getByTestId('player:layer:tv-controls').waitFor();
  await wait(HIDDEN_AFTER_MS);
  const count = (): Promise<Count> =>
    page.evaluate(() => JSON.parse(document.body.dataset.count ?? '') as Count);
  const before = await count();
  // The best round: other programs only ever make it slower.
  let best = Infinity;
  for (let round = 0; round < ROUNDS; round++) {
    best = Math.min(best, median(await timeKeys(page, () => showAgain(page))));
  }
  const after = await count();
  const expected = ((after.time - before.time) / 1000) * PICTURES_PER_SECOND;
  return [
    {
      name: 'From a key to the painted controls over a 720p50 film, median',
      value: best,
      unit: 'ms',
      atMost: 32,
    },
    {
      name: 'Pictures shown of that film meanwhile',
      value: (100 * (after.shown - before.shown)) / expected,
      unit: '%',
      atLeast: 95,
    },
  ];
}

async function showAgain(page: Page): Promise<void> {
  for (let time = 0; time < KEYS; time++) {
    // Controls go at once when the window isn't in front any more.
    await page.evaluate(() => window.dispatchEvent(new Event('blur')));
    await page.getByTestId('player:layer:tv-controls').waitFor({ state: 'detached' });
    await wait(PAINTED_MS);
    await page.keyboard.press('ArrowUp');
    await wait(PAINTED_MS);
  }
}

/** Runs in the page: notes what the worker that draws the pictures tells. */
function countPictures(): void {
  window.Worker = class extends Worker {
    constructor(address: string | URL, options?: WorkerOptions) {
      super(address, options);
      this.addEventListener('message', ({ data }: MessageEvent<{ shown?: number }>) => {
        if (data.shown === undefined) return;
        const count: Count = { shown: data.shown, time: performance.now() };
        document.body.dataset.count = JSON.stringify(count);
      });
    }
  };
}
