/*
 * Drives the HTTP client of createHttp over real sockets on this machine, so that what goes over
 * the wire is tested and not a mock. A fresh client and a fresh StandInServer stand ready before a
 * test; the server answers "hello" unless disturb gives a path some trouble. Requests mostly go
 * out through get, and the tests then compare what the server recorded with what the caller
 * received. Where the bytes of an answer matter, rawServer and getRaw take the server's place. A
 * response arrives with its head, so failures of the body show only once it is read.
 */
import { once } from 'node:events';
import { createServer } from 'node:net';
import type { AddressInfo, Socket } from 'node:net';
import { gzipSync } from 'node:zlib';
import { afterEach, beforeEach, describe, expect, onTestFinished, test, vi } from 'vitest';
import type { HostHttp, HttpRequest, HttpResponse } from '../../src/platform/host/http.ts';
import { dropBody, readText } from '../../src/platform/http/read_body.ts';
import { StandInServer } from '../../test/world/stand_in_server.ts';
import type { Running } from '../service.ts';
import { createHttp } from './http.ts';

/**
 * Roomy enough that none runs out by accident; a test about a limit shortens just that one.
 */
const limits = { connectMs: 2_000, headMs: 2_000, chunkMs: 2_000 };
/**
 * Three headers that must not reach a foreign host and one that may, in mixed case because the
 * filter must not depend on case.
 */
const secret = { authorization: 'Bearer abc', cookie: 'a=b', 'X-Api-Key': 'k', 'user-agent': 'tv' };

let http: Running<HostHttp>;
let server: StandInServer;

beforeEach(async () => {
  http = await createHttp();
  server = await StandInServer.start();
  // The pattern fits any target, since even an empty path is sent as "/".
  server.serve(/./, { body: 'hello' });
});

// One test closes the client itself, so close has to bear a second call here.
afterEach(async () => {
  await http.close();
  await server.close();
});

/**
 * Resolves with the head; the body is still to be read or dropped. What is in "more" comes last
 * and so replaces the common limits.
 */
function get(path: string, more: Partial<HttpRequest> = {}): Promise<HttpResponse> {
  return http.send({ url: server.origin + path, limits, ...more });
}

/**
 * The server learns of a closed connection a little later than the client, so its counts are asked
 * for repeatedly instead of once.
 */
async function until(isTrue: () => Promise<boolean>): Promise<void> {
  await expect.poll(isTrue, { interval: 5, timeout: 3_000 }).toBe(true);
}

/** A body that begins and never goes on. */
async function* stalling(): AsyncGenerator<Uint8Array> {
  // The first chunk lets the response begin; the promise below never settles, so only a closed
  // connection can end the body.
  yield Buffer.from('first');
  await new Promise(() => {});
}

/** A server that says only what the test has it say; answers where it is. */
async function rawServer(onRequest: (socket: Socket) => void): Promise<string> {
  const raw = createServer((socket) => {
    // Tests reset or drop these connections, and an "error" event without a listener would end the
    // process.
    socket.on('error', () => {});
    socket.once('data', () => onRequest(socket));
  }).listen(0, '127.0.0.1');
  // Port 0 lets the system choose a free one, which address() knows only after this event.
  await once(raw, 'listening');
  onTestFinished(() => void raw.close());
  return `127.0.0.1:${(raw.address() as AddressInfo).port}`;
}

async function getRaw(answer: string): Promise<HttpResponse> {
  // Latin-1 turns each character into one byte. Ending the socket also marks the end of a body
  // that names no length.
  const place = await rawServer((socket) => socket.end(answer, 'latin1'));
  return http.send({ url: `http://${place}/`, limits });
}

