/*
 * Checks which channel numbers get a label, and when a programme's times are shown.
 */
import { expect, test } from 'vitest';
import { numberLabel, timeLabel } from './live_osd_texts.ts';

const info = { channelName: 'One', channelId: '1', isFavorite: false, groupTitle: 'News' };

// The range goes from 1 to 9999: 12345 lies above it and 0 below, so both give an empty label.
test.each([
  [7, 'CH 7'],
  [12_345, ''],
  [0, ''],
])('the number %s is shown as "%s"', (channelNumber, label) => {
  expect(numberLabel({ ...info, channelNumber })).toBe(label);
});

test('a programme stands behind its times, as far as they are known', () => {
  // Built from local parts, as the label reads local hours, so the result is the same in other
  // time zones.
  const times = { nowStart: new Date(2026, 0, 1, 9, 5), nowEnd: new Date(2026, 0, 1, 10, 0) };
  expect(timeLabel({ ...info, ...times })).toBe('09:05 – 10:00 · ');
  expect(timeLabel({ ...info, nowStart: times.nowStart })).toBe('');
});
