import { readFile, readdir, rm } from 'node:fs/promises';
import { request as send } from 'node:http';
import { join } from 'node:path';
import { text } from 'node:stream/consumers';
import { afterEach, beforeEach, expect, test } from 'vitest';
import type { HostHttp } from '../../src/platform/host/http.ts';
import type { HostImages, ImageRequest } from '../../src/platform/host/images.ts';
import { imageAddress } from '../../src/platform/host/images.ts';
import { temporaryFolder } from '../../test/temporary_folder.ts';
import type { Answer } from '../../test/world/stand_in_server.ts';
import { StandInServer } from '../../test/world/stand_in_server.ts';
import { createHttp } from '../http/http.ts';
import { PageAccess } from '../server/page_access.ts';
import type { Running } from '../service.ts';
import { downloadImage } from './download_image.ts';
import { withFilmPicturesFrom } from './film_pictures.ts';
import type { ImageCacheOptions } from './image_cache.ts';
import { createImages } from './images.ts';

const PNG = Buffer.from('\x89PNG\r\n\x1a\n and the rest', 'latin1');
/**
 * Only the head of a PNG, which is enough to state its size: 20,000 × 20,000 are 400 million
 * pixels.
 */
const HUGE_PNG = Buffer.from('iVBORw0KGgoAAAANSUhEUgAATiAAAE4g', 'base64');
/**
 * Has a declaration, a comment and a DOCTYPE with a bracketed part before `<svg`, so that the type
 * is found only if all of them are passed over.
 */
const SVG = '<?xml version="1.0"?>\n<!-- a --><!DOCTYPE svg [<!ENTITY a "b">]>\n<svg xmlns="x"/>';
const DAY_MS = 24 * 60 * 60 * 1000;

const access = PageAccess.forPage(4000);
let folder: string;
let http: Running<HostHttp>;
let server: StandInServer;
let images: Running<HostImages>;
/**
 * The clock that the service is given. It isn't set back between tests, which does no harm because
 * each has a folder of its own.
 */
let now = 0;

beforeEach(async () => {
  folder = await temporaryFolder();
  http = await createHttp();
  server = await StandInServer.start();
  // The wrong content type is deliberate: where a test sees `image/png`, it was worked out from
  // the bytes.
  server.serve(/./, { body: PNG, headers: { 'content-type': 'text/html' } });
  await start();
});

afterEach(async () => {
  await images.close();
  await http.close();
  await server.close();
});

async function start(options?: ImageCacheOptions): Promise<void> {
  images = await createImages(join(folder, 'images'), http, access, { now: () => now, ...options });
}

async function restart(options?: ImageCacheOptions): Promise<void> {
  await images.close();
  await start(options);
}

interface Shown {
  readonly status?: number;
  readonly headers: Record<string, unknown>;
  readonly body: string;
}

/** What an `<img>` of our page gets. */
async function show(path: string, more: Partial<ImageRequest> = {}, headers = {}): Promise<Shown> {
  const address = imageAddress(await images.origin(), { url: server.origin + path, ...more });
  return new Promise((resolve, reject) => {
    // Spread last, so that a test can replace the cookie or the origin with one that must be
    // refused.
    const own = { cookie: access.cookie, origin: access.pageOrigin, ...headers };
    send(address, { headers: own, agent: false }, (response) => {
      text(response).then(
        (body) => resolve({ status: response.statusCode, headers: response.headers, body }),
        reject,
      );
    })
      .on('error', reject)
      .end();
  });
}

test('a picture is fetched once with its own headers, also across restarts', async () => {
  const headers = { referer: 'http://panel/', 'user-agent': 'télé' };
  // Both ask at the same moment and only one brings headers, yet a single request may reach the
  // server. It carries the headers of the first.
  const [first] = await Promise.all([show('/a b.png', { headers }), show('/a b.png')]);
  expect(first).toMatchObject({ status: 200, headers: { 'content-type': 'image/png' } });
  await restart();
  expect(await show('/a b.png')).toMatchObject({ status: 200 });
  expect(server.requests).toHaveLength(1);
  expect(server.requests[0]?.headers).toMatchObject({ referer: 'http://panel/' });
});

test('only our page is served, and it may read what it gets', async () => {
  const { headers } = await show('/a.png');
  expect(headers).toMatchObject({ 'access-control-allow-origin': access.pageOrigin });
  expect(await show('/a.png', {}, { cookie: '' })).toMatchObject({ status: 403 });
  expect(await show('/a.png', {}, { origin: 'http://evil.example' })).toMatchObject({
    status: 403,
  });
});