describe('addresses', () => {
  test.each([
    [
      '/a b/é|[x]/../%2e?q={"a":\'1\'}&b=a\\b#part',
      '/a%20b/%C3%A9|[x]/../%2e?q={"a":\'1\'}&b=a\\b',
    ],
    ['', '/'],
    ['?type=m3u&x=100%', '/?type=m3u&x=100%'],
    ['//live//user/pass/1.ts', '//live//user/pass/1.ts'],
  ])('%s is sent as typed where the protocol allows', async (typed, sent) => {
    // In the first case only the blank and "é" are encoded and "#part" is cut off; the dots,
    // "%2e", quotes and backslash stay as they are.
    await get(typed);
    expect(server.requests[0]?.target).toBe(sent);
  });

  test('a user and password in front become a login, unless the caller has one', async () => {
    // "p%40ss" has to be decoded to "p@ss" before it is packed into the login. The second request
    // spells its header with a capital, which must still count as the caller's own.
    const url = server.origin.replace('://', '://ann:p%40ss@');
    const { url: answered } = await http.send({ url, limits });
    await http.send({ url, limits, headers: { Authorization: 'own' } });
    const logins = server.requests.map((request) => request.headers.authorization);
    expect(logins).toEqual([`Basic ${btoa('ann:p@ss')}`, 'own']);
    // "ss" occurs in the encoded and in the decoded password, so neither form can slip through.
    expect(answered).not.toContain('ss');
  });

  // In order: a foreign scheme, no host, a password before an empty host, no scheme at all, and a
  // port above 65535.
  test.each(['ftp://host/x', 'http://', 'http://user:hidden@:80/', 'hidden', 'http://h:99999/'])(
    '%s is refused without being repeated',
    async (url) => {
      // The rejection is turned into a value because both its code and its text are examined.
      const error: unknown = await http.send({ url, limits }).catch((reason: unknown) => reason);
      expect(error).toMatchObject({ code: 'ADDRESS_REFUSED' });
      expect(String(error)).not.toContain('hidden');
    },
  );
});

describe('redirects', () => {
  test.each([
    ['../c d?x=1', '/c%20d?x=1'],
    ['?page=2', '/a/b?page=2'],
    ['/é', '/%C3%A9'],
    ['  next.m3u ', '/a/next.m3u'],
  ])('the sloppy location %j is followed', async (location, target) => {
    // Node writes a header character as one byte, so the UTF-8 bytes of "é" are passed as two
    // characters and the client has to join them again.
    const redirectTo = Buffer.from(location).toString('latin1');
    // "?page=2" leads back to the same path, which would redirect again without the limit of one
    // time.
    server.disturb('/a/b', { redirectTo, times: 1 });
    const response = await get('/a/b?old=1');
    // For "../c d?x=1" the base "/a/b?old=1" loses its query and last part, ".." removes "a", and
    // "/c%20d?x=1" is left.
    expect(server.requests[1]?.target).toBe(target);
    expect(response.url).toBe(server.origin + target);
  });

  // 303 turns PUT into GET too, 301 and 302 do so only with POST, and 307 keeps method and body.
  test.each([
    ['POST', 302, 'GET', ''],
    ['POST', 307, 'POST', 'text'],
    ['PUT', 303, 'GET', ''],
    ['PUT', 301, 'PUT', 'text'],
  ] as const)('%s after %i becomes %s', async (method, status, expected, body) => {
    server.disturb('/from', { answer: { status, headers: { location: '/to' } } });
    await get('/from', { method, body: 'text', headers: { 'Content-Type': 'text/plain' } });
    expect(server.requests[1]).toMatchObject({ method: expected, body: Buffer.from(body) });
    // The type describes the body, so it has to go when the body goes.
    expect(server.requests[1]?.headers['content-type']).toBe(body ? 'text/plain' : undefined);
  });

  // "/same" stays on one server, while "/other" leads to a second one; scheme, host and port are
  // compared, so a shared machine does not make them one owner.
  test('secrets stay with the host they were meant for', async () => {
    const other = await StandInServer.start();
    server.disturb('/same', { redirectTo: '/here' });
    server.disturb('/other', { redirectTo: `${other.origin}/there` });
    await get('/same', { headers: secret });
    await get('/other', { headers: secret });
    await other.close();
    expect(server.requestsTo('/here')[0]?.headers).toMatchObject({ authorization: 'Bearer abc' });
    const { headers } = other.requests[0]!;
    // This header proves that the others were left out on purpose and not lost together with all
    // the rest.
    expect(headers).toMatchObject({ 'user-agent': 'tv' });
    expect([headers.authorization, headers.cookie, headers['x-api-key']]).toEqual([
      undefined,
      undefined,
      undefined,
    ]);
  });

  test('an endless circle ends with the last redirect, and none may be followed at all', async () => {
    server.disturb('/round', { redirectTo: '/round' });
    expect(await get('/round')).toMatchObject({ status: 302 });
    // The first request and five followed redirects make six; the sixth answer is handed over as
    // it is.
    expect(server.requests).toHaveLength(6);
    expect(await get('/round', { maxRedirects: 0 })).toMatchObject({ status: 302 });
    // With none allowed, just one request is added to the six.
    expect(server.requests).toHaveLength(7);
  });
});

