/**
 * Resolves with the timestamp of the next animation frame, before it is painted.
 */
export function nextFrame(): Promise<unknown> {
  return new Promise((resolve) => requestAnimationFrame(resolve));
}
