/*
 * Starts one real server for all tests here and sends it raw requests, to check who gets the page,
 * who gets the socket and who gets a 403. `beforeAll` takes the headers of an admitted page from
 * the server, and the tests leave out or change some of them. Each test that needs a printed
 * address makes its own, because using or ending one spends it for good.
 */
import { request } from 'node:http';
import type { OutgoingHttpHeaders } from 'node:http';
import { afterAll, beforeAll, expect, test } from 'vitest';
import { serveHost } from '../../src/platform/host_connection/testing/serve_host.ts';
import type { ServedHost } from '../../src/platform/host_connection/testing/serve_host.ts';

let served: ServedHost;
/**
 * What an admitted request carries. The port is free to change between runs, so these can only be
 * put together once the server listens.
 */
let ours: OutgoingHttpHeaders;

beforeAll(async () => {
  served = await serveHost({});
  const { access, port } = served.server;
  ours = { host: `127.0.0.1:${port}`, cookie: access.cookie, origin: access.pageOrigin };
});
afterAll(() => served.close());

interface Answer {
  readonly status: number;
  readonly headers: NodeJS.Dict<string | string[]>;
  readonly text: string;
}

/**
 * Settles for an ordinary answer as well as for a completed upgrade. A refused upgrade comes as an
 * ordinary response, so its 403 arrives through the first callback.
 */
function ask(path: string, headers: OutgoingHttpHeaders): Promise<Answer> {
  return new Promise((resolve, reject) => {
    const { port } = served.server;
    const asking = request({ host: '127.0.0.1', port, path, headers }, (response) => {
      let text = '';
      response.on('data', (piece: Buffer) => (text += piece.toString()));
      response.on('end', () => {
        resolve({ status: response.statusCode!, headers: response.headers, text });
      });
    });
    // Node reports a 101 here and not as a response. The socket then belongs to this listener, and
    // would stay open if it weren't destroyed.
    asking.on('upgrade', (response, socket) => {
      socket.destroy();
      resolve({ status: response.statusCode!, headers: response.headers, text: '' });
    });
    asking.on('error', reject).end();
  });
}

/**
 * With these a GET reaches the server's 'upgrade' listener instead of its ordinary request
 * handler.
 */
const upgrade: OutgoingHttpHeaders = {
  connection: 'Upgrade',
  upgrade: 'websocket',
  'sec-websocket-version': '13',
  'sec-websocket-key': 'AAAAAAAAAAAAAAAAAAAAAA==',
};

test.each([
  ['our own page', {}, true],
  ['no cookie', { cookie: undefined }, false],
  ['a wrong cookie', { cookie: 'orvy_1=00' }, false],
  ['a foreign Origin', { origin: 'http://elsewhere.test' }, false],
  ['a foreign Host', { host: 'elsewhere.test' }, false],
  ['another site without an Origin', { origin: undefined, 'sec-fetch-site': 'cross-site' }, false],
])('%s: page and socket say who may ask', async (_name, change, admitted) => {
  // Undefined in a row means that the header isn't sent at all. Node throws on a header whose
  // value is undefined, so those entries have to go first.
  const headers = Object.fromEntries(
    Object.entries({ ...ours, ...change }).filter(([, value]) => value !== undefined),
  );
  expect((await ask('/', headers)).status).toBe(admitted ? 200 : 403);
  const { key } = served.server.access.keys;
  const socket = await ask(`/${key}/host`, { ...headers, ...upgrade });
  expect(socket.status).toBe(admitted ? 101 : 403);
});

// The headers are the ones that get a 101 above, so only the path decides here: besides the
// cookie, the socket wants the key as the first part of its path.
test.each(['/host', `/${'0'.repeat(64)}/host`])(
  'a program that a browser has shown the cookie can do nothing with it: %s',
  async (path) => {
    expect((await ask(path, { ...ours, ...upgrade })).status).toBe(403);
  },
);

test('a printed address lets in once, with a strict cookie', async () => {
  const { host } = ours;
  const address = new URL(served.server.newAddress('/workbench.html'));
  const path = address.pathname + address.search;

  // A foreign name that points here must neither get in nor use the token up.
  expect((await ask(path, { host: 'elsewhere.test' })).status).toBe(403);
  // No cookie is sent: the token and the right Host are enough, once.
  const first = await ask(path, { host });
  expect(first.headers['set-cookie']).toEqual([
    `${served.server.access.cookie}; Path=/; HttpOnly; SameSite=Strict`,
  ]);
  expect(first.text).toContain('url=/workbench.html');
  // What people open themselves may redirect, which is faster.
  const typed = new URL(served.server.newAddress('/workbench.html'));
  // 'none' is what a browser sends for an address typed by hand, and it selects the 303 in
  // `moveOn`. The first token is spent by now, hence the new address.
  const redirect = await ask(typed.pathname + typed.search, { host, 'sec-fetch-site': 'none' });
  const location = `/workbench.html#${served.server.access.keys.key}`;
  expect(redirect).toMatchObject({ status: 303, headers: { location } });

  // The token is used up and no cookie comes along. With the cookie, the same address would lead
  // on to '/' instead.
  const second = await ask(path, { host });
  expect(second.status).toBe(403);
  expect(second.headers['set-cookie']).toBeUndefined();
  expect((await ask(`/host${address.search}`, { host, ...upgrade })).status).toBe(403);
});

test('an address that was ended lets nobody in', async () => {
  const { pathname, search } = new URL(served.server.newAddress());
  // The token was never used, so the 403 can only come from ending it.
  served.server.endAddresses();
  expect((await ask(pathname + search, { host: ours.host })).status).toBe(403);
});

// The headers are admitted ones, so a 404 comes from looking up the file and not from the access
// check. `ask` sends the paths as they stand, while a URL object would already resolve '%2e%2e' on
// this side.
test.each(['/..%2f..%2fetc%2fpasswd', '/%2e%2e/%2e%2e/etc/passwd', '/assets', '/%ff'])(
  'nothing but the page is served: %s',
  async (path) => {
    expect((await ask(path, ours)).status).toBe(404);
  },
);
