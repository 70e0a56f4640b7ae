/*
 * Checks the headings of guideDays around the changes of the clock in Paris, where adding 24 hours
 * misses tomorrow.
 */
import { afterEach, expect, it, vi } from 'vitest';
import { guideDays } from './guide_days.ts';

afterEach(() => void vi.unstubAllEnvs());

const words = { appLocaleTag: 'en', liveGuideToday: 'Today', liveGuideTomorrow: 'Tomorrow' };

it.each([
  ['a day of 25 hours', '2026-10-25T00:30'],
  ['the eve of a day of 23 hours', '2026-03-28T23:30'],
])('knows what tomorrow is on %s', (_day, time) => {
  vi.stubEnv('TZ', 'Europe/Paris');
  // From 00:30 on October 25, 24 hours lead to 23:30 of the same day; from 23:30 on March 28, to
  // 00:30 on March 30.
  const now = new Date(time);
  const programmes = [0, 1, 2].map((days) => {
    const start = new Date(now.getFullYear(), now.getMonth(), now.getDate() + days, 20);
    return { title: `${days}`, start, end: start };
  });
  const titles = guideDays(programmes, now, words).map(({ title }) => title);
  expect(titles).toEqual(['Today', 'Tomorrow', expect.stringMatching(/\d/)]);
});
