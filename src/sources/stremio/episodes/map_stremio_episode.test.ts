/*
 * Checks how an episode's numbers are carried over to the catalogue's, and how release times are
 * read from its documents. The first part builds both lists from week numbers, so that equal weeks
 * mean equal days, and passes them to the mapping through a client that just returns them. The
 * second feeds raw documents to `readVideos`.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { mapStremioEpisode, type StremioEpisodeFact } from './map_stremio_episode.ts';
import { readVideos, type StremioVideo } from './stremio_video.ts';

type Numbers = readonly [season: number, episode: number];

/** A season that aired one episode a week, the first in that week. */
function aired(length: number, before: number, firstWeek?: number): StremioEpisodeFact[] {
  // `before` counts the episodes of earlier seasons: `aired(12, 12, 13)` gives episodes 1 to 12
  // with absolute numbers 13 to 24, in weeks 13 to 24.
  return Array.from({ length }, (_, index) => ({
    episodeNumber: index + 1,
    absoluteNumber: before + index + 1,
    airDate: firstWeek === undefined ? undefined : isoDay(firstWeek + index),
  }));
}

function isoDay(week: number): string {
  return new Date(evening(week)).toISOString().slice(0, 10);
}

function evening(week: number, hour = 21): number {
  // Week 1 is 7 January 2024. An hour past 23 rolls over, so 27 means 03:00 on the next day.
  return Date.UTC(2024, 0, 7 * week, hour);
}

/** A season as the catalogue lists it. */
function listed(length: number, season: number, firstWeek: number, hour?: number): StremioVideo[] {
  return Array.from({ length }, (_, index) => ({
    id: '',
    season,
    episode: index + 1,
    releasedMs: evening(firstWeek + index, hour),
  }));
}

/**
 * Falls on the same day as episode 13 of the long season. Unless specials are left out, that day
 * would no longer point to one episode.
 */
const special = { id: '', season: 0, episode: 1, releasedMs: evening(13) };
const sameDay = [1, 2, 3].map((episode) => ({
  id: '',
  season: 1,
  episode,
  releasedMs: evening(1),
}));

// The last two columns are the numbers asked for and those expected. In the second row, 2x01 is
// number 13 overall and aired in week 13, where the catalogue has 1x13. With all on one day no
// date singles out an episode, so the listed numbers or the overall count decide.
test.each<[string, StremioVideo[], StremioEpisodeFact[], Numbers, Numbers]>([
  ['equal lists', listed(12, 1, 1), aired(12, 0, 1), [1, 5], [1, 5]],
  ['one season here, two there', listed(24, 1, 1), aired(12, 12, 13), [2, 1], [1, 13]],
  ['the next day there', listed(12, 1, 1, 27), aired(11, 0, 2), [1, 3], [1, 4]],
  ['an episode that only the catalogue has', listed(12, 1, 1), aired(11, 0, 2), [1, 3], [1, 4]],
  ['a special on the day', [special, ...listed(24, 1, 1)], aired(12, 12, 13), [2, 1], [1, 13]],
  ['all on one day, listed', sameDay, aired(3, 0, 1), [1, 2], [1, 2]],
  ['all on one day, not listed', sameDay, aired(2, 1, 1), [2, 2], [1, 3]],
  [
    'no dates, numbers that count on',
    [...listed(12, 1, 1), ...listed(13, 2, 13)],
    aired(13, 0),
    [2, 13],
    [2, 1],
  ],
  ['more episodes than are listed', listed(5, 1, 1), aired(12, 12), [2, 1], [2, 1]],
  ['an unknown episode', listed(24, 1, 1), aired(12, 12, 13), [2, 13], [2, 13]],
])('%s', async (_, videos, episodeFacts, [season, episode], expected) => {
  const query = { seriesTitle: 'Harbour', season, episode, episodeFacts };
  const client = { videosFor: async () => videos };
  const numbers = await mapStremioEpisode(client, 'tt1', query, '');
  expect([numbers.season, numbers.episode]).toEqual(expected);
});

afterEach(() => vi.unstubAllEnvs());

// Times without a zone are taken as UTC. An unreadable `released` isn't replaced by `firstAired`,
// so the last row has no time.
test.each([
  [{ released: '2024-01-05' }, '2024-01-05T00:00:00.000Z'],
  [{ released: '2024-01-05T23:30:00' }, '2024-01-05T23:30:00.000Z'],
  [{ released: '2024-01-05 00:30' }, '2024-01-05T00:30:00.000Z'],
  [{ released: '2024-01-05T23:30:00-05:00' }, '2024-01-06T04:30:00.000Z'],
  [{ firstAired: '2024-01-05T01:00:00Z' }, '2024-01-05T01:00:00.000Z'],
  [{ released: 'soon', firstAired: '2024-01-05' }, undefined],
])('%o was released at %s, wherever this device is', (video, expected) => {
  // Thirteen hours ahead of UTC in January: read in local time, 23:30 would come out as 10:30 UTC.
  vi.stubEnv('TZ', 'Pacific/Auckland');
  const [read] = readVideos({ meta: { videos: [video] } });
  expect(read?.releasedMs).toBe(expected === undefined ? undefined : Date.parse(expected));
});

test.each([null, [], {}, { meta: null }, { meta: { videos: {} } }, { meta: { videos: [null] } }])(
  '%o lists no episodes',
  (document) => {
    expect(readVideos(document)).toEqual([]);
  },
);
