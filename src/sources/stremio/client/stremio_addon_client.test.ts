import { gzipSync } from 'node:zlib';
import { afterAll, afterEach, beforeAll, beforeEach, expect, test } from 'vitest';
import { createHttp } from '../../../../host/http/http.ts';
import { type AddonsPartner, startAddons } from '../../../../test/world/addons/addons.ts';
import { StandInServer } from '../../../../test/world/stand_in_server.ts';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import { RecentAnswers } from '../../adapters/recent_answers.ts';
import { StremioAddonClient } from './stremio_addon_client.ts';

const FILM_URL = 'http://films.test/harbour.mkv';

let http: Awaited<ReturnType<typeof createHttp>>;
let server: StandInServer;
let addons: AddonsPartner;
let time: FakeTime;
let documents: RecentAnswers;

// The HTTP client is the one thing that all tests share, so it is closed only after the last of
// them.
beforeAll(async () => {
  http = await createHttp();
});
afterAll(() => http.close());
beforeEach(async () => {
  server = await StandInServer.start();
  addons = startAddons(server, FILM_URL);
  time = new FakeTime();
  // Reads the fake clock at every call; a time copied here would never move on.
  documents = new RecentAnswers(() => time.now);
});
afterEach(() => server.close());

function clientOf(baseUrl?: string): StremioAddonClient {
  const options = { userAgent: 'Evening/1', timeoutMs: 2_000 };
  // Leaves the member out altogether when no address is given, as in a configuration that was
  // never filled in.
  const config: Record<string, string> = baseUrl === undefined ? {} : { baseUrl };
  return StremioAddonClient.fromConfig(config, options, { http }, documents);
}

test.each([
  [' addon.test/key/ ', 'https://addon.test/key'],
  ['stremio://addon.test/manifest.json', 'https://addon.test'],
  ['http://addon.test//', 'http://addon.test/'],
  ['Https://addon.test', 'https://addon.test'],
  ['http://addon.test/manifest.json?token=a', 'http://addon.test'],
  ['https://addon.test/key/configure', 'https://addon.test/key'],
])('the address "%s" is that of %s', (typed, baseUrl) => {
  expect(clientOf(typed).baseUrl).toBe(baseUrl);
});

// The error comes while the client is being made, before anything is asked.
test.each([undefined, ' ', 'http://[addon'])('the address "%s" is none', (typed) => {
  expect(() => clientOf(typed)).toThrow('Invalid source configuration.');
});

test('an addon is read as they are: moved, zipped, with odd years and encodings', async () => {
  const client = clientOf(addons.oldUrl);
  // `toEqual` passes over undefined members: the catalogue "shows" is read with `name: undefined`
  // and still matches.
  expect(await client.manifest()).toEqual({
    id: 'test.evening',
    name: 'Evening Films',
    resources: ['catalog', 'meta', 'stream'],
    types: ['movie', 'series'],
    catalogs: [
      { type: 'movie', id: 'tonight', name: 'Tonight' },
      { type: 'series', id: 'shows' },
    ],
  });
  const poster = expect.stringContaining('/poster_') as string;
  expect(await client.catalog('movie', 'tonight')).toEqual([
    { id: 'tt1000001', name: 'The Long Harbour', year: 2019, imdbRating: '7.9', poster },
    { id: 'tt1000002', name: 'Meadow', year: 2016, poster },
    { id: 'tt1000003', name: '' },
    { id: 'local:4', name: 'Not a known film' },
  ]);
  expect(await client.catalog('series', 'shows')).toMatchObject([{ name: 'Été' }]);
  expect(await client.streams('tt2000001:1:2', 'series')).toMatchObject([
    { url: FILM_URL, behaviorHints: { videoSize: 1_503_238_553 } },
  ]);
  // The last request shows what reached the server: the colons between title, season and episode
  // are encoded as %3A, so the id stays one segment of the path.
  expect(server.requests.at(-1)).toMatchObject({
    target: '/evening/stream/series/tt2000001%3A1%3A2.json',
    headers: { 'user-agent': 'Evening/1' },
  });
});

test('what stands behind a "?" in the address of an addon is told with every question', async () => {
  const client = clientOf(`${addons.url}/manifest.json?token=a%2Fb#top`);
  await client.manifest();
  await client.streams('tt1000001', 'movie');
  // The typed "/manifest.json" is cut off before a path is added, so it doesn't turn up twice. The
  // query goes behind each path with its %2F still encoded, and "#top" is never sent.
  expect(server.requests.map(({ target }) => target)).toEqual([
    '/evening/manifest.json?token=a%2Fb',
    '/evening/stream/movie/tt1000001.json?token=a%2Fb',
  ]);
});

