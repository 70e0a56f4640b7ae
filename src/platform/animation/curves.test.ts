import { expect, it } from 'vitest';
import { cubic, interval } from './curves.ts';

it.each([
  ['before the interval', 0.2, 0],
  ['at its end', 0.85, 1],
  ['at the very end', 1, 1],
  // The curve's own middle, 0.315, lies in the middle of the interval.
  ['in its middle', 0.6, 0.315],
])('follows a curve over a part of the way: %s', (_where, progress, expected) => {
  const curve = interval(0.35, 0.85, cubic(0.42, 0, 1, 1));
  expect(curve(progress)).toBeCloseTo(expected, 3);
});
