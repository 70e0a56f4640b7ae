import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import {
  type ReceivedRequest,
  StandInServer,
  type Trouble,
} from '../../../../test/world/stand_in_server.ts';
import { classifySourceError } from '../../../core/errors/classify_source_error.ts';
import {
  SourceAuthRejectedError,
  SourceHttpStatusError,
  XtreamResponseError,
} from '../../../core/errors/source_exception.ts';
import { RecentAnswers } from '../../adapters/recent_answers.ts';
import type { SourceConfig } from '../../records/source_config.ts';
import { createPanelWorld, type PanelWorld } from '../testing/panel_world.ts';
import { XtreamClient } from './xtream_client.ts';

const API = '/player_api.php';

let world: PanelWorld;
let nowMs: number;
let waits: number[];
let answers: RecentAnswers;

beforeEach(async () => {
  world = await createPanelWorld();
  nowMs = 0;
  waits = [];
  answers = new RecentAnswers(() => new Date(nowMs));
});
afterEach(() => world.end());

/** Patient: a busy machine takes long for large answers. */
function clientOf(config: SourceConfig = {}, timeoutMs = 60_000): XtreamClient {
  const options = { userAgent: 'Evening/1', timeoutMs };
  return XtreamClient.fromConfig({ ...world.panel.config, ...config }, options, world.host, {
    answers,
    wait: async (ms) => void waits.push(ms),
  });
}

test.each([
  [' h.test:8080/ ', 'http://h.test:8080'],
  ['https://h.test//', 'https://h.test/'],
  ['HTTP://H.test', 'http://H.test'],
  ['h.test/player_api.php?username=a&password=b', 'http://h.test'],
  ['http://h.test:80/tv/get.php?type=m3u_plus', 'http://h.test:80/tv'],
  ['http://h.test/tv/?username=a', 'http://h.test/tv'],
])('the server typed as %j is %s', (baseUrl, expected) => {
  expect(clientOf({ baseUrl }).baseUrl).toBe(expected);
});

test.each<SourceConfig>([{ baseUrl: '/' }, { username: '  ' }, { password: '' }])(
  'an account with %j is none',
  (config) => {
    expect(() => clientOf(config)).toThrow('Invalid source configuration.');
  },
);

test('a request names the account, then what is asked, all of it encoded', () => {
  const client = clientOf({ baseUrl: 'h.test', username: 'a&b', password: 'c d#é' });
  expect(client.playerApiUri('get_series_info', { series_id: '12' })).toBe(
    'http://h.test/player_api.php?username=a%26b&password=c+d%23%C3%A9&action=get_series_info&series_id=12',
  );
});

test('equal requests share one answer, for as long as the caller accepts', async () => {
  const read = (keepMs?: number): Promise<unknown> =>
    clientOf().getList('get_live_categories', { keepMs });
  const [first, second] = await Promise.all([read(120_000), read(120_000)]);
  expect(second).toBe(first);
  nowMs = 100_000;
  expect(await read(120_000)).toBe(first);
  expect(world.actions()).toHaveLength(1);
  nowMs = 130_000;
  expect(await read(120_000)).toEqual(first);
  await read();
  expect(world.actions()).toHaveLength(3);
});

test('a wrong password never gets the answer that the right one brings', async () => {
  const right = clientOf().getList('get_live_streams', { keepMs: 120_000 });
  const wrong = clientOf({ password: 'guess' }).getList('get_live_streams', { keepMs: 120_000 });
  await expect(wrong).rejects.toBeInstanceOf(SourceAuthRejectedError);
  expect(await right).toHaveLength(11);
});

test('a long list is read only until it has something, also by a panel that is busy first', async () => {
  const film = { stream_id: 1, name: 'x'.repeat(2000) };
  world.panel.lists['get_vod_streams'] = Array.from({ length: 2000 }, () => film);
  const { server } = world.panel;
  server.disturb(API, { until: new Promise(() => {}) });
  server.disturb(API, { ...busy(503), times: 1 });
  expect(await clientOf().hasAny('get_vod_streams')).toBe(true);
  expect(waits).toEqual([300]);
  const [, { ended }] = server.requests as [unknown, ReceivedRequest];
  await vi.waitFor(() => expect(ended.aborted).toBe(true));
});

const busy = (status: number, retryAfter?: string): Trouble => ({
  answer: { status, headers: retryAfter === undefined ? {} : { 'retry-after': retryAfter } },
});

test.each<[string, Trouble, number[], string]>([
  ['429', busy(429), [300, 600], 'CONNECTION_LIMIT'],
  ['503 for 20 s', busy(503, '20'), [5000, 5000], 'SERVER_ERROR'],
  ['503 for -5 s', busy(503, '-5'), [0, 0], 'SERVER_ERROR'],
  ['503 until a day', busy(503, 'Fri, 25 Dec 2026 00:00:00 GMT'), [300, 600], 'SERVER_ERROR'],
  ['404', busy(404), [], 'NOT_FOUND'],
])('a panel that answers %s is asked three times at most', async (_, trouble, delays, code) => {
  world.panel.server.disturb(API, trouble);
  const error = await clientOf()
    .getList('get_live_streams')
    .catch((reason: unknown) => reason);
  expect(error).toBeInstanceOf(SourceHttpStatusError);
  expect(String(error)).toContain(`/player_api.php?action=get_live_streams`);
  expect(String(error)).not.toMatch(/anna|lamp/);
  expect(classifySourceError(error)).toBe(code);
  expect(waits).toEqual(delays);
});