test('equal questions share one request, and for half a minute its answer', async () => {
  // Makes a new client at every call, so what is shared can only come from `documents`.
  const ask = () => clientOf(addons.url).manifest();
  await Promise.all([ask(), ask()]);
  // One millisecond short of the 30,000 for which an answer is fresh. The single millisecond
  // passed further down reaches the limit exactly, and there the addon is asked again.
  await time.pass(29_999);
  await ask();
  expect(server.requests).toHaveLength(1);
  await time.pass(1);
  await ask();
  expect(server.requests).toHaveLength(2);
});

test('what an addon does not have is an empty list, a failure is none and is not kept', async () => {
  const client = clientOf(addons.url);
  expect(await client.streams('kitsu:1', 'movie')).toEqual([]);
  expect(await client.catalog('movie', 'gone')).toEqual([]);
  // A manifest isn't a list, so here the 404 reaches the caller instead of becoming an empty one.
  await expect(clientOf(`${addons.url}/gone`).manifest()).rejects.toThrow('Addon not found (404)');

  // Fails once only. The same question succeeds right afterwards, which it couldn't if the failure
  // had been kept for half a minute.
  server.disturb(/./, { answer: { status: 500 }, times: 1 });
  const url = `${addons.url}/stream/movie/tt1000001.json`;
  await expect(client.streams('tt1000001', 'movie')).rejects.toThrow(`HTTP 500 for ${url}`);
  expect(await client.streams('tt1000001', 'movie')).toHaveLength(1);
});

test('an answer that is packed much smaller than it is fails before it fills the memory', async () => {
  // 17 MiB of spaces, one more than the limit of 16, pack into a small fraction of that. The test
  // passes only if the limit counts the bytes after unpacking.
  const body = gzipSync(Buffer.alloc(17 * 1024 * 1024, ' '));
  server.disturb(/./, { answer: { headers: { 'content-encoding': 'gzip' }, body } });
  const streams = clientOf(addons.url).streams('tt1', 'movie');
  await expect(streams).rejects.toThrow(/BODY_TOO_LARGE/);
});

// A missing or null list is empty, but a member of another kind is an error. "[]" parses well and
// fails later, since the answer as a whole has to be an object.
test.each([
  ['{}', []],
  ['{"streams":null}', []],
  ['[]', /^Unexpected response format for http/],
  ['{"streams":{}}', /^Request failed for .*"streams" is not a list/],
  ['{"streams":[', /not JSON/],
])('the answer %s gives %s', async (body, expected) => {
  server.disturb(/./, { answer: { body } });
  const streams = clientOf(addons.url).streams('tt1', 'movie');
  if (Array.isArray(expected)) expect(await streams).toEqual(expected);
  else await expect(streams).rejects.toThrow(expected);
});

test('an odd member costs only itself, and what has no id is no title', async () => {
  // Holds for one request, so each answer below serves just the question that follows it.
  const answer = (document: object) =>
    server.disturb(/./, { answer: { body: JSON.stringify(document) }, times: 1 });
  const client = clientOf(addons.url);

  answer({
    streams: [
      null,
      { url: 'http://f.test/a', name: 4, behaviorHints: [], fileIdx: '0' },
      { url: 7 },
      { url: 'http://f.test/b', title: {}, behaviorHints: { videoSize: 9 } },
    ],
  });
  // The number 4 becomes the text "4", while a `url` must be a text already: the stream with 7 is
  // dropped. A list is no object, so the first stream loses its `behaviorHints`.
  expect(await client.streams('tt1', 'movie')).toEqual([
    { url: 'http://f.test/a', name: '4' },
    { url: 'http://f.test/b', behaviorHints: { videoSize: 9 } },
  ]);

  answer({
    metas: [
      { id: 'tt1', name: 'Up', imdbRating: 8.3, genres: ['Drama', 2009], poster: false },
      { name: 'Nobody' },
      'tt3',
      { id: 'tt4', type: 4, name: 1917 },
    ],
  });
  expect(await client.catalog('movie', 'odd')).toEqual([
    { id: 'tt1', name: 'Up', imdbRating: '8.3' },
    { id: 'tt4', name: '1917' },
  ]);

  // Has what `readManifest` insists on, `version` included; without one of the three it would
  // throw, and the odd members would never be looked at.
  const sound = { id: 'a', name: 'A', version: '1' };
  const catalogs = [{ type: 'movie', id: 'b', extra: { name: 'skip' } }, { type: 'movie' }, null];
  answer({ ...sound, logo: 7, resources: 'stream', types: ['movie', 3], catalogs });
  expect(await client.manifest()).toEqual({
    id: 'a',
    name: 'A',
    resources: [],
    types: ['movie'],
    catalogs: [{ type: 'movie', id: 'b' }],
  });
});
