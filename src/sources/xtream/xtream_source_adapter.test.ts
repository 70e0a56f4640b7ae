/*
 * Drives XtreamSourceAdapter through its three tasks against a test panel: listing live channels,
 * building replay addresses and validating an account. Each test changes the panel's lists,
 * account or server first and calls the adapter afterwards. Requests go through a small HTTP
 * wrapper, so that one test can expect a fixed host name in its addresses while the panel listens
 * elsewhere. Validation reports its failures in the result, whereas a replay that can't be built
 * rejects.
 */
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { Trouble } from '../../../test/world/stand_in_server.ts';
import { cleanChannelName } from '../../live/catalog/display_names.ts';
import { Address } from '../../platform/address/address.ts';
import type { HostHttp } from '../../platform/host/http.ts';
import { jobsInPlace } from '../../platform/jobs/jobs_in_place.ts';
import type { SourceValidationResult } from '../adapters/source_validation_result.ts';
import type { LiveChannel } from '../offer/live_channel.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { xtreamJsonList } from './client/read_list.ts';
import { createPanelWorld, type PanelWorld } from './testing/panel_world.ts';
import { XtreamSourceAdapter } from './xtream_source_adapter.ts';

const options = { userAgent: 'Evening/1', timeoutMs: 3_000 };

let world: PanelWorld;
let adapter: XtreamSourceAdapter;

beforeEach(async () => {
  world = await createPanelWorld();
  const { host, panel } = world;
  /** Finds the panel under the name of a server that doesn't exist. */
  const http: HostHttp = {
    // An address that doesn't begin with the made-up host passes unchanged, so tests that use the
    // panel's own config work through the same wrapper.
    send({ url, ...request }, signal) {
      const realUrl = url.replace('http://h.test:8080', panel.server.origin);
      return host.http.send({ ...request, url: realUrl }, signal);
    },
  };
  // The jobs get the wrapped http as well; with the plain one, a list read inside a job would look
  // for the made-up host.
  adapter = new XtreamSourceAdapter({
    http,
    jobs: jobsInPlace({ ...host, http }, [xtreamJsonList]),
  });
});
afterEach(() => world.end());

test('the channel of a messy list can be shown, played and replayed', async () => {
  const { panel } = world;
  Object.assign(panel.config, { username: 'u', password: 'p' });
  panel.serverInfo['timezone'] = 'Europe/Paris';
  panel.lists['get_live_categories'] = [{ category_id: 7, category_name: 'News' }];
  // The list is given as text to keep its oddities: ids and flags in quotes, a num of 0, an
  // archive of 0 days and a bare 7 that is no object. The 7 is dropped, the archive counts as 1
  // day, and the num leaves nothing in the channel.
  panel.lists['get_live_streams'] =
    '[{"stream_id":"101","name":"## FR| Info 24 HD ##","category_id":"7","num":0,"tv_archive":1,"tv_archive_duration":0,"is_adult":"1"},7]';
  const { channels } = await adapter.fetchLiveCatalog(
    { baseUrl: 'h.test:8080/', username: 'u', password: 'p' },
    { ...options, sourceId: 's1', sourceName: 'Home' },
  );
  // The name loses its ornaments, but epgChannelName keeps the panel's own spelling.
  expect(channels).toEqual([
    {
      id: 's1:xtream_live_101',
      name: 'FR| Info 24 HD',
      groupName: 'News',
      groupKey: '7',
      streamUrl: Address.parse('http://h.test:8080/live/u/p/101.ts'),
      sourceId: 's1',
      sourceName: 'Home',
      epgChannelName: '## FR| Info 24 HD ##',
      protocol: 'mpegTs',
      catchupDays: 1,
      catchupSource: 'Europe/Paris',
      isAdult: true,
    },
  ]);
  const [channel] = channels as [LiveChannel];
  // The stored name still has its language and quality; they go when it is made ready for display.
  expect(cleanChannelName(channel.name)).toBe('Info 24');
  // Paris is an hour ahead of UTC on this day, so 07:04:59Z becomes 08-04 without its seconds. The
  // 95.5 minutes become 95.
  const programme = {
    start: new Date('2026-03-05T07:04:59Z'),
    durationMs: (95 * 60 + 30) * 1000,
    now: new Date('2026-03-05T09:00:00Z'),
  };
  expect(String(await adapter.catchupUrl(channel, programme, options))).toBe(
    'http://h.test:8080/timeshift/u/p/95/2026-03-05:08-04/101.ts',
  );
});

// The last column is the start expected in the address. 21:10Z is 00:10 of the next day in Moscow.
// Where the panel gives no usable zone, the start stays in UTC; undefined means that the replay
// fails.
test.each<[string, Trouble, string | undefined]>([
  ['busy at first', { answer: { status: 429 }, times: 1 }, '2026-03-06:00-10'],
  ['that names none', { answer: { body: '{"user_info":{"auth":1}}' } }, '2026-03-05:21-10'],
  ['that refuses to tell', { answer: { status: 403 } }, '2026-03-05:21-10'],
  ['that shows a page', { answer: { body: '<p>Welcome</p>' } }, '2026-03-05:21-10'],
  ['with too many devices', { answer: { status: 458 } }, undefined],
  ['that breaks off', { breakOffAfter: 10 }, undefined],
])(
  'a panel %s is asked for its time zone when a programme is replayed',
  async (_, trouble, time) => {
    const { server, serverInfo } = world.panel;
    serverInfo['timezone'] = 'Europe/Moscow';
    server.disturb('/player_api.php', trouble);
    // catchupUrl gets no account config, so the server and the account have to come out of this
    // address.
    const streamUrl = Address.parse(`${server.origin}/live/anna/lamp/101.ts`)!;
    // Without a catchupSource the adapter has to ask the panel for its zone.
    const channel = { streamUrl, catchupDays: 2 } as LiveChannel;
    const programme = {
      start: new Date('2026-03-05T21:10Z'),
      durationMs: 60_000,
      now: new Date('2026-03-06T09:00Z'),
    };
    const replay = adapter.catchupUrl(channel, programme, options);
    const url = time && `${server.origin}/timeshift/anna/lamp/1/${time}/101.ts`;
    // A failure becomes undefined, while a replay that resolved to undefined would become the text
    // "undefined" and not match.
    expect(await replay.then(String, () => undefined)).toBe(url);
  },
);

