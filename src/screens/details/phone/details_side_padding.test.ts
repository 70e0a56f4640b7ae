import { expect, test } from 'vitest';
import { detailsSidePadding } from './details_side_padding.ts';

// The tablet's 236 is the edge of 16 plus half of what 760 leaves of 1200, which is 220.
test.each([
  ['a phone', 390, 844, 16],
  ['a phone on its side', 844, 390, 16],
  ['a tablet', 1200, 800, 236],
])('%s keeps its texts clear of the edges', (_device, width, height, padding) => {
  expect(detailsSidePadding({ width, height })).toBe(padding);
});
