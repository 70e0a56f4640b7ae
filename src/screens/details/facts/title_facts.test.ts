/*
 * Pins down how years, runtimes, genres and season counts are worded, including the input for
 * which nothing is said.
 */
import { expect, test } from 'vitest';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import { detailsMetaLine, formatRuntime, releaseYearOf, seasonCountOf } from './title_facts.ts';

test.each([
  ['19', undefined],
  [' 2019-05-01', '2019'],
  ['soon', undefined],
])('the date %j gives the year %j', (date, year) => expect(releaseYearOf(date)).toBe(year));

test.each([
  [45, '45 min'],
  [60, '1h00'],
  [125, '2h05'],
  [0, undefined],
])('%i minutes read %j', (minutes, text) => expect(formatRuntime(minutes)).toBe(text));

test('a second genre has to fit, and a third is never named', () => {
  const line = (genres: readonly string[]) =>
    detailsMetaLine({ date: '2019-05-01', runtimeMinutes: 125, genres });
  // Turns the no-break spaces into plain ones, so that the expected lines can be typed and read.
  const shown = (genres: readonly string[]) => line(genres).replaceAll('\u00A0', ' ');
  expect(shown(['', 'Drama', 'Mystery', 'War'])).toBe('2019  ·  2h05  ·  Drama  ·  Mystery');
  // Year, runtime and first genre take 45 characters with their separators; the second would make
  // it 68, over the limit of 54.
  expect(shown(['Science Fiction and Fantasy', 'Action & Adventure', 'War'])).toBe(
    '2019  ·  2h05  ·  Science Fiction and Fantasy',
  );
  // Checked on the raw line, as `shown` would hide the no-break space.
  expect(line(['Science Fiction'])).toContain('Science\u00A0Fiction');
});

test('seasons are counted as each language does', () => {
  const series = { seasonCount: undefined, seasons: [{}, {}, {}] } as never;
  expect(seasonCountOf(series, lookupOrvyL10n('fr'))).toBe('3 saisons');
  // A count of 0 is still a count: it is not replaced by the length of `seasons`, and nothing is
  // said.
  const none = { seasonCount: 0, seasons: [{}] } as never;
  expect(seasonCountOf(none, lookupOrvyL10n('en'))).toBeUndefined();
});
