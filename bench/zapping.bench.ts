import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import type { Measurement } from '../tools/measurement.ts';
import { median } from './median.ts';
import { openWorkbench } from './open_workbench.ts';

const ROUNDS = 10;
/** Nobody zaps on before the picture has settled. */
const WATCHED_MS = 1500;
/** A player has given up on a channel by then, and says why. */
const PATIENCE_MS = 30_000;

const PLAYERS = [
  { surface: 'tv', item: 'Player: as a TV has it' },
  { surface: 'desktop', item: 'Player: films and channels' },
];

/** How long viewers wait for the next channel, against the running engine alone. */
export async function measure(): Promise<Measurement[]> {
  const workbench = await openWorkbench();
  const { page } = workbench;
  try {
    await workbench.show('Zapping with the engine alone', 'tv');
    const engine = await timeZaps(page, 'ArrowDown');

    const figures: Measurement[] = [];
    for (const { surface, item } of PLAYERS) {
      await workbench.show(item, surface);
      await page.getByRole('button', { name: 'A channel of a panel' }).click();
      figures.push({
        name: `From the key that zaps on a ${surface} to the next channel, against the engine alone`,
        value: (await timeZaps(page, 'ArrowUp')) / engine,
        unit: 'times',
        atMost: 1.5,
      });
    }
    return figures;
  } finally {
    await workbench.close();
  }
}

/** Up leads from a red channel to a blue one, Down back; the given key to the red one at first. */
async function timeZaps(page: Page, firstKey: string): Promise<number> {
  await page.locator('canvas').waitFor();
  await wait(2 * WATCHED_MS);
  await zap(page, firstKey, 'red');
  const times: number[] = [];
  while (times.length < ROUNDS) {
    times.push(await zap(page, 'ArrowUp', 'blue'), await zap(page, 'ArrowDown', 'red'));
  }
  return median(times);
}

async function zap(page: Page, key: string, colour: 'red' | 'blue'): Promise<number> {
  const press = await page.evaluateHandle(nextPress);
  await page.keyboard.press(key);
  const time = await press.evaluate(timeToColour, { colour, patienceMs: PATIENCE_MS });
  await wait(WATCHED_MS);
  return time;
}

/** Runs in the page. */
function nextPress(): { readonly time: Promise<number> } {
  const time = new Promise<number>((resolve) => {
    const options = { once: true, capture: true };
    window.addEventListener('keydown', ({ timeStamp }) => resolve(timeStamp), options);
  });
  return { time };
}

/** Runs in the page: milliseconds from a press to a picture of that colour. */
async function timeToColour(
  press: ReturnType<typeof nextPress>,
  { colour, patienceMs }: { readonly colour: 'red' | 'blue'; readonly patienceMs: number },
): Promise<number> {
  const context = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!;
  const isShown = (): boolean => {
    context.drawImage(document.querySelector('canvas')!, 0, 0, 1, 1);
    const [red = 0, , blue = 0] = context.getImageData(0, 0, 1, 1).data;
    return colour === 'red' ? red > blue + 20 : blue > red + 20;
  };
  const pressedAt = await press.time;
  while (!isShown()) {
    if (performance.now() - pressedAt > patienceMs) {
      throw new Error(`No ${colour} picture came. The player says: ${document.body.innerText}`);
    }
    await new Promise(requestAnimationFrame);
  }
  return performance.now() - pressedAt;
}
