/*
 * Checks how times are written at zero, above a minute and around the full hour.
 */
import { expect, test } from 'vitest';
import { timeText } from './time_text.ts';

// One millisecond short of an hour must not be rounded up.
test.each([
  [65_000, '1:05'],
  [3_599_999, '59:59'],
  [3_600_000, '1:00:00'],
  [0, '0:00'],
])('%i ms read %s', (milliseconds, text) => {
  expect(timeText(milliseconds)).toBe(text);
});
