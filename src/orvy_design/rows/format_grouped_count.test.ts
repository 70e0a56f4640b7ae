/*
 * Checks the grouping for zero, for three digits, for millions and for a negative number.
 */
import { expect, test } from 'vitest';
import { formatGroupedCount } from './format_grouped_count.ts';

test.each([
  [0, '0'],
  [999, '999'],
  [1_234_567, '1 234 567'],
  [-123_456, '-123 456'],
])('%i is written "%s"', (count, expected) => {
  // The table has plain spaces, so the narrow ones are put in before comparing.
  expect(formatGroupedCount(count)).toBe(expected.replaceAll(' ', '\u202F'));
});
