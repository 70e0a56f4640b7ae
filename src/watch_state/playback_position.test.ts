/*
 * Tables of durations check where the end of a title begins, how much may be left out, and when a
 * finished title counts as begun again.
 */
import { expect, test } from 'vitest';
import { canRestartCompleted, PlaybackPosition, watchedThreshold } from './playback_position.ts';

const SECOND = 1000;
const MINUTE = 60 * SECOND;

// A tenth of 100 minutes is 600 seconds, cut to 300; that of 10 minutes is 60, raised to 120. For
// 90 seconds the minimum would exceed the film, so its plain tenth counts.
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

test.each([
  [undefined, 300],
  [0, 300],
  [5 * MINUTE, 120],
  [20 * MINUTE, 120],
  [45 * MINUTE, 270],
  [120 * MINUTE, 300],
])('of %s ms the first and last %i s may be left out', (duration, seconds) => {
  expect(watchedThreshold(duration)).toBe(seconds * SECOND);
});

// Exactly half, 22.5 of 45 minutes, still restarts; without a length only the opening of 300
// seconds is checked.
test.each([
  [100 * SECOND, 45 * MINUTE, false],
  [300 * SECOND, 45 * MINUTE, true],
  [22.5 * MINUTE, 45 * MINUTE, true],
  [30 * MINUTE, 45 * MINUTE, false],
  [100 * MINUTE, undefined, true],
])('who finished a title and is at %i of %s ms again watches it anew: %s', (at, duration, anew) => {
  expect(canRestartCompleted(at, duration)).toBe(anew);
});
