/*
 * Checks the two times of a plan at the lengths where the rules change, for both timings.
 * Durations and expected times go through the same helper, so the table reads in minutes and
 * seconds.
 */
import { expect, test } from 'vitest';
import { EpisodeEndOffset } from '../../../core/settings/episode_end_offset.ts';
import type { NextEpisodeTiming } from '../../../core/settings/setting_choices.ts';
import { planUpNext } from './plan_up_next.ts';

const time = (text: string): number => {
  const [minutes = 0, seconds = 0] = text.split(':').map(Number);
  return (minutes * 60 + seconds) * 1000;
};

// 25% off 45:00 gives 33:45, exactly the 75% mark, which is still allowed; 600 s off 30:00 would
// give 20:00, before 22:30, so the end counts.
test.each<[string, NextEpisodeTiming, string, string, string]>([
  ['1:00', 'beforeEnd', '60s', '0:30', '1:00'],
  ['4:59', 'beforeEnd', '60s', '4:29', '4:59'],
  ['5:00', 'beforeEnd', '60s', '3:50', '4:00'],
  ['45:00', 'end', '60s', '44:30', '45:00'],
  ['45:00', 'beforeEnd', '60s', '43:50', '44:00'],
  ['45:00', 'beforeEnd', '25%', '33:35', '33:45'],
  ['30:00', 'beforeEnd', '600s', '29:30', '30:00'],
])('an episode of %s with "%s" and %s', (duration, timing, offset, cardAt, nextAt) => {
  expect(planUpNext(time(duration), EpisodeEndOffset.parse(offset)!, timing)).toEqual({
    cardAt: time(cardAt),
    nextAt: time(nextAt),
  });
});

test('a clip announces nothing', () => {
  expect(planUpNext(time('0:59'), { value: 60, isPercent: false }, 'end')).toBeUndefined();
});
