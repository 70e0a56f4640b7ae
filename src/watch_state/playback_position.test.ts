import { expect, test } from 'vitest';
import { PlaybackPosition } from './playback_position.ts';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

test.each([
  [100 * MINUTE, 300 * SECOND],
  [30 * MINUTE, 180 * SECOND],
  [10 * MINUTE, 120 * SECOND],
  [90 * SECOND, 9 * SECOND],
])('of %i ms the last %i are the end', (duration, end) => {
  expect(PlaybackPosition.isInEndWindow(duration - end, duration)).toBe(true);
  expect(PlaybackPosition.isInEndWindow(duration - end - 1, duration)).toBe(false);
});

test('what has no length has no end', () => {
  expect(PlaybackPosition.isInEndWindow(MINUTE, undefined)).toBe(false);
  expect(PlaybackPosition.isInEndWindow(0, 0)).toBe(false);
});
