/*
 * Starts a film and a channel both in the whole player and in its engine alone, and compares the
 * best times to a picture that isn't black. The clock runs inside the page, from its own entry for
 * the launch, so the way between this process and the browser isn't counted.
 */
import type { Measurement } from '../tools/measurement.ts';
import { type OpenWorkbench, openWorkbench } from './open_workbench.ts';

const ROUNDS = 5;

const TITLES = [
  { name: 'a film', button: 'A film that was seen', alone: 'A film' },
  { name: 'a channel', button: 'A channel', alone: 'A channel' },
] as const;

/** How long people look at a black picture, against the engine alone. */
export async function measure(): Promise<Measurement[]> {
  const workbench = await openWorkbench();
  try {
    const figures: Measurement[] = [];
    for (const { name, button, alone } of TITLES) {
      const player: number[] = [];
      const engine: number[] = [];
      for (let round = 0; round < ROUNDS; round++) {
        player.push(await timeToPicture(workbench, 'Player: films and channels', button));
        engine.push(await timeToPicture(workbench, 'Player: its engine alone', alone));
      }
      figures.push({
        name: `From the launch of ${name} to its picture, against the engine alone`,
        // The best of each: other programs disturb both alike.
        value: Math.min(...player) / Math.min(...engine),
        unit: 'times',
        atMost: 1.5,
      });
    }
    return figures;
  } finally {
    await workbench.close();
  }
}

async function timeToPicture(
  workbench: OpenWorkbench,
  item: string,
  button: string,
): Promise<number> {
  const { page } = workbench;
  // Loads a new page, whose performance entries start empty, so the launch found below belongs to
  // this round.
  await workbench.show(item, 'desktop');
  await page.getByRole('button', { name: button, exact: true }).click();
  const picture = await page.waitForFunction(
    () => {
      const canvas = document.querySelector('canvas');
      const context = new OffscreenCanvas(1, 1).getContext('2d');
      if (!canvas || !context) return 0;
      // The whole picture is drawn into one pixel; a sum of its colours above 0 means that
      // something other than black is there.
      context.drawImage(canvas, 0, 0, 1, 1);
      const [red = 0, green = 0, blue = 0] = context.getImageData(0, 0, 1, 1).data;
      const [launch] = performance.getEntriesByName('playback launched');
      // A 0 keeps the wait going, so the first other value is the elapsed time itself.
      return red + green + blue > 0 && launch ? performance.now() - launch.startTime : 0;
    },
    undefined,
    { polling: 'raf' },
  );
  return picture.jsonValue();
}
