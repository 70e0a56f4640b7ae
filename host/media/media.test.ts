import { spawn } from 'node:child_process';
import { once } from 'node:events';
import { readFileSync } from 'node:fs';
import { get, type IncomingMessage } from 'node:http';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import type { HostMedia, MediaEvent } from '../../src/platform/host/media.ts';
import { pictureStreamAddress, type PictureFit } from '../../src/platform/host/picture_stream.ts';
import { endlessStream } from '../../test/world/media/endless_stream.ts';
import { StandInServer, type Answer } from '../../test/world/stand_in_server.ts';
import { builtProgram } from '../built_program.ts';
import { HostEventHub } from '../host_event_hub.ts';
import { PageAccess } from '../server/page_access.ts';
import type { Running } from '../service.ts';
import { createMedia } from './media.ts';
import { DEINTERLACING } from './picture_filters.ts';
import { firstPicture } from './testing/first_picture.ts';

const FILM = 'test/world/media/files/film.mkv';
/**
 * A poll runs every 20 ms and fails with its last error after 10 s.
 */
const PATIENCE = { timeout: 10_000, interval: 20 };
const LONG_PATIENCE = { timeout: 30_000, interval: 100 };

/**
 * The engine gets the keys of this same object, so headers made from it are the ones that its
 * picture server accepts.
 */
const access = PageAccess.forPage(4000);
const ours = { cookie: access.cookie, origin: access.pageOrigin };

let media: Running<HostMedia>;
let player: number;
let events: MediaEvent[];

beforeEach(async () => {
  const hub = new HostEventHub();
  events = [];
  // Listening starts before there is a player, so none of its news is missed.
  hub.listen('media', (event) => events.push(event));
  media = await createMedia(hub, access);
  player = await media.create();
});

afterEach(() => media.close());

/**
 * Resolves once the headers are there and leaves the body unread, as a stream of pictures need not
 * end. If the connection fails, once rejects, so the test fails at once.
 */
async function ask(address: string, headers: Record<string, string>): Promise<IncomingMessage> {
  const [response] = (await once(get(address, { headers }), 'response')) as [IncomingMessage];
  return response;
}

// At a width of 390 a 16:9 picture would be 219.375 lines high, hence 219 for "contain". The other
// two fill the whole square.
test.each<[PictureFit, number, number]>([
  // No whole size has the film's shape here, and yet there is no bar.
  ['contain', 390, 219],
  ['cover', 390, 390],
  ['fill', 390, 390],
])('a paused film has its picture, fitted as asked: %s', async (fit, width, height) => {
  await media.open(player, { number: 7, url: FILM, paused: true });
  await vi.waitFor(() => {
    // The clock of a paused film stands still, so the end of seeking is the sign to wait for here.
    const isShown = events.some(
      ({ news }) => news.kind === 'property' && news.name === 'seeking' && news.value === false,
    );
    expect(isShown).toBe(true);
  }, PATIENCE);
  const address = pictureStreamAddress(await media.pictures(player), {
    width: 390,
    height: 390,
    fit,
  });
  const { head, pixels } = await firstPicture(await ask(address, ours));
  expect(head).toMatchObject({ width, height, opening: 7 });
  // The dark corner and the bright one of the film's first picture.
  expect([...pixels.subarray(0, 3)].every((colour) => colour < 120)).toBe(true);
  // Rules out a picture of one flat colour.
  expect(new Set(pixels).size).toBeGreaterThan(20);
  // A pixel takes four bytes. For 390 × 219 the last one is number 85409 and starts at byte
  // 341636.
  expect(pixels[(width * height - 1) * 4]).toBeGreaterThan(120);
});

/**
 * Read while the tests are being collected, because the table below needs the content and its
 * length before any hook runs.
 */
const film = readFileSync(FILM);

