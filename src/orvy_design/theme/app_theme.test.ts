/*
 * Checks theme numbers against worked results: text sizes, colour notation and backdrop layers.
 */
import { expect, test } from 'vitest';
import { buildAppTheme } from './app_theme.ts';
import { argb } from './colors.ts';
import { pageBackdropLayers } from './page_backdrop_layers.ts';

test('text is larger on a TV', () => {
  const sizes = (isTv: boolean) => {
    const { displayLarge, bodyMedium, labelSmall } = buildAppTheme(isTv).textStyles;
    return [displayLarge, bodyMedium, labelSmall].map(({ size }) => Number(size.toFixed(2)));
  };
  // Each size is 1.15 times the one below, as in 14 * 1.15 = 16.1; rounding to two decimals hides
  // floating-point noise.
  expect(sizes(true)).toEqual([55.2, 16.1, 12.65]);
  expect(sizes(false)).toEqual([48, 14, 11]);
});

test('colours written alpha first reach the browser alpha last', () => {
  expect(argb('#B20A0B0F')).toBe('#0A0B0FB2');
  // An opacity of 0.28 gives 0.28 * 255 = 71.4, rounded to 71, which is 47 in hex.
  expect(buildAppTheme(false).variables['--focus-tint']).toBe('#D9041647');
  expect(buildAppTheme(true).variables['--focus-tint']).toBe('transparent');
});

test('a weaker page backdrop fades every layer and moves none', () => {
  const [base, red] = pageBackdropLayers(0.45);
  expect(base.stops.map(({ at }) => at)).toEqual([0, 0.44, 1]);
  // 0.2588 * 0.45 = 0.11646.
  expect(red.alpha).toBeCloseTo(0.1165, 4);
  expect(red.center).toEqual([-0.68, -1]);
});
