/*
 * Checks which episode follows or precedes another, and when one counts as aired, against a test
 * server that plays the film database. Each test gets a fresh server and cache, so no remembered
 * answer leaks into the next case. What a case doesn't serve makes its request fail, which is how
 * the guesses are reached. Cache and repository read the same variable for the time, so a test
 * moves the clock by setting it.
 */
import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { createHttp } from '../../../host/http/http.ts';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { readEpisode } from '../tmdb/read_tmdb.ts';
import { TmdbProxyClient } from '../tmdb/tmdb_client.ts';
import { TmdbRepository } from '../tmdb/tmdb_repository.ts';
import {
  type AdjacentEpisode,
  hasEpisodeAired,
  resolveNextEpisode,
  resolvePreviousEpisode,
} from './adjacent_episode.ts';
import { TimedRequestCache } from './timed_request_cache.ts';

/** The episodes of each season; none when its list can't be had. */
type Seasons = Readonly<Record<number, readonly number[] | undefined>>;

/**
 * Differs from an empty list: the series still names the season, but the request for its list
 * fails, while [] answers with no episodes.
 */
const UNREACHABLE = undefined;
let http: Awaited<ReturnType<typeof createHttp>>;
let server: StandInServer;
let cache: TimedRequestCache;
let now: Date;
beforeAll(async () => {
  http = await createHttp();
});
afterAll(() => http.close());
beforeEach(async () => {
  server = await StandInServer.start();
  // Episodes dated 2026-01-01 are out by now; episode 9, dated 2027-01-01, isn't.
  now = new Date('2026-12-24T20:00:00Z');
  const client = new TmdbProxyClient(http, async () => server.origin);
  const clock = () => now;
  cache = new TimedRequestCache(new TmdbRepository(client, clock), clock);
});
afterEach(async () => {
  vi.unstubAllEnvs();
  await server.close();
});

/** Each season has three episodes by count, whatever its list says; episode 9 comes out next year. */
function serveSeries(seasons: Seasons): void {
  for (const [season, episodes] of Object.entries(seasons)) {
    if (!episodes) continue;
    const listed = episodes.map((episode) => ({
      season_number: Number(season),
      episode_number: episode,
      air_date: episode === 9 ? '2027-01-01' : '2026-01-01',
    }));
    server.serve(`/tmdb/tv/7/season/${season}`, jsonAnswer({ episodes: listed }));
  }
  // Seasons without a list are named here too. They carry no air date, which counts as aired.
  const known = Object.keys(seasons).map((season) => ({
    season_number: Number(season),
    episode_count: 3,
  }));
  server.serve('/tmdb/tv/7', jsonAnswer({ seasons: known }));
  server.serve('/tmdb/tv/7/credits', jsonAnswer({}));
}

const at = (seasonNumber: number, episodeNumber: number) =>
  ({ provider: 'tmdb', contentId: 'tv:7', seasonNumber, episodeNumber, language: 'en' }) as const;

/** "2x1", with "?" behind a guess. */
const written = (found: AdjacentEpisode | undefined): string | undefined =>
  found && `${found.seasonNumber}x${found.episodeNumber}${found.confirmed ? '' : '?'}`;

// Lists win over counts: after 1x2 the list 1, 2, 4 gives 1x4. Without a list the count of 3
// decides: 1x2 leads to 1x3, but 1x3 has nothing behind it unless a second season is known.
// Specials, season 0, don't lead into season 1.
test.each<[Seasons | undefined, [number, number], string | undefined]>([
  [{ 1: [1, 2, 4] }, [1, 2], '1x4'],
  [{ 1: [1, 2, 9] }, [1, 2], undefined],
  [{ 1: [1, 2, 3], 2: [], 3: [1] }, [1, 3], '3x1'],
  [{ 1: [1, 2, 3], 2: [9] }, [1, 3], undefined],
  [{ 1: [1, 2, 3], 2: UNREACHABLE }, [1, 3], '2x1'],
  [{ 1: UNREACHABLE }, [1, 2], '1x3'],
  [{ 1: UNREACHABLE }, [1, 3], undefined],
  [{ 1: UNREACHABLE, 2: [2, 3] }, [1, 3], '2x2'],
  [{ 0: [1], 1: [1] }, [0, 1], undefined],
  [{ 1: [1] }, [1, 1], undefined],
  [undefined, [2, 5], '2x6?'],
  // An addon lists a series without its seasons.
  [{}, [1, 3], '1x4?'],
])('with the seasons %j the episode after %j is %s', async (seasons, [season, episode], next) => {
  if (seasons) serveSeries(seasons);
  expect(written(await resolveNextEpisode(cache, at(season, episode)))).toBe(next);
});

