/*
 * Checks the hero's height at four page sizes, and which picture it takes when one or both are
 * there.
 */
import { expect, it } from 'vitest';
import { heroHeight, heroPictureOf } from './hero_layout.ts';

const posterUrl = 'poster';
const backdropUrl = 'backdrop';

// The phone gets 1.32 × 390 = 514.8. On its side, 1.32 × 844 is clamped to 600 and then cut to
// 0.92 × 300 = 276. The tablet on its side gets 0.56 × 720 = 403.2; upright, 1.32 × 800 is clamped
// to 600, below its share of 1012.
it.each([
  ['a phone', { width: 390, height: 700 }, false, 514.8],
  ['a phone on its side', { width: 844, height: 300 }, false, 276],
  ['a tablet on its side', { width: 1280, height: 720 }, true, 403.2],
  ['an upright tablet', { width: 800, height: 1100 }, true, 600],
])('leaves room for the rows on %s', (_, page, isTablet, height) => {
  expect(heroHeight(page, isTablet)).toBeCloseTo(height);
});

it.each([
  ['upright', { width: 390, height: 515 }, { posterUrl, backdropUrl }, posterUrl],
  ['wide', { width: 1280, height: 403 }, { posterUrl, backdropUrl }, backdropUrl],
  ['wide, without a wide picture', { width: 1280, height: 403 }, { posterUrl }, posterUrl],
  ['upright, without a poster', { width: 390, height: 515 }, { backdropUrl }, backdropUrl],
])('shows the picture that fits: %s', (_, size, title, url) => {
  expect(heroPictureOf(title, size)).toEqual({ url, isPoster: url === posterUrl });
});