// The second answer claims 10^15 bytes, more than a disk has room for. The third comes from a
// generator and so without a size, and the player moves a film to disk only after it hears one.
test.each<[string, Answer, string]>([
  ['on the disk, where it has room', { body: film }, 'yes'],
  [
    'in memory when it has none',
    {
      status: 206,
      headers: { 'content-range': `bytes 0-${film.length - 1}/1000000000000000` },
      body: film,
    },
    'no',
  ],
  ['in memory when its size is unknown', { body: inOnePart(film) }, 'no'],
])('a film is kept %s', async (_name, answer, isOnDisk) => {
  const server = await StandInServer.start();
  onTestFinished(() => server.close());
  server.serve('/film.mkv', answer);
  // This is only a permission: the player first opens with "no" and sets "yes" once the size is
  // known and there is room.
  const options = { 'cache-on-disk': 'yes' };
  await media.open(player, { number: 1, url: `${server.origin}/film.mkv`, options });
  await vi.waitFor(async () => {
    // As "no" is also the value at the start, it is read only once the film plays. Until there is
    // a time, Number gives NaN and the poll goes on.
    expect(Number(await media.getProperty(player, 'time-pos'))).toBeGreaterThan(0.5);
  }, PATIENCE);
  expect(await media.getProperty(player, 'cache-on-disk')).toBe(isOnDisk);
});

test('a film lacks data until it is loaded or closed', async () => {
  const server = await StandInServer.start();
  onTestFinished(() => server.close());
  const becomes = (lacksData: boolean) =>
    vi.waitFor(async () => expect(await media.lacksData()).toBe(lacksData), PATIENCE);
  // The server holds its answer back until the returned function is called. This resolves only
  // when the lack has been seen, so a later false is a real change.
  const openSlowly = async (number: number): Promise<() => void> => {
    const goOn = server.serve('/film.mkv', { body: film }).hold('/film.mkv');
    await media.open(player, { number, url: `${server.origin}/film.mkv`, paused: true });
    await becomes(true);
    return goOn;
  };
  expect(await media.lacksData()).toBe(false);
  const goOn = await openSlowly(1);
  goOn();
  await becomes(false);

  // This film is never let go, so only the restart can end the lack. It is asked about without
  // polling: it must be gone when restart resolves.
  await openSlowly(2);
  await media.restart(player);
  expect(await media.lacksData()).toBe(false);
});

/**
 * The same bytes as the Buffer, but a generator can't tell their length in advance.
 */
async function* inOnePart(content: Buffer): AsyncGenerator<Buffer> {
  yield content;
}

// The last column is text to be found in the first event that ends the playback. Nothing is served
// under "gone". In the third case something has played before the last server fails, so the code
// is BROKEN_OFF instead of OPEN_FAILED.
test.each([
  ['servers plays from the next one when the first is gone', ['gone', 'sound'], 'eof-reached'],
  ['servers fails when the last one refuses it', ['gone', 'refused'], 'HTTP error 403'],
  ['servers breaks off when one ends and the last is gone', ['sound', 'gone'], 'BROKEN_OFF'],
  // The engine itself would ask for all the others, and a film has hundreds.
  ['parts fails with the first that is gone', ['gone', 'sound'], 'OPEN_FAILED'],
])('a list of %s', async (what, names, end) => {
  const server = await StandInServer.start();
  onTestFinished(() => server.close());
  const entries = names.map((name, index) => `File${index + 1}=${server.origin}/${name}`);
  server
    .serve('/list.pls', { body: ['[playlist]', ...entries].join('\n') })
    .serve('/sound', { body: readFileSync('test/world/media/files/hls_0.mpegts') })
    .serve('/refused', { status: 403 });
  // The title decides: change its first word and the case tests something else.
  const mayListServers = what.startsWith('servers');
  await media.open(player, { number: 1, url: `${server.origin}/list.pls`, mayListServers });
  // Before such an event find gives undefined, the assertion throws and the poll goes on.
  const isEnd = ({ news }: MediaEvent): boolean =>
    news.kind === 'failed' ||
    (news.kind === 'property' && news.name === 'eof-reached' && news.value === true);
  await vi.waitFor(() => {
    expect(JSON.stringify(events.find(isEnd))).toContain(end);
  }, PATIENCE);
});

test.runIf(process.platform === 'linux')('JACK, which may hang, is never asked', async () => {
  const drivers = (await media.getProperty(player, 'ao'))?.split(',');
  expect(drivers).toContain('alsa');
  expect(drivers).not.toContain('jack');
  // After a last comma libmpv tries all others, too.
  expect(drivers).not.toContain('');
});

