import { afterAll, afterEach, beforeAll, beforeEach, expect, test, vi } from 'vitest';
import { createHttp } from '../../../host/http/http.ts';
import { jsonAnswer } from '../../../test/world/backend/answers.ts';
import { serveFilmDatabase } from '../../../test/world/film_database/film_database.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { films, saltRoad } from '../../../test/world/titles.ts';
import * as reports from '../../core/reporting/report_handled_error.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { nextTurn } from '../../platform/frames/next_turn.ts';
import type { HostHttp } from '../../platform/host/http.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { TmdbProxyClient } from './tmdb_client.ts';
import { titleLogoProvider, tmdbRepositoryProvider } from './tmdb_providers.ts';
import { TmdbRepository } from './tmdb_repository.ts';

// With spy the real function still runs and its calls are recorded.
vi.mock(import('../../core/reporting/report_handled_error.ts'), { spy: true });

const [lamp] = films;
const film = { id: `movie:${lamp!.number}`, idProvider: 'tmdb' };
const series = { id: `tv:${saltRoad.number}`, idProvider: 'tmdb' };

let http: Awaited<ReturnType<typeof createHttp>>;
let server: StandInServer;
let client: TmdbProxyClient;
let tmdb: TmdbRepository;
beforeAll(async () => {
  http = await createHttp();
});
afterAll(() => http.close());
beforeEach(async () => {
  // The spy outlives a single test, so its calls must be cleared or reported() would also list
  // those of earlier tests.
  vi.mocked(reports.reportHandledError).mockClear();
  server = await StandInServer.start();
  serveFilmDatabase(server);
  client = new TmdbProxyClient(http, async () => server.origin);
  tmdb = new TmdbRepository(client);
});
afterEach(() => server.close());

/**
 * Drops the prefix that the client puts before each path, so that tests can name paths as the
 * repository asks for them.
 */
const paths = (): string[] => server.requests.map(({ path }) => path.replace('/tmdb/', ''));
/**
 * The origins given to bestEffort, in the order of the failures.
 */
const reported = () =>
  vi
    .mocked(reports.reportHandledError)
    .mock.calls.map(([, details]) => details?.tags?.error_origin);

test('a film and a series are told in the language of the app, to nobody in particular', async () => {
  expect(await tmdb.titleDetails(film, 'fr')).toMatchObject({
    title: lamp!.frenchTitle,
    imdbId: lamp!.imdbId,
    hasExternalIds: true,
    releaseDate: expect.stringMatching(/^2021-/) as string,
  });
  expect(await tmdb.titleDetails(series, 'en')).toMatchObject({ title: 'Salt Road' });
  expect(await tmdb.seriesDetails(series, 'en')).toMatchObject({
    name: 'Salt Road',
    seasons: [{ seasonNumber: 1 }, { seasonNumber: 2 }, { seasonNumber: 0 }],
  });
  // The specials come last in the list above, and a season is asked for by its number, not by its
  // place there.
  const season = await tmdb.seasonEpisodes({ ...series, seasonNumber: 1 }, 'en');
  expect(season.episodes.map(({ episodeNumber }) => episodeNumber)).toEqual([1, 2, 3]);
  const names = server.requests.flatMap(({ headers }) => Object.keys(headers));
  // What would tell of the user or the app must not be among the header names; the language goes
  // in the query instead.
  expect(names.filter((name) => /^x-|authorization|language|agent/.test(name))).toEqual([]);
});

test('a season is remembered for who asks next, in its language, once something is known of it', async () => {
  const season = { ...series, seasonNumber: 1 };
  // Asks the same repository each time, so a second call shows whether the first answer was kept.
  const countOf = async () => (await tmdb.seasonEpisodes(season, 'en')).episodes.length;
  server.disturb(/season/, { answer: { status: 503 }, times: 1 });
  await expect(countOf()).rejects.toThrow('HTTP_503');
  server.disturb(/season/, { answer: jsonAnswer({ episodes: [] }), times: 1 });
  expect(await countOf()).toBe(0);
  // Neither the failure nor the empty season was kept, so this asks again, but the two questions
  // at once share one request.
  expect(await Promise.all([countOf(), countOf()])).toEqual([3, 3]);
  expect(await countOf()).toBe(3);
  // One request failed, one came back empty and one was shared; the last count needed none.
  expect(server.requests).toHaveLength(3);
  // The language is part of what is remembered, so French cannot be served from the English
  // answer.
  await tmdb.seasonEpisodes(season, 'fr');
  expect(server.requests.at(-1)?.query.get('language')).toBe('fr-FR');
});

