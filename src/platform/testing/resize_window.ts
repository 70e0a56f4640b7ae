import { page } from 'vitest/browser';

/** Ends when the window has heard of it: two changes at once are told as one. */
export async function resizeWindow(width: number, height: number): Promise<void> {
  const isHeard = new Promise<void>((resolve) => {
    const listen = (): void => {
      // An earlier change may be told only now.
      if (innerWidth !== width || innerHeight !== height) return;
      window.removeEventListener('resize', listen);
      resolve();
    };
    window.addEventListener('resize', listen);
  });
  await page.viewport(width, height);
  await isHeard;
}
