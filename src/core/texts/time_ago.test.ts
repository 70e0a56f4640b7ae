/*
 * Checks the wording of timeAgo around the edges of its units, against a fixed present moment.
 */
import { expect, test } from 'vitest';
import { lookupOrvyL10n } from './orvy_l10n.ts';
import { timeAgo } from './time_ago.ts';

// -5 is a time still to come. 3599 seconds are almost 60 minutes, but must be rounded down to 59.
test.each([
  [-5, 'a moment ago', 'à l’instant'],
  [59, 'a moment ago', 'à l’instant'],
  [60, '1 minute ago', 'il y a 1 minute'],
  [3599, '59 minutes ago', 'il y a 59 minutes'],
  [86_399, '23 hours ago', 'il y a 23 heures'],
  [172_800, '2 days ago', 'il y a 2 jours'],
])('%i seconds are "%s"', (seconds, english, french) => {
  const now = new Date('2026-03-05T20:00:00Z');
  const time = new Date(now.getTime() - seconds * 1000);
  const texts = (['en', 'fr'] as const).map((locale) => timeAgo(time, now, lookupOrvyL10n(locale)));
  expect(texts).toEqual([english, french]);
});
