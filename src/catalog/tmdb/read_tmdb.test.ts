/*
 * Checks how raw answers of the film database become list items, details and episodes, with small
 * hand-made JSON and no network. The cases dwell on the edges: members that are missing, null,
 * empty or of the wrong kind, and the limits on lists and casts.
 */
import { expect, test } from 'vitest';
import type { JsonObject } from '../../platform/json/json_object.ts';
import {
  parseTmdbListItems,
  readEpisode,
  readMovieDetails,
  readSeriesDetails,
} from './read_tmdb.ts';
import { TmdbTitleDetails } from './tmdb_titles.ts';

const answers = (details: JsonObject, credits: JsonObject = {}) => ({
  details,
  credits,
  externalIds: {},
});

// Expected items name just the members that matter, as toMatchObject ignores the rest. An empty
// release_date still wins over first_air_date, while null gives way to it.
test.each<[JsonObject, object | undefined]>([
  [{ id: 603.0 }, { key: 'movie:603', title: 'Untitled', year: undefined, genreIds: [] }],
  [
    { id: 7, media_type: 'tv', name: 'Salt Road' },
    { key: 'tv:7', title: 'Salt Road' },
  ],
  [{ id: 7, title: '', name: 'Other' }, { title: '' }],
  [{ id: 7, release_date: '1999-03-31' }, { year: '1999' }],
  [{ id: 7, release_date: '', first_air_date: '2001-01-01' }, { year: '' }],
  [{ id: 7, release_date: null, first_air_date: '2001-01-01' }, { year: '2001' }],
  [{ id: 7, genre_ids: [18.5, '35', 12], poster_path: '' }, { genreIds: [18, 12] }],
  [{ id: 7, media_type: 'person' }, undefined],
  [{ id: 0 }, undefined],
  [{ title: 'Without a number' }, undefined],
])('the list entry %j is %o', (entry, item) => {
  // The text "damaged" stands before each entry to show that what is no object is skipped without
  // spoiling the list.
  const items = parseTmdbListItems(['damaged', entry], 'movie', 20);
  if (item) expect(items).toMatchObject([item]);
  else expect(items).toEqual([]);
});

test('a list ends with its limit, and a text in place of a number spoils it', () => {
  const entries = Array.from({ length: 50 }, (_, index) => ({ id: index }));
  // Id 0 counts as none, so the forty items kept are 1 to 40.
  expect(parseTmdbListItems(entries, 'tv', 40).at(-1)?.key).toBe('tv:40');
  expect(() => parseTmdbListItems([{ id: 1, vote_average: '7' }], 'tv', 40)).toThrow(TypeError);
});

test('a cast has twelve names at most, and blanks are none', () => {
  const cast = Array.from({ length: 30 }, (_, index) => ({
    name: index === 1 ? '  ' : ` Actor ${index} `,
    character: index % 2 ? 'Ada' : ' ',
  }));
  const details = readMovieDetails(answers({}, { cast }));
  expect(TmdbTitleDetails.castNames(details)).toHaveLength(12);
  // The blank at index 1 takes no place, so the twelve are 0 and 2 to 12.
  expect(details.cast.at(-1)).toEqual({ name: 'Actor 12' });
});

test('specials come last', () => {
  // The season without a number becomes a second season 1, and -1 is dropped.
  const seasons = [0, 3, 1, 2, -1, undefined].map((number) => ({ season_number: number }));
  const details = readSeriesDetails(answers({ seasons }));
  expect(details.seasons.map(({ seasonNumber }) => seasonNumber)).toEqual([1, 1, 2, 3, 0]);
});

test('an episode is read under both kinds of names', () => {
  expect(readEpisode({ seasonNumber: 2, still: '/a.jpg', airDate: '2026-03-05' })).toMatchObject({
    seasonNumber: 2,
    episodeNumber: 0,
    stillUrl: 'https://image.tmdb.org/t/p/w780/a.jpg',
    airDate: '2026-03-05',
  });
});