test('what is no id of the film database never leaves the device', async () => {
  // The third part of "local:s1:7" is a number, yet its prefix is no media type, so the key as a
  // whole is refused.
  for (const id of ['local:s1_http://tv.test/movie/anna/lamp/5', 'local:s1:7', 'kitsu:1', '']) {
    const title = { id, idProvider: 'tmdb' };
    // This error is made on the device, in the same form as a real 404; the empty list of requests
    // below proves it.
    await expect(tmdb.titleDetails(title, 'en')).rejects.toThrow('HTTP_404');
    await expect(tmdb.seriesDetails(title, 'en')).rejects.toThrow('HTTP_404');
    await expect(tmdb.seasonEpisodes({ ...title, seasonNumber: 1 }, 'en')).rejects.toThrow(
      'HTTP_404',
    );
    // An empty object means that there is surely no logo, unlike undefined for one that was lost,
    // which the provider would ask for again.
    expect(await tmdb.selectTitleLogo(title, 'en')).toEqual({});
    const names = await tmdb.alternativeTitles({ ...title, mediaType: 'movie' }, 'en');
    expect(names).toEqual({ titles: [], isComplete: true });
  }
  expect(server.requests).toEqual([]);
  expect(reported()).toEqual([]);
});

// A bare id counts as a film, with or without "tt". Here the 404 comes from the server, as the
// path was really asked for.
test.each([
  ['603', 'movie/603'],
  ['tv:1396', 'tv/1396'],
  ['tt0133093', 'movie/tt0133093'],
])('the id %s is asked for as %s', async (id, path) => {
  await expect(tmdb.titleDetails({ id, idProvider: 'tmdb' }, 'en')).rejects.toThrow('HTTP_404');
  expect(paths()).toContain(path);
});

// A status of success is not enough: the body must be JSON, and then an object or a list. A mere
// text is valid JSON but still refused.
test.each([
  [{ status: 204 }, 'not JSON'],
  [{ status: 500 }, 'HTTP_500'],
  [{ body: '"text"' }, 'INVALID_RESPONSE'],
])('the answer %j is an error', async (answer, message) => {
  server.disturb(/./, { answer });
  await expect(client.getJson('movie/1')).rejects.toThrow(message);
});

test('a list answers as an object', async () => {
  server.disturb(/./, { answer: jsonAnswer([1]) });
  expect(await client.getJson('genres')).toEqual({ items: [1] });
});

test('lost ids leave the details, and are known to be lost', async () => {
  // The pattern ends with $ and so spares the other requests for the details, which must still
  // succeed.
  server.disturb(/external_ids$/, { answer: { status: 500 } });
  expect(await tmdb.titleDetails(film, 'en')).toMatchObject({
    imdbId: undefined,
    hasExternalIds: false,
  });
  expect(reported()).toEqual(['tmdb_external_ids']);
});

test('the other names of a title are those in other countries and languages, no synopsis', async () => {
  const names = { ...film, mediaType: 'movie' } as const;
  expect(await tmdb.alternativeTitles(names, 'en')).toEqual({
    titles: [lamp!.frenchTitle],
    isComplete: true,
  });
  expect((await tmdb.alternativeTitles({ ...series, mediaType: 'tv' }, 'en')).titles).toEqual([
    saltRoad.frenchTitle,
  ]);
  // The French title still comes without the translations, so isComplete alone tells that names
  // may be lacking.
  server.disturb(/translations$/, { answer: { status: 500 } });
  expect(await tmdb.alternativeTitles(names, 'en')).toEqual({
    titles: [lamp!.frenchTitle],
    isComplete: false,
  });
  expect(reported()).toEqual(['tmdb_collect_translations']);
});

// In French the drawing is left out even with its ending in capitals, and the English logo with 5
// votes beats the wordless one with 9, since language goes before votes. A logo without votes
// counts as 0 and loses to one with 1.
test.each<[string, object[], string | undefined]>([
  [
    'fr',
    [
      { file_path: '/a.SVG', iso_639_1: 'fr' },
      { file_path: '/b.png', iso_639_1: 'en', vote_average: 5 },
      { file_path: '/c.png', iso_639_1: null, vote_average: 9 },
      { file_path: '/d.png', iso_639_1: 'de' },
    ],
    'b.png',
  ],
  ['en', [{ file_path: '/a.png' }, { file_path: '/b.png', vote_average: 1 }], 'b.png'],
  ['en', [{ file_path: '' }, {}], undefined],
])('in %s, of the logos %j the one to show is %s', async (locale, logos, file) => {
  server.disturb(/./, { answer: jsonAnswer({ images: { logos } }) });
  const logo = await tmdb.selectTitleLogo(film, locale as 'en');
  // Without a file the expected value is undefined itself, not an address ending in that word.
  expect(logo?.url).toBe(file && `https://image.tmdb.org/t/p/w500/${file}`);
  expect(server.requests[0]?.query.get('include_image_language')).toBe(`${locale},en,null`);
});