test('grey stays grey in an HDR film', async () => {
  await media.open(player, { number: 1, url: 'host/media/testing/grey_hdr.mkv' });
  const view = { width: 64, height: 36, fit: 'contain' } as const;
  const address = pictureStreamAddress(await media.pictures(player), view);
  // The engine learns from the first picture what the film is. Without tone mapping it stays 230.
  await vi.waitFor(async () => {
    const { pixels } = await firstPicture(await ask(address, ours));
    // Each colour has to lie between 117 and 139; 230 would be off by 102.
    for (const colour of pixels.subarray(0, 3)) expect(Math.abs(colour - 128)).toBeLessThan(12);
  }, PATIENCE);
});

test('what moves has no combs in interlaced television', async () => {
  // Keeps pictures coming for as long as the test polls.
  const options = { 'loop-file': 'inf' };
  await media.open(player, { number: 1, url: 'test/world/media/files/interlaced.mpegts', options });
  const view = { width: 320, height: 192, fit: 'contain' } as const;
  const address = pictureStreamAddress(await media.pictures(player), view);
  await vi.waitFor(async () => {
    const { pixels } = await firstPicture(await ask(address, ours));
    const line = (y: number) => pixels.subarray(4 * view.width * y, 4 * view.width * (y + 1));
    // The bar stands upright, so all lines are alike.
    expect(Math.max(...line(96))).toBeGreaterThan(200);
    // Neighbouring lines belong to different fields, so a comb would show here. The check before
    // it makes sure that the bar is on the line, as two dark lines would be alike anyway.
    expect(differenceOf(line(96), line(97))).toBeLessThan(8);
  }, PATIENCE);
});

test('television that is too heavy without combs has them from then on', async () => {
  const server = await StandInServer.start();
  onTestFinished(() => server.close());
  const television = readFileSync('test/world/media/files/interlaced.mpegts');
  // A function, since a stream can be read only once and this address is opened twice.
  server.serve('/live.ts', () => ({ body: endlessStream(television, 2) }));
  const url = `${server.origin}/live.ts`;
  // Only with sound can a picture be late. The second filter makes it so, whatever the machine.
  const vf = `${DEINTERLACING},realtime=speed=0.8`;
  await media.open(player, { number: 1, url, options: { vf, 'audio-files': FILM } });
  await vi.waitFor(async () => {
    // The list began with the deinterlacing filter; now that has gone and the other one leads.
    expect(await media.getProperty(player, 'vf')).toMatch(/^realtime/);
  }, LONG_PATIENCE);
  // Two more seconds must play, so taking the filter out has not stopped the film.
  const end = Number(await media.getProperty(player, 'time-pos')) + 2;
  await vi.waitFor(async () => {
    expect(Number(await media.getProperty(player, 'time-pos'))).toBeGreaterThan(end);
  }, PATIENCE);
  // Without a vf of its own this opening gets the one that the player keeps from film to film, by
  // now an empty one.
  await media.open(player, { number: 2, url });
  await vi.waitFor(async () => {
    expect(Number(await media.getProperty(player, 'time-pos'))).toBeGreaterThan(0);
  }, PATIENCE);
  expect(await media.getProperty(player, 'vf')).toBe('');
});

// The last column says whether the first pixel, top left, or the last, bottom right, is white. A
// quarter turn clockwise brings the white left side to the top; 180° brings it to the right and
// 270° to the bottom.
test.each([
  [90, 36, 64, 'first'],
  [180, 64, 36, 'last'],
  [270, 36, 64, 'last'],
])('a film that a phone marked with %i° stands upright', async (angle, width, height, white) => {
  await media.open(player, { number: 1, url: `test/world/media/files/phone_${angle}.mp4` });
  const view = { width: 64, height: 64, fit: 'contain' } as const;
  const address = pictureStreamAddress(await media.pictures(player), view);
  await vi.waitFor(async () => {
    const { head, pixels } = await firstPicture(await ask(address, ours));
    expect(head).toMatchObject({ width, height });
    // Lying, it's white on the left and black on the right.
    const [first, last] = [pixels[0]! > 240, pixels[4 * (width * height - 1)]! > 240];
    expect({ first, last }).toEqual({ first: white === 'first', last: white === 'last' });
  }, PATIENCE);
});