describe('bodies', () => {
  // "héllo " has six characters but seven bytes, so the text read later must be 300,000 characters
  // long and not 350,000.
  const packed = {
    headers: { 'content-encoding': 'gzip' },
    body: gzipSync('héllo '.repeat(50_000)),
  };

  test('gzip is unpacked only when asked for', async () => {
    server.disturb('/packed', { answer: packed });
    const unpacked = await get('/packed', { gzip: true });
    expect(unpacked.headers).not.toHaveProperty('content-encoding');
    expect(await readText(unpacked)).toHaveLength(300_000);
    // The server packs its answer whether asked or not, so this body must come through still
    // packed, with its header.
    const asSent = await get('/packed');
    expect(asSent.headers).toMatchObject({ 'content-encoding': 'gzip' });
    await dropBody(asSent);
    expect(server.requests.map((request) => request.headers['accept-encoding'])).toEqual([
      'gzip',
      undefined,
    ]);
  });

  test('one that gives way comes also while something lacks data all the time', async () => {
    // Something that lacks data without end must slow such a request but never starve it: all 2000
    // times 8 characters have to arrive.
    const patient = await createHttp({ lacksData: async () => true });
    // afterEach closes only the shared client.
    onTestFinished(() => patient.close());
    server.disturb('/list', { answer: { body: 'channel '.repeat(2000) } });
    const { body } = await patient.send({ url: `${server.origin}/list`, limits, givesWay: true });
    expect(await readText({ body })).toHaveLength(16_000);
  });

  test('a gzip body that ends early is an error, one without content is empty', async () => {
    // The first 200 bytes lack the end of the packed data, which must not pass for a short but
    // complete text.
    server.disturb('/packed', { answer: { ...packed, body: packed.body.subarray(0, 200) } });
    await expect(readText(await get('/packed', { gzip: true }))).rejects.toThrow('end of file');
    // An answer to HEAD names gzip but carries no bytes, and unpacking nothing must give an empty
    // text instead of the error above.
    const head = await get('/packed', { gzip: true, method: 'HEAD' });
    expect(await readText(head)).toBe('');
  });

  test('it is read with a buffer of the reader, and stays whole', async () => {
    // The pattern has 13 letters and 50,000 is no multiple of 13, so full pieces that are lost or
    // swapped would show in the comparison.
    const content = Buffer.alloc(3_000_000, 'abcdefghijklm');
    server.disturb('/big', { answer: { body: content } });
    const reader = (await get('/big')).body.getReader({ mode: 'byob' });
    const parts: Uint8Array[] = [];
    for (;;) {
      // A new array is needed for every read, because reading hands its memory over to the stream
      // and leaves the old one unusable.
      const { done, value } = await reader.read(new Uint8Array(50_000));
      if (done) break;
      parts.push(value);
    }
    expect(Buffer.concat(parts).equals(content)).toBe(true);
  });

  test('nothing is taken from the network before it is wanted', async () => {
    let produced = 0;
    async function* endless(): AsyncGenerator<Uint8Array> {
      // Counts the megabytes that the server was able to pass on; it grows only when the next one
      // is asked for.
      for (; ; produced++) yield new Uint8Array(1_000_000);
    }
    server.disturb('/endless', { answer: { body: endless() } });
    const response = await get('/endless');
    // Another request has to get through while the first body lies unread.
    await get('/meanwhile').then(readText);
    await new Promise((resolve) => setTimeout(resolve, 200));
    // Buffers on both sides may fill up, hence some megabytes are allowed; without a brake the
    // count would go on rising.
    expect(produced).toBeLessThan(30);
    await dropBody(response);
  });

  // "é" is two bytes long, so a length counted in characters would cut the body in half. DELETE is
  // among them because Node does not add a length for it by itself.
  test.each(['DELETE', 'POST', 'PATCH', 'PUT'] as const)('%s carries a body', async (method) => {
    await get('/x', { method, body: 'é', headers: { 'x-name': 'é' } });
    expect(server.requests[0]).toMatchObject({ method, body: Buffer.from('é') });
    // Node shows the two bytes of the header as two characters; they are put together again before
    // comparing.
    expect(Buffer.from(String(server.requests[0]?.headers['x-name']), 'latin1').toString()).toBe(
      'é',
    );
  });
});