test('an SVG can run nothing', async () => {
  // Without `times`, the SVG stands in for every request to this path.
  server.disturb('/a.svg', { answer: { body: SVG } });
  const { headers, body } = await show('/a.svg');
  expect(headers).toMatchObject({
    'content-type': 'image/svg+xml',
    'x-content-type-options': 'nosniff',
  });
  expect(headers['content-security-policy']).toMatch(/default-src 'none'.*sandbox/);
  expect(body).toBe(SVG);
});

// Some cases come close to passing. The 404 has a real PNG as its body, 600 comments of 7
// characters make 4200 and so fill the 4096 bytes searched for `<svg`, and the 12 bytes of the
// half picture contain the whole PNG signature, so its type alone would not give it away.
test.each<[string, Answer & { breakOffAfter?: number }]>([
  ['an error', { status: 404, body: PNG }],
  ['a page', { body: '<html><svg></svg></html>' }],
  ['nothing', { body: '' }],
  ['many comments', { body: '<!---->'.repeat(600) }],
  ['a picture of 20,000 × 20,000 pixels', { body: HUGE_PNG }],
  ['half a picture', { body: PNG, breakOffAfter: 12 }],
])('%s in place of a picture fails and is asked for again', async (_name, answer) => {
  // With `times: 1` only the first request is spoilt. The second gets the usual PNG, which proves
  // that the failure was not kept.
  server.disturb('/a.png', { answer, breakOffAfter: answer.breakOffAfter, times: 1 });
  const failed = await show('/a.png');
  expect(failed).toMatchObject({ status: 502, headers: { 'cache-control': 'no-store' } });
  expect(await show('/a.png')).toMatchObject({ status: 200 });
});

test('pictures of films come from the server that the start names, and no others', async () => {
  const fromHere = withFilmPicturesFrom(server.origin, http);
  const get = (url: string) =>
    downloadImage(fromHere, { url }, new AbortController().signal).then(String);
  expect(await get('https://image.tmdb.org/t/p/w342/a.jpg')).toBe(String(PNG));
  expect(server.requests.map(({ path }) => path)).toEqual(['/t/p/w342/a.jpg']);
  const other = get('http://127.0.0.1:1/?from=https://image.tmdb.org/');
  await expect(other).rejects.toMatchObject({ code: 'ECONNREFUSED' });
});

test('old pictures are fetched again, and the least used make room', async () => {
  await restart({ maxEntries: 2 });
  // Last uses are 3000 for `/1`, 2000 for `/2` and 4000 for `/3`, so with room for two, `/2` has
  // to go. Ordered by the time of fetching, `/1` would go instead, and the next check would count
  // two requests for it.
  for (const path of ['/1', '/2', '/1', '/3']) {
    now += 1000;
    await show(path);
  }
  expect(await readdir(join(folder, 'images'))).toHaveLength(2);
  await show('/1');
  expect(server.requestsTo('/1')).toHaveLength(1);
  now += 61 * DAY_MS;
  await show('/1');
  expect(server.requestsTo('/1')).toHaveLength(2);
});

test('a damaged index or an emptied folder costs downloads only, and no address is stored', async () => {
  await show('/get.php?password=hidden');
  // Changes to the index may wait 30 seconds for their write, so the file is read only after
  // closing.
  await images.close();
  const index = join(folder, 'images.json');
  expect(await readFile(index, 'utf8')).not.toContain('hidden');
  await rm(index);
  await start();
  // With its index gone, nothing tells what the stored file is, so the start has removed it.
  expect(await readdir(join(folder, 'images'))).toEqual([]);
  expect(await show('/get.php?password=hidden')).toMatchObject({ status: 200 });
  // Now the reverse: the running service still has the picture in its index, but the file is gone.
  await rm(join(folder, 'images'), { recursive: true });
  expect(await show('/get.php?password=hidden')).toMatchObject({ status: 200 });
});

test('a few load at a time, and those nobody waits for give up their place', async () => {
  await restart({ maxDownloads: 2 });
  server.disturb(/slow/, { delayMs: 60_000 });
  const origin = await images.origin();
  const leaving = ['/slow1', '/slow2', '/slow3'].map((path) => {
    const address = imageAddress(origin, { url: server.origin + path });
    const headers = { cookie: access.cookie, origin: access.pageOrigin };
    // Destroying a request before its response emits an error, which would fail the run if nobody
    // listened.
    return send(address, { headers, agent: false })
      .on('error', () => {})
      .end();
  });
  // Two downloads must have reached the server before anyone leaves, or no place would be taken.
  await expect.poll(() => server.requests.length).toBe(2);
  const wanted = show('/wanted.png');
  for (const request of leaving) request.destroy();
  // The slow answers take 60 seconds, so this one comes in time only if the requests that left
  // gave up their places.
  expect(await wanted).toMatchObject({ status: 200 });
  // Two slow ones and the wanted one. The third slow one left while waiting for its turn and never
  // reached the server.
  expect(server.requests).toHaveLength(3);
});
