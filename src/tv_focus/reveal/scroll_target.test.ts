/*
 * Pins three scroll calculations to one shared scroll state. Each expected number is an absolute
 * scroll position, not a distance, and undefined means that the view stays where it is.
 */
import { expect, it } from 'vitest';
import { anchoredScrollTarget, pageScrollTarget, rowScrollTarget } from './scroll_target.ts';

const scroll = { position: 500, max: 2000, viewport: 1000 };

it.each<[string, number, number, number | undefined]>([
  ['30 px from the right edge stays', 870, 100, undefined],
  ['10 px from the right edge ends 48 px from it', 890, 100, 538],
  ['cut off on the left begins 48 px from the edge', -20, 100, 432],
  ['too wide is centred', 900, 980, 1390],
])('a card of a row that is %s', (_what, start, length, expected) => {
  expect(rowScrollTarget(scroll, { start, length })).toBe(expected);
});

it.each<[string, number, number, number | undefined]>([
  ['between 20% and 70% stays', 200, 500, undefined],
  ['that begins at 80% is centred at 45%', 800, 100, 900],
  ['taller than the view begins just below its top', 300, 1200, 784],
])('an element of a page %s', (_what, start, length, expected) => {
  expect(pageScrollTarget(scroll, { start, length })).toBe(expected);
});

// The start plus position 500 gives the place in the content: -300 becomes 200, which the first
// screenful shows, while 800 becomes 1300 and falls back to the page's rule. 450 becomes 950, so
// its end at 1050 has to come up to 984, hence 66.
it.each<[string, number, number, number | undefined]>([
  ['on the first screenful shows the top', -300, 100, 0],
  ['at its very end is shown whole', 450, 100, 66],
  ['below it is centred at 45%', 800, 100, 900],
])('an element of an anchored page %s', (_what, start, length, expected) => {
  expect(anchoredScrollTarget(scroll, { start, length })).toBe(expected);
});
