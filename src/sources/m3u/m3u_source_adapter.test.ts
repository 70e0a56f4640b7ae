/*
 * Checks the M3U adapter from outside: a test puts a playlist on a local server, calls the adapter
 * and compares the channels, results or addresses it gets. One host, one server and one set of
 * playlists serve the whole run, while the adapter and the list of requests start afresh before
 * each test, so a count of requests belongs to one test alone. The adapter's clock reads `nowMs`,
 * which moves only when a test moves it. Two tests go past the adapter and call the validating job
 * or the catalog import directly.
 */
import { readFile } from 'node:fs/promises';
import { afterAll, beforeAll, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { startTemporaryHost, type TemporaryHost } from '../../../test/temporary_host.ts';
import { endlessAnswer } from '../../../test/world/endless_answer.ts';
import { type PlaylistsPartner, startPlaylists } from '../../../test/world/playlists/playlists.ts';
import { StandInServer, type Trouble } from '../../../test/world/stand_in_server.ts';
import { startXtream } from '../../../test/world/xtream/xtream.ts';
import type { LiveChannel } from '../offer/live_channel.ts';
import type { SearchIndexEntry } from '../offer/search_index_entry.ts';
import { importM3uCatalog } from './catalog/import_m3u_catalog.ts';
import { M3uSourceAdapter } from './m3u_source_adapter.ts';
import { m3uValidate } from './validate_playlist.ts';

const options = { userAgent: 'Evening/1', timeoutMs: 3_000 };
const home = { ...options, sourceId: 's1', sourceName: 'Home' };

let machine: TemporaryHost;
let server: StandInServer;
let provider: PlaylistsPartner;
let adapter: M3uSourceAdapter;
let nowMs = 0;

beforeAll(async () => {
  machine = await startTemporaryHost();
  server = await StandInServer.start();
  provider = startPlaylists(server, 'http://media.test');
});
// The list of requests is emptied in place, as it belongs to the server. A new adapter brings new
// kept answers, so no test gets channels that another one read. Its clock looks at `nowMs` on
// every call, which lets a test shift time by plain assignment.
beforeEach(() => {
  server.requests.length = 0;
  adapter = new M3uSourceAdapter(machine.host, () => new Date(nowMs));
});
afterAll(async () => {
  await machine.end();
  await server.close();
});

/**
 * There is one file for all callers, so a second call replaces the playlist of the first, and the
 * address stays the same. Without lines the file is empty.
 */
function serve(...lines: string[]): { m3uUrl: string } {
  provider.files['own'] = lines.join('\n');
  return { m3uUrl: provider.urlOf('own') };
}

/**
 * Each item holds two lines, the "#EXTINF" line and its address, joined by a line break: a count
 * of 2 gives four lines of playlist.
 */
const channelLines = (count: number): string[] =>
  Array.from(
    { length: count },
    (_, index) => `#EXTINF:-1,Channel ${index}\nhttp://h.test/${index}`,
  );

test('a playlist with channels, a film and an episode is a good source', async () => {
  const config = serve(
    '#EXTM3U url-tvg="g.test/x.xml,http://g.test/e.xml.gz"',
    '#EXTINF:-1 tvg-id="a" group-title="News, World" catchup="SHIFT",Alpha | HD',
    'http://h.test/live/a.m3u8',
    '#EXTINF:-1 group-title="FILMS VF",Big',
    'http://h.test/big.mkv',
    '#EXTINF:-1 group-title="Series",Show S01E02',
    'http://h.test/s.mp4',
    'http://h.test/x/Canal%20Plus.ts',
  );
  expect(await adapter.validate(config, options)).toEqual({
    ok: true,
    channelCount: 2,
    hasVod: true,
    guideUrl: 'http://g.test/e.xml.gz',
  });
  const { channels } = await adapter.fetchLiveCatalog(config, home);
  expect(channels.map(({ name }) => name)).toEqual(['Alpha | HD', 'Canal Plus.ts']);
  const programme = {
    start: new Date(1_772_740_800_000),
    durationMs: 3_600_000,
    now: new Date(1_772_830_800_000),
  };
  // "SHIFT" must work in capitals, too. Both times go out in whole seconds: 1772740800 is the
  // start, and 1772830800 is now, 25 hours later.
  expect(String(await adapter.catchupUrl(channels[0]!, programme, options))).toBe(
    'http://h.test/live/a.m3u8?utc=1772740800&lutc=1772830800',
  );
});

// The playlist is asked for under /lists/ but answered from /tv/, and relative addresses count
// from where it was found: "live/a.m3u8" becomes /tv/live/a.m3u8, while "/a.png" goes to the root
// of the server. The ids keep the wording of the playlist, so they don't change with the place it
// is served from.
test('what a playlist names beside itself is found there, and what else it says of a stream is sent', async () => {
  server.serve('/lists/list', { status: 302, headers: { location: '/tv/list.m3u' } });
  server.serve('/tv/list.m3u', {
    body: '#EXTINF:-1 tvg-logo="/a.png",A\nlive/a.m3u8|User-Agent=Late/1\n#EXTINF:-1,B\nrtp://@239.0.0.1:5000',
  });
  const config = { m3uUrl: `${server.origin}/lists/list` };
  const { channels } = await adapter.fetchLiveCatalog(config, home);
  expect(channels).toMatchObject([
    { id: 's1:m3u_live/a.m3u8|User-Agent=Late/1', protocol: 'hlsManifest' },
    { id: 's1:m3u_rtp://@239.0.0.1:5000' },
  ]);
  const [{ streamUrl, logoUrl }] = channels as [LiveChannel];
  expect(String(streamUrl)).toBe(`${server.origin}/tv/live/a.m3u8|User-Agent=Late/1`);
  expect(String(logoUrl)).toBe(`${server.origin}/a.png`);
});

// These playlists describe one stream, cut into parts or offered in several qualities. The
// playlist's own address then becomes the channel, which is why the id holds `m3uUrl` and the name
// is that of the source.
test.each([
  ['parts', ['#EXT-X-TARGETDURATION:6', '#EXTINF:6,', '1.ts', '#EXTINF:0,', '2.ts']],
  [
    'named parts',
    ['#EXT-X-TARGETDURATION:6', '#EXTINF:0,News', '1.ts', '#EXTINF:6,News', 'http://h.test/2.ts'],
  ],
  [
    'qualities',
    ['#EXT-X-STREAM-INF:BANDWIDTH=1', '1.m3u8', '#EXT-X-STREAM-INF:BANDWIDTH=2', '2.m3u8'],
  ],
])('a stream whose %s are listed is one channel', async (_, lines) => {
  const config = serve('#EXTM3U', ...lines);
  expect(await adapter.validate(config, options)).toMatchObject({ ok: true, channelCount: 1 });
  const { channels } = await adapter.fetchLiveCatalog(config, home);
  expect(channels).toMatchObject([{ id: `s1:m3u_${config.m3uUrl}`, name: 'Home' }]);
});

// The opposite case: a tag of a single stream stands at the top, but the lines behind it list
// channels. Durations of -1 or 0, addresses that differ only in a port, or attributes in the
// "#EXTINF" line are what the rows offer as signs of that.
test.each([
  ['#EXT-X-TARGETDURATION:10', '#EXTINF:-1,', ''],
  ['#EXT-X-TARGETDURATION:10', '#EXTINF:0,', 'http://h.test/'],
  ['#EXT-X-TARGETDURATION:10', '#EXTINF:0,', 'rtp://@239.0.0.1:'],
  ['#EXT-X-STREAM-INF:BANDWIDTH=1', '#EXTINF:10 group-title="News",', ''],
  ['#EXT-X-STREAM-INF:BANDWIDTH=1', '#EXTINF:10, tvg-id="a",', ''],
])('channels behind %s stay channels: %sA at %s…', async (tag, extinf, folder) => {
  // Only a later part of the answer tells, and what came before it counts, too.
  const first = ['#EXTINF:10,First', 'http://h.test/first'];
  // Pairs of a title line and an address, flattened below into single lines in the same order.
  // With an empty folder the addresses are bare numbers such as "0" and "1". The long line of "#"
  // keeps them well away from the start, and "First" makes the total 5,001.
  const more = Array.from({ length: 5_000 }, (_, index) => [`${extinf}A`, `${folder}${index}`]);
  const config = serve('#EXTM3U', tag, ...first, '#'.repeat(200_000), ...more.flat());
  expect(await adapter.validate(config, options)).toMatchObject({ ok: true, channelCount: 5_001 });
});

test('what people keep of a channel in Latin-1 is still found: its id stays as it was', async () => {
  const config = serve();
  provider.files['own'] = Buffer.from('#EXTINF:-1,Télé\nhttp://h.test/télé.ts', 'latin1');
  const { channels } = await adapter.fetchLiveCatalog(config, home);
  const [{ id, name, streamUrl }] = channels as [LiveChannel];
  expect([id, name]).toEqual(['s1:m3u_http://h.test/t\uFFFDl\uFFFD.ts', 'Télé']);
  expect(String(streamUrl)).toBe('http://h.test/télé.ts');
});

// The heading has an empty `tvg-id`, which counts as none, and stays as written. The line with a
// real id loses the marks around "One".
test('headings keep the marks that tell them from channels', async () => {
  const config = serve(
    '#EXTINF:-1 tvg-id="",##### FRANCE #####',
    'http://h.test/1.ts',
    '#EXTINF:-1 tvg-id="one.fr",### One ###',
    'http://h.test/2.ts',
  );
  const { channels } = await adapter.fetchLiveCatalog(config, home);
  expect(channels.map(({ name }) => name)).toEqual(['##### FRANCE #####', 'One']);
});

/**
 * The same start in two notations: 07:04 UTC as seconds, with 09:00 as the present, 6,960 seconds
 * later; and 60 minutes from 10-04, as Moscow is three hours ahead of UTC.
 */
const UTC = 'utc=1783235040&lutc=1783242000';
const MOSCOW = '60/2026-07-05:10-04';

// Each row gives the attribute of the channel, its path, the trouble when the panel is asked for
// its time zone, and the path expected for the replay. Without a declared type the panel's answer
// decides: a time zone leads to /timeshift/, a failure to the plain "utc" form. A single 429 must
// not count as such a failure. With "xc" declared there is no such way out, so the last row
// expects a rejection.
test.each<[string, string, Trouble, string | undefined]>([
  ['catchup="xc"', '/a/lamp/1.ts', {}, `/timeshift/a/lamp/${MOSCOW}/1.ts`],
  // Most panels leave out the type.
  ['timeshift="3"', '/b/lamp/1', {}, `/timeshift/b/lamp/${MOSCOW}/1.ts`],
  [
    'timeshift="3"',
    '/live/c/lamp/1.m3u8',
    { answer: { status: 429 }, times: 1 },
    `/timeshift/c/lamp/${MOSCOW}/1.ts`,
  ],
  // Other servers have such addresses, too.
  [
    'timeshift="3"',
    '/live/news/hd/1.m3u8',
    { answer: { status: 404 } },
    `/live/news/hd/1.m3u8?${UTC}`,
  ],
  ['timeshift="3"', '/live/d/lamp/1.ts', { hangUp: true }, `/live/d/lamp/1.ts?${UTC}`],
  ['catchup="shift"', '/live/e/lamp/1.ts', {}, `/live/e/lamp/1.ts?${UTC}`],
  ['catchup-source="?s={utc}"', '/live/f/lamp/1.ts', {}, '/live/f/lamp/1.ts?s=1783235040'],
  ['catchup="xc"', '/g/lamp/1.ts', { hangUp: true }, undefined],
])(
  'a programme of a channel with %s at %s, where %j: %s',
  async (type, path, trouble, expected) => {
    startXtream(server).serverInfo['timezone'] = 'Europe/Moscow';
    // The trouble begins at once; the function that `disturb` returns ends it after the test, even
    // a failed one, so the next row starts undisturbed.
    onTestFinished(server.disturb('/player_api.php', trouble));
    const config = serve(`#EXTINF:-1 ${type},One`, `${server.origin}${path}`);
    const { channels } = await adapter.fetchLiveCatalog(config, home);
    const programme = {
      start: new Date('2026-07-05T07:04:00Z'),
      durationMs: 3_600_000,
      now: new Date('2026-07-05T09:00:00Z'),
    };
    const replay = adapter.catchupUrl(channels[0]!, programme, options);
    // Only a rejection becomes `undefined` here. A promise fulfilled without an address would turn
    // into the text "undefined" and fail the last row.
    const url = await replay.then(String, () => undefined);
    expect(url?.replace(server.origin, '')).toBe(expected);
  },
);

test('a messy playlist behind a personal link gives all that can be played', async () => {
  const { channels } = await adapter.fetchLiveCatalog({ m3uUrl: provider.linkUrl }, home);
  // Opening the one link takes two requests, and both must carry the user agent from the options.
  expect(server.requests.map(({ headers }) => headers['user-agent'])).toEqual([
    'Evening/1',
    'Evening/1',
  ]);
  // `toEqual` passes over properties that are undefined, so a missing logo needs no mention here.
  // Of the address only the path is compared.
  expect(channels[0]).toEqual({
    id: 's1:m3u_http://media.test/live/harbour.ts',
    name: 'Harbour | HD',
    groupName: 'News, World',
    streamUrl: expect.objectContaining({ path: '/live/harbour.ts' }) as unknown,
    sourceId: 's1',
    sourceName: 'Home',
    epgChannelId: 'harbour',
    protocol: 'mpegTs',
    channelNumber: 12,
    catchupDays: 7,
    catchupType: 'shift',
    isAdult: false,
  });
  // The list is complete and in the playlist's order. The logo shows that an address keeps its
  // blank as written, instead of turning it into "%20".
  expect(
    channels.map(({ name, groupName, logoUrl }) => [name, groupName, logoUrl?.toString()]),
  ).toEqual([
    ['Harbour | HD', 'News, World', undefined],
    ['Untitled', 'Nature', undefined],
    ['Soirée', 'Cinéma', `${server.origin}/logos/evening 1.png`],
    ['harbour.ts', 'Ungrouped', undefined],
  ]);
  // What people hid in the group stays hidden.
  expect(channels[2]?.groupKey).toBe('Cin\uFFFDma');
});

test.each([
  ['missing', 'LINK_REJECTED', 'HTTP 404'],
  ['login', 'INVALID_RESPONSE', /^.*Response is not an M3U playlist/],
  ['empty', 'EMPTY_PLAYLIST', 'Empty playlist.'],
])('the %s playlist is refused: %s', async (name, errorCode, message) => {
  // A refusal is a result with `ok: false`, not a rejected promise. The message may be a string or
  // a pattern; as a string it need only occur somewhere in the text.
  const result = await adapter.validate({ m3uUrl: provider.urlOf(name) }, options);
  expect(result).toMatchObject({
    ok: false,
    errorCode,
    message: expect.stringMatching(message) as unknown,
  });
});

// Each kind of failure needs its own code. The gzip row announces compressed data but sends plain
// text, which can't be unpacked.
test.each([
  ['answers with a failure', { answer: { status: 500 } }, 'SERVER_ERROR'],
  ['says nothing', { delayMs: 60_000 }, 'TIMEOUT'],
  ['breaks off', { breakOffAfter: 100 }, 'NETWORK_ERROR'],
  [
    'sends broken gzip',
    { answer: { headers: { 'content-encoding': 'gzip' }, body: '#EXTM3U' } },
    'INVALID_RESPONSE',
  ],
])('a provider that %s is told apart', async (_, trouble, errorCode) => {
  const end = server.disturb('/messy.m3u', trouble);
  const config = { m3uUrl: provider.urlOf('messy') };
  // Only the silent server gets the short limit, to save waiting. The others keep 3,000 ms, so
  // that a slow machine isn't mistaken for a timeout.
  const timeoutMs = errorCode === 'TIMEOUT' ? 300 : options.timeoutMs;
  const result = await adapter.validate(config, { ...options, timeoutMs });
  expect(result).toMatchObject({ ok: false, errorCode });
  end();
});

test('the stream of a channel is no playlist, though it never ends', async () => {
  const stream = await readFile('test/world/media/files/harbour.mpegts');
  // The same piece of video is sent again and again, so validation can return only by giving up
  // before the end of the body.
  async function* endless(): AsyncGenerator<Uint8Array> {
    for (;;) yield stream;
  }
  // A function, because a generator can be read only once and each request needs its own.
  server.serve('/harbour.ts', () => ({ body: endless() }));
  const config = { m3uUrl: `${server.origin}/harbour.ts` };
  expect(await adapter.validate(config, options)).toMatchObject({ errorCode: 'INVALID_RESPONSE' });
  // Polled, as the server may notice the closed connection a little after the result is there.
  await expect.poll(() => server.connections()).toBe(0);
});

// The limit has to work in both cases: while channels keep coming, and while there are only
// remarks, from which no channel ever results.
test.each([
  ['channels', channelLines(1000).join('\n')],
  ['remarks', '# Nothing to play\n'.repeat(1000)],
])('of %s without end a minute is enough', async (kind, part) => {
  server.serve(`/${kind}`, () => endlessAnswer('#EXTM3U\n', () => part));
  let now = 0;
  // Every look at the clock moves it on by a second, so sixty looks make a minute and the test
  // needn't wait for one.
  const clock = vi.spyOn(performance, 'now').mockImplementation(() => (now += 1_000));
  onTestFinished(() => clock.mockRestore());
  const config = { m3uUrl: `${server.origin}/${kind}` };
  // The job's function is called right here, where the clock is replaced. That it returns at all
  // is half of the check; the closed connection is the other half.
  await m3uValidate.run(machine.host, { config, options }, () => {}, new AbortController().signal);
  await expect.poll(() => server.connections()).toBe(0);
});

// Blanks alone count as no address. `validate` reports that as a result, `fetchLiveCatalog`
// rejects, and the empty list of requests shows that both stop before the network.
test('without an address nobody is asked, and one without "http://" gets it', async () => {
  expect(await adapter.validate({ m3uUrl: '  ' }, options)).toEqual({
    ok: false,
    message: 'Missing `m3uUrl`.',
    errorCode: 'INVALID_SOURCE',
  });
  await expect(adapter.fetchLiveCatalog({}, home)).rejects.toMatchObject({
    code: 'INVALID_SOURCE',
  });
  expect(server.requests).toEqual([]);
  for (const typed of [' ', 'Http://']) {
    const m3uUrl = `${provider.urlOf('messy').replace('http://', typed)} `;
    expect(await adapter.validate({ m3uUrl }, options)).toMatchObject({ ok: true });
  }
});

test('channels are read once in five minutes, for each source, and a failure is forgotten', async () => {
  const config = serve('#EXTM3U', ...channelLines(2));
  const end = server.disturb('/own.m3u', { answer: { status: 503 } });
  // The failure must not be kept: the next call, with the clock unmoved, has to ask the server
  // again.
  await expect(adapter.fetchLiveCatalog(config, home)).rejects.toMatchObject({ code: 'HTTP_503' });
  end();
  server.requests.length = 0;

  // Both calls start before either has an answer, so they must share one reading.
  const [first, second] = await Promise.all([
    adapter.fetchLiveCatalog(config, home),
    adapter.fetchLiveCatalog(config, home),
  ]);
  expect(second).toEqual(first);
  // One millisecond short of five minutes the answer still counts, so there is one request so far.
  // Another source name forces the second, and at exactly 300,000 ms the answer is too old, which
  // makes the third.
  nowMs += 299_999;
  await adapter.fetchLiveCatalog(config, home);
  expect(server.requests).toHaveLength(1);
  await adapter.fetchLiveCatalog(config, { ...home, sourceName: 'Cabin' });
  nowMs += 1;
  await adapter.fetchLiveCatalog(config, home);
  expect(server.requests).toHaveLength(3);
});

// The 1,001 channels arrive as 500, 500 and 1, and the first ids 0, 500 and 1000 show that none is
// lost or repeated between lists. The film called "..." has no usable title: it is left out and
// counted as skipped. One episode yields two entries, its series and itself.
test('a playlist is read once, for its channels, films and series, in lists of 500', async () => {
  const config = serve(
    ...channelLines(1001),
    '#EXTINF:-1 group-title="Films",The Lamp (2021)',
    'http://h.test/lamp.mkv',
    '#EXTINF:-1 group-title="Films",...',
    'http://h.test/nameless.mkv',
    '#EXTINF:-1 group-title="Series",Night Shift S01E02',
    'http://h.test/night.mkv',
  );
  const channels: [count: number, first?: string][] = [];
  const titles: SearchIndexEntry[] = [];
  const skipped = await importM3uCatalog(machine.host.http, config, home, {
    // Notes one pair for each call, not for each channel, so that the size of the lists can be
    // checked.
    onChannels: async (items) => void channels.push([items.length, items[0]?.id]),
    onEntries: async (entries) => void titles.push(...entries),
  });
  const ids = [0, 500, 1000].map((number) => `s1:m3u_http://h.test/${number}`);
  expect(channels).toEqual([
    [500, ids[0]],
    [500, ids[1]],
    [1, ids[2]],
  ]);
  expect(titles.map(({ mediaKind, title }) => [mediaKind, title])).toEqual([
    ['movie', 'The Lamp (2021)'],
    ['series', 'Night Shift'],
    ['episode', 'Night Shift S01E02'],
  ]);
  expect(skipped).toBe(1);
  expect(server.requests).toHaveLength(1);
});