describe('limits and endings', () => {
  test('a head that never comes ends the wait', async () => {
    // Far longer than the limit, so that only the limit can end the wait.
    server.disturb('/silent', { delayMs: 60_000 });
    const wait = get('/silent', { limits: { ...limits, headMs: 50 } });
    await expect(wait).rejects.toMatchObject({ name: 'TimeoutError' });
  });

  test('so does a server that never finishes connecting', async () => {
    // It takes the connection and then says nothing to the greeting.
    const url = `https://${await rawServer(() => {})}/`;
    const wait = http.send({ url, limits: { ...limits, connectMs: 50 } });
    await expect(wait).rejects.toMatchObject({ name: 'TimeoutError' });
  });

  // The first limit runs between two chunks, the second over the request from its start; the head
  // arrives in time for both.
  test.each([
    ['the next chunk', { ...limits, chunkMs: 50 }],
    ['the whole', { ...limits, totalMs: 100 }],
  ])('the limit for %s ends a body that stalls', async (_name, own) => {
    server.disturb('/stalls', { answer: { body: stalling() } });
    const response = await get('/stalls', { limits: own });
    await expect(readText(response)).rejects.toMatchObject({ name: 'TimeoutError' });
    // An error for the reader is not enough: the stalled connection must be gone as well.
    await until(async () => (await server.connections()) === 0);
  });

  // The pause of 120 ms is more than twice the chunk limit, but it is the reader who waits. The
  // body is large so that the first read does not take all of it.
  test('a slow reader is no slow server', async () => {
    server.disturb('/slow', { answer: { body: Buffer.alloc(2_000_000) } });
    const response = await get('/slow', { limits: { ...limits, chunkMs: 50 } });
    const reader = response.body.getReader();
    await reader.read();
    await new Promise((resolve) => setTimeout(resolve, 120));
    await expect(reader.read()).resolves.toMatchObject({ done: false });
    await reader.cancel();
  });

  test.each([
    [10, false],
    [10_000, true],
  ])('%i bytes every 20 s come to their end: %s', async (bytes, isRead) => {
    async function* trickling(): AsyncGenerator<Uint8Array> {
      for (let count = 0; count < 8; count++) {
        yield Buffer.alloc(bytes);
        // A turn of the event loop between chunks keeps them from being sent as one.
        await new Promise(setImmediate);
      }
    }
    let now = 0;
    // Every look at the clock moves it on by 20 s, so a long transfer passes in an instant. Timers
    // still run in real time, which leaves the chunk limit out of play.
    const clock = vi.spyOn(performance, 'now').mockImplementation(() => (now += 20_000));
    // The spy sits on a global object and would otherwise distort later tests.
    onTestFinished(() => clock.mockRestore());
    server.disturb('/trickles', { answer: { body: trickling() } });
    const reading = readText(await get('/trickles'));
    if (isRead) expect(await reading).toHaveLength(8 * bytes);
    else await expect(reading).rejects.toMatchObject({ name: 'TimeoutError' });
  });

  test.each(['head', 'body'])('aborting during the %s closes the connection', async (moment) => {
    const controller = new AbortController();
    const trouble = moment === 'head' ? { delayMs: 60_000 } : { answer: { body: stalling() } };
    server.disturb('/x', trouble);
    // Joining both steps into one promise lets the same check cover an abort before and after the
    // head.
    const reading = http
      .send({ url: `${server.origin}/x`, limits }, controller.signal)
      .then(readText);
    // Aborting earlier could hit a request that has not reached the server, and then no closing
    // would be tested.
    await until(async () => server.requests.length === 1);
    controller.abort();
    await expect(reading).rejects.toMatchObject({ name: 'AbortError' });
    await until(async () => (await server.connections()) === 0);
  });

  test('a body that is dropped or a host that ends closes the connection', async () => {
    server.disturb('/x', { answer: { body: stalling() } });
    // The rest of this body never comes, so its connection cannot be kept for another request.
    await dropBody(await get('/x'));
    await until(async () => (await server.connections()) === 0);
    const response = await get('/x');
    await http.close();
    // Closing the client under an open body must fail the reader, or the part received would pass
    // for the whole.
    await expect(readText(response)).rejects.toThrow();
  });

  test('connections are kept for the next request, or closed where the caller wants', async () => {
    await readText(await get('/1'));
    expect(await server.connections()).toBe(1);
    await readText(await get('/2'));
    expect(await server.connections()).toBe(1);
    // A second connection is opened beside the kept one and closed after its body, which brings
    // the count back to one.
    await readText(await get('/3', { ownConnection: true }));
    await until(async () => (await server.connections()) === 1);
  });

  test('a kept connection that the server has closed costs no request', async () => {
    await readText(await get('/1'));
    // Only the first try fails. The repeated request finds the normal answer, so the caller
    // notices nothing.
    server.disturb('/2', { hangUp: true, times: 1 });
    expect(await readText(await get('/2'))).toBe('hello');
  });
});