// With season 2 unreachable, 3x1 is preceded by 2x3, after its count of 3. With nothing served,
// 3x2 still gives a guess, but 3x1 gives none because no earlier season is known.
test.each<[Seasons | undefined, [number, number], string | undefined]>([
  [{ 1: [1, 2, 4] }, [1, 4], '1x2'],
  [{ 1: [1, 2, 4], 2: [1] }, [2, 1], '1x4'],
  [{ 1: [1], 2: [], 3: [1] }, [3, 1], '1x1'],
  [{ 1: [1], 2: UNREACHABLE, 3: [1] }, [3, 1], '2x3'],
  [{ 0: [1], 1: [1] }, [1, 1], undefined],
  [undefined, [3, 2], '3x1?'],
  [undefined, [3, 1], undefined],
])(
  'with the seasons %j the episode before %j is %s',
  async (seasons, [season, episode], before) => {
    if (seasons) serveSeries(seasons);
    expect(written(await resolvePreviousEpisode(cache, at(season, episode)))).toBe(before);
  },
);

test.each([
  { episode_count: 8, air_date: '2026-01-01' },
  { episode_count: 8, air_date: '2027-01-01' },
  { episode_count: 0, air_date: null },
])('whether a season without a list has begun tells the series: %j', async (season) => {
  serveSeries({ 1: [1], 2: UNREACHABLE });
  const seasons = [{ season_number: 2, ...season }];
  // Replaces the series answer from serveSeries. The list of season 1 still answers and has
  // nothing after 1x1, so count and date of season 2 decide.
  server.disturb('/tmdb/tv/7', { answer: jsonAnswer({ seasons }) });
  const isOut = season.air_date === '2026-01-01';
  expect(written(await resolveNextEpisode(cache, at(1, 1)))).toBe(isOut ? '2x1' : '2x1?');
});

test('a series is asked for once in a quarter of an hour, and again after a failure', async () => {
  const asked = () => server.requestsTo('/tmdb/tv/7').length;
  await resolveNextEpisode(cache, at(1, 1));
  serveSeries({ 1: [1, 2] });
  await Promise.all([resolveNextEpisode(cache, at(1, 1)), resolveNextEpisode(cache, at(1, 1))]);
  now = new Date(now.getTime() + 899_000);
  await resolveNextEpisode(cache, at(1, 1));
  // The first request failed and wasn't remembered; the two at once share the second, which still
  // holds after 899 seconds. At 901 seconds it is asked for again.
  expect(asked()).toBe(2);
  now = new Date(now.getTime() + 2_000);
  await resolveNextEpisode(cache, at(1, 1));
  expect(asked()).toBe(3);
});

test.each(['Pacific/Auckland', 'America/Los_Angeles'])(
  'in %s an episode comes out at midnight',
  (zone) => {
    vi.stubEnv('TZ', zone);
    const episode = readEpisode({ air_date: '2026-03-05' });
    // Months count from 0, so 2 is March.
    expect(hasEpisodeAired(episode, new Date(2026, 2, 4, 23, 55))).toBe(false);
    expect(hasEpisodeAired(episode, new Date(2026, 2, 5, 0, 5))).toBe(true);
    // Without a readable date an episode counts as out, even at the epoch.
    expect(hasEpisodeAired(readEpisode({ air_date: 'soon' }), new Date(0))).toBe(true);
    expect(hasEpisodeAired(readEpisode({}), new Date(0))).toBe(true);
  },
);
