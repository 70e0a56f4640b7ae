import { setTimeout as wait } from 'node:timers/promises';
import type { Page } from 'playwright-core';
import type { Measurement } from '../tools/measurement.ts';
import { median } from './median.ts';
import { openWorkbench } from './open_workbench.ts';

const ZAPS = 10;
/** Until a channel has settled. */
const WATCHED_MS = 2500;

/** How long people wait for the next channel, against the engine alone. */
export async function measure(): Promise<Measurement[]> {
  const workbench = await openWorkbench();
  const { page } = workbench;
  try {
    await workbench.show('Player: films and channels', 'desktop');
    await page.getByRole('button', { name: 'A channel of a panel' }).click();
    await page.getByText('Tin Whistle Music').waitFor();
    // It is followed by a red channel and a blue one.
    await page.keyboard.press('ArrowUp');
    await page.getByText('Brass Hour').waitFor();
    const player = await timeZaps(page);

    await workbench.show('Player: its engine alone', 'desktop');
    await page.getByText('Arrow keys').waitFor();
    await page.keyboard.press('ArrowUp');
    const alone = await timeZaps(page);
    return [
      {
        name: 'From the key that zaps to the next channel’s picture, against the engine alone',
        value: player / alone,
        unit: 'times',
        atMost: 1.5,
      },
    ];
  } finally {
    await workbench.close();
  }
}

/** The median of some, there and back. */
async function timeZaps(page: Page): Promise<number> {
  await page.locator('canvas').waitFor();
  const times: number[] = [];
  for (let zap = 0; zap < ZAPS; zap++) {
    await wait(WATCHED_MS);
    // Keys are quicker than scripts: it must be watching before.
    const watch = await page.evaluateHandle(watchColour);
    await page.keyboard.press(zap % 2 ? 'ArrowDown' : 'ArrowUp');
    times.push(await watch.evaluate(({ changed }) => changed));
  }
  return median(times);
}

/** Runs in the page: from the next key to a picture that is blue instead of red, or red instead of blue. */
function watchColour(): { changed: Promise<number> } {
  const context = new OffscreenCanvas(1, 1).getContext('2d', { willReadFrequently: true })!;
  const look = (): boolean | undefined => {
    const canvas = document.querySelector('canvas');
    if (!canvas) return undefined;
    context.drawImage(canvas, 0, 0, 1, 1);
    const [red = 0, , blue = 0] = context.getImageData(0, 0, 1, 1).data;
    return red === blue ? undefined : red > blue;
  };
  const wasRed = look();
  const changed = new Promise<number>((resolve, reject) => {
    const wait = ({ timeStamp }: KeyboardEvent): void => {
      const check = (): void => {
        const isRed = look();
        const time = performance.now() - timeStamp;
        if (isRed !== undefined && isRed !== wasRed) resolve(time);
        else if (time < 20_000) requestAnimationFrame(check);
        else reject(new Error('The channel did not change.'));
      };
      check();
    };
    window.addEventListener('keydown', wait, { once: true, capture: true });
  });
  return { changed };
}
