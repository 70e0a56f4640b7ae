/*
 * Checks how ids and picture heights as panels write them are read, including values that mean
 * nothing.
 */
import { expect, test } from 'vitest';
import { parseExternalIds, xtreamQualityFromInfo } from './item_facts.ts';

test.each([
  ['TT0903747', { imdbId: 'tt0903747' }],
  [1396, { tmdbId: '1396' }],
  ['0', {}],
  ['N/A', {}],
  ['', {}],
])('the id %j of a title', (tmdb, ids) => {
  expect(parseExternalIds({ tmdb })).toEqual(ids);
});

// 1079 and 479 lie one line below a limit and so fall to the next lower quality.
test.each([
  ['2160', '4K'],
  [1079, '720p'],
  [480, '480p'],
  [479, 'SD'],
  [0, undefined],
])('a picture %j lines high', (height, quality) => {
  expect(xtreamQualityFromInfo({ info: { video: { height } } })).toBe(quality);
});