test('channels come sorted by group and name, thousands of them too', async () => {
  // 7919 and 12,000 share no factor, so each number from 0 to 11,999 occurs once, out of order: 0,
  // 7919, 3838 and so on.
  const names = Array.from({ length: 12_000 }, (_, index) => `Channel ${(index * 7919) % 12_000}`);
  // With no categories to look up, the groups come from the category_name of the items.
  world.panel.lists['get_live_categories'] = [];
  world.panel.lists['get_live_streams'] = names.map((name, index) => ({
    stream_id: index,
    name,
    category_name: index % 2 ? 'a' : 'B',
  }));
  const { channels } = await adapter.fetchLiveCatalog(world.panel.config, options);
  // Small letters put group "a" before "B", where a plain comparison would put the capital first.
  // Numbers compare as text, so "channel 10" comes before "channel 2".
  const keys = channels.map(({ groupName, name }) => `${groupName}/${name}`.toLowerCase());
  expect(keys).toHaveLength(12_000);
  expect(keys).toEqual(keys.toSorted());
});

type Setting = (panel: PanelWorld['panel']) => void;
const empty: Setting = ({ lists }) =>
  Object.assign(lists, { get_live_streams: [], get_vod_streams: '', get_series: undefined });
/**
 * The lists are emptied too, so these cases show that an expired or blocked account is reported as
 * such and not as ACCOUNT_EMPTY.
 */
const emptyWith =
  (account: object): Setting =>
  (panel) => {
    empty(panel);
    Object.assign(panel.account, account);
  };

// Each row holds a name, what replaces parts of the panel's config, a change to the panel, and the
// part of the result that matters.
test.each<[string, SourceConfig, Setting, Partial<SourceValidationResult>]>([
  ['a good account', {}, () => {}, { ok: true, channelCount: 11, hasVod: true, maxConnections: 1 }],
  [
    'one without films or a limit',
    {},
    ({ lists, account }) => {
      lists['get_vod_streams'] = '<html>';
      // A limit that is no number is reported as undefined, and the account still passes.
      account['max_connections'] = 'unlimited';
    },
    { ok: true, hasVod: false, maxConnections: undefined, activeConnections: 0 },
  ],
  ['a wrong password', { password: 'x' }, () => {}, { ok: false, errorCode: 'AUTH_FAILED' }],
  [
    'one with series alone',
    {},
    ({ lists }) => {
      // Object.keys gives a list made beforehand, so deleting entries doesn't disturb the loop.
      for (const action of Object.keys(lists)) if (action !== 'get_series') delete lists[action];
    },
    { ok: true, channelCount: 0, hasVod: true },
  ],
  ['one that is empty yet', {}, empty, { ok: false, errorCode: 'ACCOUNT_EMPTY', channelCount: 0 }],
  [
    'one that has expired',
    {},
    emptyWith({ status: 'Expired ' }),
    { ok: false, message: 'Xtream account has expired.', errorCode: 'ACCOUNT_EXPIRED' },
  ],
  [
    'one whose time is over',
    {},
    emptyWith({ exp_date: '1600000000' }),
    { ok: false, errorCode: 'ACCOUNT_EXPIRED' },
  ],
  [
    'one that is blocked',
    {},
    emptyWith({ status: 'Banned', exp_date: null }),
    { ok: false, errorCode: 'ACCOUNT_BLOCKED' },
  ],
  [
    'a server without a panel',
    {},
    ({ server }) => server.disturb('/player_api.php', { answer: { status: 404 } }),
    { ok: false, errorCode: 'NOT_FOUND' },
  ],
  [
    'a server that refuses',
    {},
    ({ server }) => server.disturb('/player_api.php', { answer: { status: 401 } }),
    { ok: false, errorCode: 'AUTH_FAILED', hasVod: false },
  ],
  ['only a slash', { baseUrl: '/' }, () => {}, { ok: false, errorCode: 'INVALID_SOURCE' }],
])('the check of %s', async (_, config, set, expected) => {
  set(world.panel);
  // The row's config comes last in the spread, or the panel's valid values would replace its wrong
  // ones.
  const result = await adapter.validate({ ...world.panel.config, ...config }, options);
  expect(result).toMatchObject(expected);
  // The time taken differs from run to run, so it has a lower bound alone.
  expect(result.latencyMs).toBeGreaterThanOrEqual(0);
});

test('what is missing is named before anybody is asked', async () => {
  // A password of blanks counts as missing, just like the absent baseUrl.
  const result = await adapter.validate({ username: 'u', password: ' ' }, options);
  expect(result).toEqual({
    ok: false,
    message: 'Missing Xtream fields: baseUrl, password.',
    errorCode: 'INVALID_SOURCE',
  });
  // The panel has recorded no action, so the fields were checked before a request was made.
  expect(world.actions()).toEqual([]);
});
