import { sendToBrowser } from './send_to_browser.ts';

const STEPS = 10;

/** Puts a finger on the middle of an element, moves it down by so many pixels, and lifts it. */
export async function dragByFinger(element: Element, distance: number): Promise<void> {
  const frame = window.frameElement?.getBoundingClientRect() ?? { x: 0, y: 0 };
  const { x, y, width, height } = element.getBoundingClientRect();
  const touch = (type: string, touchPoints: readonly object[]) =>
    sendToBrowser('Input.dispatchTouchEvent', { type, touchPoints });
  const pointAt = (moved: number) => ({
    x: frame.x + x + width / 2,
    y: frame.y + y + height / 2 + moved,
  });
  await touch('touchStart', [pointAt(0)]);
  for (let step = 1; step <= STEPS; step++) {
    await touch('touchMove', [pointAt((distance * step) / STEPS)]);
    // A drag is followed frame by frame.
    await new Promise(requestAnimationFrame);
  }
  await touch('touchEnd', []);
}
