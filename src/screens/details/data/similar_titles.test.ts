/*
 * Checks the order, the duplicates and the limits of similarTitles with small made-up rows.
 */
import { expect, test } from 'vitest';
import type { HomeRow, TmdbListItem } from '../../../catalog/tmdb/tmdb_titles.ts';
import { similarTitles } from './similar_titles.ts';

const shown = { key: 'movie:0', genreIds: [18, 35] };
const item = (number: number, genreIds: readonly number[]) =>
  ({ key: `movie:${number}`, genreIds }) as TmdbListItem;
const row = (...items: readonly TmdbListItem[]): HomeRow => ({ id: '', title: '', items });
const dramas = (count: number) =>
  Array.from({ length: count }, (_, index) => item(index + 1, [18]));

test('a title stands beside those that share most with it, each once and never itself', () => {
  const both = item(9, [35, 18]);
  const found = similarTitles(
    [row(...dramas(3), item(0, [18, 35]), item(7, [99])), row(both, ...dramas(3))],
    shown,
  );
  // Title 9 shares two genres and leads; the dramas share one each and keep their order. Title 7
  // shares none, and 0 is the shown title itself.
  expect(found.map(({ key }) => key)).toEqual(['movie:9', 'movie:1', 'movie:2', 'movie:3']);
});

// Fewer than four count as none, and more than twenty are cut off.
test.each([
  [3, 0],
  [4, 4],
  [30, 20],
])('of %i alike, %i are shown', (count, expected) => {
  expect(similarTitles([row(...dramas(count))], shown)).toHaveLength(expected);
});