test('10-bit pictures of a graphics card are not converted for a filter that they never need', async () => {
  // Cuts the file into raw pictures of 64 × 36 × 1.5 samples of two bytes, 6912 bytes each.
  const options = {
    demuxer: 'rawvideo',
    'demuxer-rawvideo-w': '64',
    'demuxer-rawvideo-h': '36',
    'demuxer-rawvideo-mp-format': 'p010',
    'loop-file': 'inf',
  };
  // Any bytes are pictures.
  await media.open(player, { number: 1, url: FILM, options });
  await vi.waitFor(async () => {
    expect(await media.getProperty(player, 'vf')).toBe('');
  }, PATIENCE);
});

test('of teletext only the subtitles cover the picture', async () => {
  const options = { sid: '1', 'loop-file': 'inf' };
  await media.open(player, { number: 1, url: 'test/world/media/files/teletext.mpegts', options });
  const view = { width: 320, height: 180, fit: 'contain' } as const;
  const address = pictureStreamAddress(await media.pictures(player), view);
  await vi.waitFor(async () => {
    const { pixels } = await firstPicture(await ask(address, ours));
    const brightRows = new Set<number>();
    for (let at = 0; at < pixels.length; at += 4) {
      // Byte 153600 belongs to pixel 38400, which lies in row 120.
      if (pixels[at]! > 200) brightRows.add(Math.floor(at / 4 / view.width));
    }
    // Needed because the minimum of no rows is Infinity, which would pass the next check.
    expect(brightRows.size).toBeGreaterThan(0);
    expect(Math.min(...brightRows)).toBeGreaterThan(view.height / 2);
  }, PATIENCE);
});

// No film is opened: the refusal must not depend on one. Node sends a given host header as it is,
// while the connection still goes to the real address.
test.each([
  ['no cookie', { origin: access.pageOrigin }],
  ['another cookie', { ...ours, cookie: 'orvy_4000=guessed' }],
  ['a foreign origin', { ...ours, origin: 'http://127.0.0.1:4001' }],
  ['a foreign host', { ...ours, host: 'orvy.example' }],
])('pictures are refused to a request with %s', async (_name, headers) => {
  const address = await media.pictures(player);
  const view = { width: 320, height: 180, fit: 'contain' } as const;
  const { statusCode } = await ask(pictureStreamAddress(address, view), headers);
  expect(statusCode).toBe(403);
});

test('a request that makes no sense ends no player', async () => {
  const { origin } = new URL(await media.pictures(player));
  // As a relative address "//" makes new URL throw, and an uncaught error would end the engine
  // together with its player.
  expect((await ask(`${origin}//`, {})).statusCode).toBe(403);
  expect(await media.getProperty(player, 'idle-active')).toBe('yes');
});

test('an engine ends with its host, even when that is killed', async () => {
  // Calls start by hand in the message form of birpc, without keys and so without a picture
  // server. The process number is printed after the engine's first message, when its code is
  // surely running.
  const program = `
    const { fork } = require('node:child_process');
    const engine = fork(${JSON.stringify(builtProgram('media_engine'))}, { serialization: 'advanced' });
    engine.once('message', () => console.log(engine.pid));
    engine.send({ t: 'q', i: '1', m: 'start', a: [{ temporaryFolder: '' }] });`;
  const host = spawn(process.execPath, ['-e', program], { stdio: ['ignore', 'pipe', 'ignore'] });
  const [line] = (await once(host.stdout, 'data')) as [Buffer];
  const engine = Number(line.toString());
  expect(isRunning(engine)).toBe(true);
  // Leaves the host no chance to tidy up. The engine notices only that its channel has closed.
  host.kill('SIGKILL');
  await vi.waitFor(() => expect(isRunning(engine)).toBe(false), PATIENCE);
});

/** Of the two most different bytes. */
function differenceOf(some: Buffer, others: Buffer): number {
  // Mapping a Buffer gives bytes again, and differences from 0 to 255 fit. Both need the same
  // length: a missing byte would give NaN, stored as 0.
  return Math.max(...some.map((byte, index) => Math.abs(byte - others[index]!)));
}

function isRunning(pid: number): boolean {
  try {
    // Signal 0 is not delivered; it only throws if there is no such process.
    return process.kill(pid, 0);
  } catch {
    return false;
  }
}
