import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import type { Page } from 'playwright-core';
import { fillDataFolder } from '../src/app/root/testing/fill_data_folder.ts';
import { RunningApp } from '../src/app/root/testing/running_app.ts';
import { AppSurface } from '../src/core/environment/app_surface.ts';
import { startWorld, type World } from '../test/world/world.ts';
import type { Measurement } from '../tools/measurement.ts';
import { countFrames } from './count_frames.ts';
import { workForKey } from './work_for_key.ts';

const ROUNDS = 8;
/** With 12 actors, and 20 titles of the home like it. */
const FILM = '[data-focus-id="top10-card:movie:410019"]';
/** Its first season has 10 episodes, its second 1,000. */
const SERIES = 'The Daily Tide';
/** From the push until all parts of the page are there. */
const ENTRANCE_MS = 916;
/** By then it has ended, however long the page took to build; what stands still draws no frames. */
const ENDED_MS = 1500;
const CALM_MS = 1500;

/** What the way to a title costs, how smoothly its page comes, and whether a long season keeps people waiting. */
export async function measure(): Promise<Measurement[]> {
  const world = await startWorld();
  const folder = await mkdtemp(join(tmpdir(), 'orvy_bench_'));
  try {
    await fillDataFolder(folder, []);
    const measurements = [
      await onApp(world, folder, 'tv', measureKeys),
      await onApp(world, folder, 'tv', measureEntrance),
    ];
    for (const surface of AppSurface.values) {
      measurements.push(await onApp(world, folder, surface, measureSeasons));
    }
    return measurements;
  } finally {
    await world.close();
    await rm(folder, { recursive: true, maxRetries: 5 });
  }
}

async function onApp(
  { backend, pictures }: World,
  dataFolder: string,
  surface: AppSurface,
  measureIn: (page: Page, surface: AppSurface) => Promise<Measurement>,
): Promise<Measurement> {
  const options = { dataFolder, surface, backend: backend.url, images: pictures.origin };
  const app = await RunningApp.start(options);
  try {
    return await measureIn(app.page, surface);
  } finally {
    await app.close();
  }
}

/** What else lies on the home and on a film's page can come when people have their answer. */
async function measureKeys(page: Page): Promise<Measurement> {
  await page.locator('[data-focus-id="hero:play"]:focus').waitFor();
  await page.waitForTimeout(CALM_MS);
  const arrow = await workForKey(page, 'ArrowDown', CALM_MS);
  await page.locator(FILM).focus();
  await page.waitForTimeout(CALM_MS);
  const film = await workForKey(page, 'Enter', ENDED_MS);
  return {
    name: 'Elements styled and laid out until a TV answers a key, against those seen',
    value: (arrow.done + film.done) / (arrow.seen + film.seen),
    unit: 'times',
    atMost: 1.5,
  };
}

async function measureEntrance(page: Page): Promise<Measurement> {
  const film = page.locator(FILM);
  const picture = await page.context().newPage();
  await picture.setContent('<body style="margin: 0; background: #090b11">');
  let [entrance, fade] = [0, 0];
  for (let round = 0; round < ROUNDS; round++) {
    await page.bringToFront();
    await film.focus();
    await page.waitForTimeout(CALM_MS);
    const coming = await countFrames(page, async () => {
      await page.keyboard.press('Enter');
      await page.waitForTimeout(ENDED_MS);
    });
    await page.keyboard.press('Escape');
    // Its way back draws frames too.
    await page.waitForTimeout(CALM_MS);
    await picture.bringToFront();
    const fading = await countFrames(picture, () => picture.evaluate(fadeInPicture, ENTRANCE_MS));
    // The best round of each: other programs only ever make it less smooth.
    entrance = Math.max(entrance, coming.drawn);
    fade = Math.max(fade, fading.drawn);
  }
  return {
    name: "Frames while a title's page appears on a TV, against a picture that fades in",
    value: (100 * entrance) / fade,
    unit: '%',
    atLeast: 90,
  };
}

/** Runs in the page. */
async function fadeInPicture(duration: number): Promise<void> {
  const canvas = document.createElement('canvas');
  canvas.style.cssText = 'position: fixed; inset: 0; width: 100%; height: 100%';
  const context = canvas.getContext('2d')!;
  context.fillStyle = 'teal';
  context.fillRect(0, 0, canvas.width, canvas.height);
  document.body.replaceChildren(canvas);
  await canvas.animate({ opacity: [0, 1] }, duration).finished;
}

async function measureSeasons(page: Page, surface: AppSurface): Promise<Measurement> {
  const card = page.getByRole('button', { name: SERIES }).first();
  await card.scrollIntoViewIfNeeded();
  await card.click();
  await page.getByRole('radio', { name: 'Season 2' }).waitFor();
  await page.waitForTimeout(CALM_MS);
  let [short, long] = [Infinity, Infinity];
  for (let round = 0; round < ROUNDS; round++) {
    long = Math.min(long, await page.evaluate(timeToSeason, 2));
    short = Math.min(short, await page.evaluate(timeToSeason, 1));
  }
  return {
    name: `Until a season of 1,000 episodes shows, against one with 10 (${surface})`,
    value: long / short,
    unit: 'times',
    atMost: 2,
  };
}

/** Runs in the page: milliseconds from the choice to the picture with the first episode. */
async function timeToSeason(season: number): Promise<number> {
  const chips = [...document.querySelectorAll<HTMLElement>('[role="radio"]')];
  const start = performance.now();
  chips.find(({ textContent }) => textContent === `Season ${season}`)?.click();
  const still = `img[src*="still_420101_${season}_1.jpg"]`;
  do {
    await new Promise(requestAnimationFrame);
  } while (!document.querySelector(still));
  const shown = performance.now() - start;
  await new Promise((resolve) => setTimeout(resolve, 500));
  return shown;
}