test.each([
  ['<html>Sign in</html>', 'Invalid response format.'],
  ['[{"a":1},{"b":', 'Xtream response ended before the JSON array was closed.'],
  ['{"user_info":{"auth":0}', 'Xtream response was a JSON object that never closed.'],
  ['{"user_info":{"auth":" 0 "}}', 'Source account rejected the credentials (auth=0).'],
  ['{"user_info":{"auth":1,"status":"Expired "}}', 'Source account has expired.'],
  ['{"error":"no"}', 'Expected a JSON array but received a JSON object.'],
  ['', 'Invalid response format.'],
  [' \n', 'Invalid response format.'],
  ['Too many connections', 'Invalid response format.'],
  ['SQLSTATE[HY000] [1040] Too many connections', 'Invalid response format.'],
  ['[1040] Too many connections', 'Invalid response format.'],
])('%s is no list: %s', async (answer, message) => {
  world.panel.lists['get_live_streams'] = answer;
  await expect(clientOf().getList('get_live_streams')).rejects.toThrow(message);
});

test('an object without end fails before it fills the memory', async () => {
  world.panel.lists['get_live_streams'] = `[{"name":"${'x'.repeat(17 * 1_048_576)}`;
  await expect(clientOf().getList('get_live_streams')).rejects.toMatchObject({
    code: 'PAYLOAD_TOO_LARGE',
  });
});

test.each(['null', ' [ ]\nNotice', '["text", 7]'])('%j is an empty list', async (answer) => {
  world.panel.lists['get_live_streams'] = answer;
  expect(await clientOf().getList('get_live_streams')).toEqual([]);
});

test('bytes that are no UTF-8 spoil a letter, not the list', async () => {
  world.panel.lists['get_live_streams'] = Buffer.from('[{"name":"T\xe9l\xe9"}]', 'latin1');
  expect(await clientOf().getList('get_live_streams')).toEqual([{ name: 'T\uFFFDl\uFFFD' }]);
});

test('a panel may send on to another server', async () => {
  const other = await StandInServer.start();
  other.serve('/moved', { body: '[{"a":1}]' });
  world.panel.server.disturb(API, { redirectTo: `${other.origin}/moved` });
  expect(await clientOf().getList('get_live_streams')).toEqual([{ a: 1 }]);
  expect(other.requests[0]?.headers).toMatchObject({ 'user-agent': 'Evening/1' });
  await other.close();
});

test.each<[string, Trouble, string]>([
  ['stays silent', { delayMs: 2_000 }, 'TIMEOUT'],
  ['answers too slowly', { bytesPerSecond: 100 }, 'TIMEOUT'],
  ['breaks off', { breakOffAfter: 40 }, 'NETWORK_ERROR'],
])('a panel that %s is a failure, and the next request a new one', async (_, trouble, code) => {
  const mend = world.panel.server.disturb(API, trouble);
  const timeoutMs = code === 'TIMEOUT' ? 500 : undefined;
  const failed = clientOf({}, timeoutMs).getList('get_live_streams', { keepMs: 120_000 });
  expect(classifySourceError(await failed.catch((reason: unknown) => reason))).toBe(code);
  mend();
  expect(await clientOf().getList('get_live_streams', { keepMs: 120_000 })).toHaveLength(11);
});

test('a series tells its episodes, unless its answer is endless or none', async () => {
  const { lists } = world.panel;
  expect(await clientOf().getSeriesInfo(901)).toMatchObject({ info: { name: 'Salt Road' } });
  lists['get_series_info'] = '[]';
  await expect(clientOf().getSeriesInfo(901)).rejects.toBeInstanceOf(XtreamResponseError);
  lists['get_series_info'] = `{"a":"${'x'.repeat(11 * 1_048_576)}"}`;
  await expect(clientOf().getSeriesInfo(901)).rejects.toMatchObject({
    code: 'PAYLOAD_TOO_LARGE',
    message: 'Xtream response exceeds the 10 MB safety limit.',
  });
});

test.each([
  ['[]', 'INVALID_RESPONSE'],
  ['', 'INVALID_RESPONSE'],
  ['{"info":[],"episodes":[]}', undefined],
  ['{"user_info":{"auth":1}}', undefined],
])('a series told as %j may mean that the account has expired', async (answer, otherwise) => {
  const { account, lists } = world.panel;
  lists['get_series_info'] = answer;
  const codeOf = (seriesId: number): Promise<unknown> =>
    clientOf()
      .getSeriesInfo(seriesId)
      .then(() => undefined, classifySourceError);
  expect(await codeOf(901)).toBe(otherwise);
  account['status'] = 'Expired';
  nowMs = 60_000;
  expect([await codeOf(901), await codeOf(902)]).toEqual(['ACCOUNT_EXPIRED', 'ACCOUNT_EXPIRED']);
  expect(world.actions().filter((action) => action === null)).toHaveLength(2);
});

test('a panel that tells nothing of the account is asked for it once, not for each empty series', async () => {
  const { lists, server } = world.panel;
  lists['get_series_info'] = { episodes: [] };
  server.disturb(API, { answer: { status: 500 }, after: 1, times: 1 });
  for (const id of [901, 902]) expect(await clientOf().getSeriesInfo(id)).toEqual({ episodes: [] });
  expect(world.actions()).toEqual(['get_series_info', null, 'get_series_info']);
});
