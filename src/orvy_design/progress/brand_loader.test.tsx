/*
 * Checks that loaders mounted at different times show the same movement, and that setting the
 * shared frame clock holds them still until it is let go.
 */
import { expect, it } from 'vitest';
import { nextFrame } from '../../platform/testing/next_frame.ts';
import { testRoot } from '../../platform/testing/test_root.ts';
import { loaderFrameClock } from '../brand/loader_frame_clock.ts';
import { BrandLoader } from './brand_loader.tsx';

const { host, render } = testRoot();

it('moves all loaders alike, and holds them while the clock does', async () => {
  const eyes = () =>
    Array.from(host.querySelectorAll('svg:last-child'), (eye) => getComputedStyle(eye).transform);
  render([<BrandLoader key="old" size="xl" />]);
  await nextFrame();
  await nextFrame();
  render([<BrandLoader key="old" size="xl" />, <BrandLoader key="new" size="xl" />]);
  await nextFrame();
  const [first, second] = eyes();
  expect(first).toBe(second);

  loaderFrameClock.set(1700 * 0.48);
  await nextFrame();
  // 11 of 54 to the left and 12 of 50 down, on a mark of 51.84 × 48.
  const held = eyes();
  // 51.84 × 11 / 54 is 10.56 and 48 × 12 / 50 is 11.52; the pattern leaves room for rounding in
  // the last digits.
  expect(held[0]).toMatch(/^matrix\(1, 0, 0, 1, -10\.5\d+, 11\.52\d*\)$/);
  await nextFrame();
  expect(eyes()).toEqual(held);
  // Lets the clock run again, so the eyes must leave the held place.
  loaderFrameClock.set(undefined);
  await expect.poll(eyes).not.toEqual(held);
});