test('a logo that was lost is asked for again by whoever wants it next, and then kept', async () => {
  const providers = new ProviderContainer({
    overrides: [
      overrideValue(tmdbRepositoryProvider, tmdb),
      overrideValue(appLocaleProvider, 'en'),
    ],
  });
  const logo = async () => {
    const url = await providers.read(titleLogoProvider(film).future);
    // Gives the provider time to be dropped once nobody reads it. Otherwise the lost answer could
    // still be there for the next read.
    await nextTurn();
    return url;
  };
  server.disturb(/./, { answer: { status: 503 }, times: 1 });
  expect(await logo()).toBeUndefined();
  expect([await logo(), await logo()]).toEqual(Array(2).fill(expect.stringMatching(/w500/)));
  // The first request was lost and the second brought the logo; the third read was served from
  // what was kept.
  expect(server.requests).toHaveLength(2);
  providers.dispose();
});

// An IMDb id is "tt" in small letters followed by digits alone; anything else is searched for as
// words. The blanks around the query are trimmed before that choice.
test.each([
  ['tt0133093', 'find/tt0133093'],
  ['tt', 'search/multi'],
  ['tt12a', 'search/multi'],
  ['TT0133093', 'search/multi'],
])('the search for %s asks %s', async (query, path) => {
  await tmdb.search('en', ` ${query} `);
  expect(paths()).toEqual([path]);
});

test('a search finds titles by their name in the language of the app and by IMDb id, no persons', async () => {
  const keys = async (query: string) => (await tmdb.search('fr', query)).map(({ key }) => key);
  expect(await keys('lampe de la')).toEqual([film.id]);
  expect(await keys(saltRoad.imdbId)).toEqual([series.id]);
  expect(await keys('ada quill')).toEqual([]);
  expect(await keys(' ')).toEqual([]);
});

/**
 * Makes entries of one genre each, with ids from a hundred times the genre: 18 with a count of 12
 * gives 1800 to 1811. They name no media type, so the list they stand in decides it.
 */
const trending = (genreCounts: Readonly<Record<number, number>>) => {
  const results = Object.entries(genreCounts).flatMap(([genre, count]) =>
    Array.from({ length: count }, (_, index) => ({
      id: Number(genre) * 100 + index,
      genre_ids: [Number(genre)],
    })),
  );
  return { answer: jsonAnswer({ results }) };
};

// The first ten dramas fill the trending row. Drama has 12 films and 11 series, 23 in all, cut to
// 20; comedy just reaches the six it needs, and the five thrillers get no row.
test('the home has what is watched most, without its second pages when they fail', async () => {
  server.disturb(/trending\/all/, trending({ 18: 12 }));
  server.disturb(/trending\/movie/, trending({ 35: 6, 53: 5 }));
  server.disturb(/trending\/tv/, trending({ 18: 11 }));
  const whole = await tmdb.homeCatalog('en');
  expect(whole.heroItem?.key).toBe('movie:1800');
  expect(whole.rows.map(({ id, items }) => [id, items.length])).toEqual([
    ['trending', 10],
    ['movies', 11],
    // The same numbers, but series.
    ['series', 11],
    ['genre:18', 20],
    ['genre:35', 6],
  ]);
});

test('only the first pages of the trending lists are needed', async () => {
  // Fails every request whose address contains the given text and sends the others on to the
  // server.
  const losing = (failure: Error, lost: string) => {
    const network: HostHttp = {
      send: (request) =>
        request.url.includes(lost) ? Promise.reject(failure) : http.send(request),
    };
    return new TmdbRepository(new TmdbProxyClient(network, async () => server.origin));
  };
  // A timeout is known by its name. It costs the second pages like any other failure, but goes
  // unreported.
  const late = Object.assign(new Error('late'), { name: 'TimeoutError' });
  const catalog = await losing(late, 'page=2').homeCatalog('en');
  // More than three rows means that genre rows are there too, built from first pages alone.
  expect(catalog.rows.length).toBeGreaterThan(3);
  expect(reported()).toEqual([]);
  const odd = new Error('odd');
  expect(await losing(odd, 'page=2').homeCatalog('en')).toEqual(catalog);
  // One report for the second page of each of the three lists.
  expect(reported()).toEqual(['all', 'movie', 'tv'].map(() => 'tmdb_optional_page'));
  // This text also matches the first page of the series list, without which the home fails as a
  // whole.
  await expect(losing(odd, 'trending/tv').homeCatalog('en')).rejects.toThrow('odd');
});