describe('failures', () => {
  // Nothing normally listens on port 1. The name has 64 letters in one label, where DNS allows 63.
  test.each([
    ['http://127.0.0.1:1/', 'ECONNREFUSED'],
    // A name too long for any name server: what one answers depends on the machine.
    [`http://${'x'.repeat(64)}/`, 'ENOTFOUND'],
  ])('%s fails with %s', async (url, code) => {
    await expect(http.send({ url, limits })).rejects.toMatchObject({ code });
  });

  test('a server that hangs up or breaks off is told from one that answers', async () => {
    server.disturb('/gone', { hangUp: true });
    await expect(get('/gone')).rejects.toMatchObject({ code: 'ECONNRESET' });
    // The head still arrives, so get succeeds and the break shows only while reading.
    server.disturb('/half', { breakOffAfter: 2 });
    await expect(readText(await get('/half'))).rejects.toMatchObject({ code: 'ECONNRESET' });
  });

  test('a server without encryption fails with a TLS code', async () => {
    const url = server.origin.replace('http:', 'https:');
    // The code for a greeting answered without TLS comes in more than one form, so either is
    // accepted.
    await expect(http.send({ url, limits })).rejects.toMatchObject({ code: /SSL|EPROTO/ });
  });

  // Node reports status 101 as an upgrade and not as a response, so the caller needs an error of
  // its own.
  test('a server that wants another protocol gives no answer', async () => {
    const answer = 'HTTP/1.1 101 Switching Protocols\r\nUpgrade: x\r\nConnection: Upgrade\r\n\r\n';
    await expect(getRaw(answer)).rejects.toThrow('no answer');
  });

  // In the third case the chunks must win: they hold five bytes, and a reader going by the length
  // would miss four.
  test.each([
    ['no length', 'HTTP/1.1 200 OK\r\n\r\nhello'],
    ['a control character in a header', 'HTTP/1.1 200 OK\r\nX-Name: a\x01b\r\n\r\nhello'],
    [
      'length and chunks at once',
      'HTTP/1.1 200 OK\r\nContent-Length: 9\r\nTransfer-Encoding: chunked\r\n\r\n5\r\nhello\r\n0\r\n\r\n',
    ],
    ['bare line feeds', 'HTTP/1.1 200 OK\nX-A: b\n\nhello'],
  ])('an answer with %s is read', async (_name, answer) => {
    expect(await readText(await getRaw(answer))).toBe('hello');
  });

  // Without a length, an orderly close is the end of the body. A reset must be told from it, or
  // "hel" would be taken for the full text.
  test('a connection that breaks is not the end of a body without a length', async () => {
    let connection: Socket | undefined;
    const place = await rawServer((socket) => {
      connection = socket;
      socket.write('HTTP/1.0 200 OK\r\n\r\nhel');
    });
    // Once the head is here, the callback above has run and the socket is set.
    const answer = await http.send({ url: `http://${place}/`, limits });
    connection?.resetAndDestroy();
    await expect(readText(answer)).rejects.toMatchObject({ code: 'ECONNRESET' });
  });
});
