import { expect, test } from 'vitest';
import { channelTag, timeLabel } from './live_osd_texts.ts';

const info = { channelName: 'One', channelId: '1', isFavorite: false, groupTitle: ' News ' };

test.each([
  [7, ' News ', 'CH 7 · News'],
  [12_345, 'News', 'News'],
  [0, '', ''],
  [7, '', 'CH 7'],
])('channel %s of the group "%s" is tagged "%s"', (channelNumber, groupTitle, tag) => {
  expect(channelTag({ ...info, channelNumber, groupTitle })).toBe(tag);
});

test('a programme stands behind its times, as far as they are known', () => {
  const times = { nowStart: new Date(2026, 0, 1, 9, 5), nowEnd: new Date(2026, 0, 1, 10, 0) };
  expect(timeLabel({ ...info, ...times })).toBe('09:05 – 10:00 · ');
  expect(timeLabel({ ...info, nowStart: times.nowStart })).toBe('');
});
