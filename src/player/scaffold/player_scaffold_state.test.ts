/*
 * Plays films, past programmes and channels through a real engine process, from local servers that
 * refuse, stall, hang up or answer slowly, and checks that playback goes on where it should. A
 * test puts its `PlayerStage` into the shared `stage`, which opens the request by itself; most
 * then wait with `plays` until address, state and position fit together. Servers are mostly
 * prepared before the stage is made, because the first requests follow at once. The teardown ends
 * the player first, then the engine's host side, then the servers.
 */
import { readFile } from 'node:fs/promises';
import { setTimeout as wait } from 'node:timers/promises';
import { afterEach, beforeEach, expect, onTestFinished, test, vi } from 'vitest';
import { HostEventHub } from '../../../host/host_event_hub.ts';
import { createHttp } from '../../../host/http/http.ts';
import { createMedia } from '../../../host/media/media.ts';
import { fileAnswer } from '../../../test/world/file_answer.ts';
import { endlessStream } from '../../../test/world/media/endless_stream.ts';
import { StandInServer } from '../../../test/world/stand_in_server.ts';
import { startWorld, type World } from '../../../test/world/world.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import { Address } from '../../platform/address/address.ts';
import type { Host } from '../../platform/host/host.ts';
import { enginePid } from '../../platform/media/testing/engine_pid.ts';
import { channelFor, PlayerStage, requestFor } from '../testing/player_stage.ts';
import type { PlayerInputs } from './player_inputs.ts';

/**
 * Playback and the engine's own retries take real seconds, so a condition is tried every 20 ms for
 * up to 30 s.
 */
const PATIENCE = { timeout: 30_000, interval: 20 };

let world: World;
let engine: Pick<Host, 'media' | 'listen'>;
let close: () => Promise<void>;
let stage: PlayerStage;

beforeEach(async () => {
  world = await startWorld();
  const events = new HostEventHub();
  const media = await createMedia(events);
  // Both halves share one hub: `createMedia` gets the same `events` that `listen` reads, or the
  // player would hear nothing from its engine. `bind` is needed because `listen` is called apart
  // from its hub.
  engine = { media, listen: events.listen.bind(events) };
  close = () => media.close();
});

afterEach(async () => {
  // Some tests have disposed their player already; a second `dispose` returns at once because
  // `isMounted` is false by then.
  stage.player.dispose();
  await close();
  await world.close();
});

/**
 * Tests spread this and override single fields: `times: 2` refuses twice, `after: 2` lets two
 * requests through first.
 */
const refusal = { answer: { status: 503 }, times: 1 };

const film = (name: string, resumePosition?: number) =>
  requestFor(name, {
    url: Address.parse(`${world.media.server.origin}/movie/${name}.mkv`)!,
    resumePosition,
  });

/**
 * All conditions must hold in the same attempt, and both bounds are exclusive: with `from` at 0, a
 * film that still stands at its first moment doesn't count. `url` need only be a part of the
 * address. The player is read anew each time, as its request and view are replaced while it runs.
 */
const plays = (url: string, from = 0, to = Infinity): Promise<void> =>
  vi.waitFor(() => {
    const { player } = stage;
    expect(player.request.url.toString()).toContain(url);
    expect(player.view).toMatchObject({ isOpening: false, failure: undefined });
    expect(player.engine.state).toMatchObject({ playing: true, buffering: false });
    expect(player.engine.state.position).toBeGreaterThan(from);
    expect(player.engine.state.position).toBeLessThan(to);
  }, PATIENCE);

test('a film goes on at its place when its engine is killed', async () => {
  stage = new PlayerStage(film('harbour', 180_000), {}, engine);
  await plays('harbour', 180_000, 190_000);
  process.kill(enginePid()!, 'SIGKILL');
  // Without this wait the next `plays` could pass on the state from before the kill, which lies in
  // the same range.
  await vi.waitFor(() => expect(stage.player.view.isOpening).toBe(true), PATIENCE);
  await plays('harbour', 180_000, 190_000);
  stage.player.dispose();
  await vi.waitFor(() => expect(enginePid()).toBeUndefined(), PATIENCE);
});

// The engine itself asks again and again over half a minute, and hears nothing.
test('a film whose server falls silent goes on at its place once that serves new openings', async () => {
  const server = await StandInServer.start();
  onTestFinished(() => server.close());
  const content = await readFile('test/world/media/files/six_minutes.mkv');
  let openings = 0;
  server.serve('/film.mkv', (request) => {
    // Only a request for the whole file counts as an opening; those for the index or a later place
    // don't.
    if (request.headers.range === 'bytes=0-') openings++;
    const answer = fileAnswer(request, content, 'video/x-matroska');
    const sent = request.headers.range === 'bytes=0-' ? content.subarray(0, 60_000) : undefined;
    // During the first opening a request from the start gets 60,000 bytes and then nothing, and
    // one from elsewhere gets no content at all. The second opening ends the silence for every
    // request.
    return openings > 1 ? answer : { ...answer, body: thenSilence(sent) };
  });
  const url = Address.parse(`${server.origin}/film.mkv`)!;
  stage = new PlayerStage(requestFor('film', { url }), {}, engine);
  await stage.player.engine.setSpeed(8);
  await vi.waitFor(() => expect(openings).toBe(2), PATIENCE);
  const { place } = stage.player;
  // The place must have outlived the reopening: a player that forgot it would stand near 0 here,
  // and the `plays` below would prove little.
  expect(place).toBeGreaterThan(5000);
  await plays('film', place);
});

async function* thenSilence(sent?: Uint8Array): AsyncGenerator<Uint8Array> {
  if (sent) yield sent;
  // The promise never settles, so the answer never ends. If the generator returned, the engine
  // would see a finished answer instead of a silent server.
  await new Promise(() => undefined);
}

test('a past programme whose panel stutters goes on by itself, and is not opened anew', async () => {
  const { server, hlsUrl } = world.media;
  const goOn = server.hold('/hls/hls_2.ts');
  const time = new FakeTime();
  const request = requestFor('past', { url: Address.parse(hlsUrl)!, candidateId: undefined });
  // The player's clock and timers move only with `time.pass`, while engine and server run in real
  // time. So its 9 s of waiting pass without delaying the test.
  const clock = { now: () => time.now, startTimer: time.startTimer };
  stage = new PlayerStage(request, clock, engine);
  const { player } = stage;
  await plays('hls');
  await vi.waitFor(() => expect(player.engine.state.buffering).toBe(true), PATIENCE);
  // `opening` is kept for the end: `isCurrent` compares it with the engine's present one, which
  // another `open` would have changed.
  const { opening, state } = player.engine;
  await time.pass(9000);
  goOn();
  await plays('hls', state.position);
  expect(player.isCurrent(opening)).toBe(true);
});

// The engine itself tries for some seconds to find the server again.
test(
  'a film whose server is lost goes on at its place from another one',
  { timeout: 60_000 },
  async () => {
    const { server } = world.media;
    server.disturb('/movie/harbour.mkv', { hangUp: true });
    // One answer breaks off after 60,000 bytes, and the others are hung up on. So the film gets
    // past its first 5 s, but can't be fetched any further.
    server.disturb('/movie/harbour.mkv', { breakOffAfter: 60_000, times: 1 });
    const onNextCandidate = vi.fn<NonNullable<PlayerInputs['onNextCandidate']>>(
      async (_request, position) => film('meadow', position),
    );
    stage = new PlayerStage(film('harbour'), { onNextCandidate }, engine);
    await stage.player.engine.setSpeed(8);
    await vi.waitFor(() => expect(onNextCandidate).toHaveBeenCalledOnce(), PATIENCE);
    // The position handed to `onNextCandidate` becomes the `resumePosition` of the new film. The 0
    // stands in for a missing argument and would fail the check below.
    const [, position = 0] = onNextCandidate.mock.lastCall ?? [];
    expect(position).toBeGreaterThan(5000);
    await plays('meadow', position);
  },
);

test('an episode that is refused at its place goes on there, and is not taken for seen', async () => {
  // The first two requests bring the head of the file and its index, at the end.
  world.media.server.disturb('/movie/harbour.mkv', { ...refusal, after: 2 });
  stage = new PlayerStage(film('harbour', 220_000), {}, engine);
  await plays('harbour', 221_000, 240_000);
  expect(stage.openings).toEqual([]);
  // A refusal taken for the end of the episode would show here, as a report that is completed or
  // lies far ahead.
  for (const [, { position, completed }] of stage.reports.onProgress.mock.calls) {
    expect(position).toBeLessThan(240_000);
    expect(completed).toBe(false);
  }
  // Nor may the refusal count as a fault of the decoder, which would move the film to software
  // decoding.
  expect(stage.player.decoding.usesSoftware).toBe(false);
});

test.each([
  ['a film', 'movie/harbour.mkv'],
  ['a film of parts', 'hls/hls.m3u8'],
])(
  '%s that is over before the place where it was left begins anew, and keeps that at first',
  async (_what, path) => {
    const url = Address.parse(`${world.media.server.origin}/${path}`)!;
    stage = new PlayerStage(requestFor(path, { url, resumePosition: 400_000 }), {}, engine);
    await plays(path, 0, 5000);
    // Engine and `place` differ here: the one is within the first 5 s, the other still at 400,000.
    // `openPlayback` reads `place`, so the old position isn't lost to a further opening.
    expect(stage.player.place).toBe(400_000);
  },
);

test('a film that is refused the way back goes there all the same', async () => {
  world.media.server.disturb('/movie/harbour.mkv', { bytesPerSecond: 50_000 });
  stage = new PlayerStage(film('harbour', 220_000), {}, engine);
  await plays('harbour', 220_000);
  // Set only once the film plays, so that it meets the request for the way back and not the
  // opening.
  world.media.server.disturb('/movie/harbour.mkv', refusal);
  // The argument is the place to go to, not a distance: 60 s back from 220,000 would be 160,000,
  // outside the range expected below.
  stage.player.transport.seekRecordingRewind(60_000);
  await plays('harbour', 61_000, 80_000);
});

test('no part of a film is skipped because it was refused', async () => {
  world.media.server.disturb('/hls/hls_2.ts', { ...refusal, times: 2 });
  const url = Address.parse(world.media.hlsUrl)!;
  stage = new PlayerStage(requestFor('parts', { url, resumePosition: 4000 }), {}, engine);
  await plays('hls', 4000);
  // Two refusals and the answer that succeeds make three. Parts last 2 s, so the third,
  // `hls_2.ts`, begins at 4000, just where the film starts.
  expect(world.media.server.requestsTo('/hls/hls_2.ts')).toHaveLength(3);
});

test('a film of parts loses nothing when its server pauses amid one', async () => {
  const { server, hlsUrl } = world.media;
  const goOn = server.hold('/hls/hls_1.ts');
  const url = Address.parse(hlsUrl)!;
  stage = new PlayerStage(requestFor('parts', { url }), {}, engine);
  const complaints: string[] = [];
  stage.player.engine.listen('log', ({ prefix, text }) => {
    if (prefix.startsWith('ffmpeg/demuxer')) complaints.push(text);
  });
  await vi.waitFor(() => expect(server.requestsTo('/hls/hls_1.ts')).toHaveLength(1), PATIENCE);
  // Other films are given up after five seconds.
  await wait(7000);
  goOn();
  // Beyond 7000 lies the last of the four parts, so the one that was held has been played through
  // by then.
  await plays('hls', 7000);
  expect(complaints).toEqual([]);
});

// Where another stream could play, the engine gives up after five seconds.
test('a past programme plays although its panel takes six seconds to begin', async () => {
  world.media.server.disturb('/movie/harbour.mkv', { delayMs: 6000 });
  stage = new PlayerStage({ ...film('harbour'), candidateId: undefined }, {}, engine);
  await plays('harbour');
});

test('a film of parts is one film, whatever these are called', async () => {
  const { server } = world.media;
  // Names without an extension, or with that of a script or picture, each lead by redirect to a
  // real part.
  const names = ['0', '1.js', '2.jpg', '3'];
  names.forEach((name, part) =>
    server.disturb(`/${name}`, { redirectTo: `${server.origin}/hls/hls_${part}.ts` }),
  );
  const parts = names.map((name) => `#EXTINF:2,\n${name}`);
  const list = ['#EXTM3U', '#EXT-X-TARGETDURATION:2', ...parts, '#EXT-X-ENDLIST'];
  server.serve('/parts.m3u8', { body: list.join('\n') });
  const url = Address.parse(`${server.origin}/parts.m3u8`)!;
  stage = new PlayerStage(requestFor('parts', { url }), {}, engine);
  await plays('parts', 3000);
  // Four parts of 2 s each: the length is that of the whole list, not of the part that plays.
  expect(stage.player.engine.state.duration).toBe(8000);
});

test('a channel that ends in good order is opened again', async () => {
  const url = Address.parse(world.media.endingUrl)!;
  stage = new PlayerStage(channelFor('ending', { url }), {}, engine);
  await plays('ending');
  // The reconnecting must be seen first, as the `plays` below could otherwise accept the first run
  // of the channel.
  await vi.waitFor(() => expect(stage.player.view.isReconnecting).toBe(true), PATIENCE);
  await plays('ending', 0, 3000);
});

test('subtitles that a film of parts lists show at once, and again after a way back', async () => {
  const { server, hlsUrl } = world.media;
  const entry = (language: string, uri: string) =>
    `#EXT-X-MEDIA:TYPE=SUBTITLES,GROUP-ID="text",NAME="${language}",LANGUAGE="${language}",URI="${uri}"`;
  const variant = ['#EXT-X-STREAM-INF:BANDWIDTH=100000,SUBTITLES="text"', hlsUrl];
  // The English entry points to a file on the machine itself. Only the French one is expected
  // among the tracks later.
  const list = ['#EXTM3U', entry('en', 'file:///etc/hostname'), entry('fr', 'fr.m3u8'), ...variant];
  // A cue lasts 3.9 s from its start: `from` 0 gives 0 to 3.9 s and 4 gives 4 to 7.9 s. Hence 5000
  // must show the second text and 1000 the first.
  const part = (from: number, line: string) => ({
    body: `WEBVTT\nX-TIMESTAMP-MAP=MPEGTS:126000,LOCAL:00:00.000\n\n00:0${from}.000 --> 00:0${from + 3}.900\n${line}\n`,
  });
  server
    .serve('/hls/film.m3u8', { body: list.join('\n') })
    .serve('/hls/fr.m3u8', { body: '#EXTM3U\n#EXTINF:4,\n0.vtt\n#EXTINF:4,\ngone.vtt\n4.vtt\n' })
    .serve('/hls/0.vtt', part(0, 'Bonjour'))
    .serve('/hls/4.vtt', part(4, 'Au revoir'));
  const http = await createHttp();
  onTestFinished(() => http.close());
  const url = Address.parse(`${server.origin}/hls/film.m3u8`)!;
  stage = new PlayerStage(requestFor('parts', { url }), {}, { ...engine, http });
  const { player } = stage;
  const shows = (text: string) =>
    vi.waitFor(
      async () => expect(await player.engine.getProperty('sub-text')).toBe(text),
      PATIENCE,
    );
  await plays('film');
  const tracks = () => player.engine.state.tracks.subtitle;
  await vi.waitFor(() => expect(tracks()).toMatchObject([{ language: 'fr' }]), PATIENCE);
  player.tracks.selectSubtitleTrack(tracks()[0]!.id);
  await shows('Bonjour');
  await vi.waitFor(() => expect(tracks()).toMatchObject([{ isSelected: true }]), PATIENCE);
  await player.engine.seek(5000);
  await shows('Au revoir');
  await player.engine.seek(1000);
  await shows('Bonjour');
  player.tracks.selectSubtitleTrack('no');
  await vi.waitFor(() => expect(tracks()).toMatchObject([{ isSelected: false }]), PATIENCE);
  // To the server it is all one viewer.
  expect(new Set(server.requests.map(({ headers }) => headers['user-agent'])).size).toBe(1);
});

test('subtitles that are chosen on a channel show before all that was loaded has played', async () => {
  const { server } = world.media;
  const channel = await readFile('test/world/media/files/teletext.mpegts');
  server.serve('/live/teletext.ts', () => ({ body: endlessStream(channel, 8, 20) }));
  const url = Address.parse(`${server.origin}/live/teletext.ts`)!;
  stage = new PlayerStage(channelFor('teletext', { url }), {}, engine);
  const { player } = stage;
  await plays('teletext');
  // Taken before the choice: a position still below it at the end proves that the subtitles didn't
  // wait for the loaded part to run out.
  const { buffered } = player.engine.state;
  player.tracks.selectSubtitleTrack('1');
  await vi.waitFor(async () => {
    expect(player.engine.state.tracks.subtitle).toMatchObject([{ isSelected: true }]);
    expect(await player.engine.getProperty('sub-start')).toBeDefined();
  }, PATIENCE);
  expect(player.engine.state.position).toBeLessThan(buffered);
  // A single request shows that the channel wasn't opened anew to get its subtitles.
  expect(server.requestsTo('/live/teletext.ts')).toHaveLength(1);
});

test('a channel of parts plays although its subtitles never end', async () => {
  const { server, hlsUrl } = world.media;
  const subtitles = '#EXT-X-MEDIA:TYPE=SUBTITLES,GROUP-ID="text",NAME="English",URI="text.m3u8"';
  const variant = `#EXT-X-STREAM-INF:BANDWIDTH=100000,SUBTITLES="text"\n${hlsUrl}`;
  // Without an end mark this list counts as one that still grows, yet it stays at a single part.
  const list = '#EXT-X-TARGETDURATION:2\n#EXTINF:2,\ntext.vtt';
  server
    .serve('/live/parts.m3u8', { body: `#EXTM3U\n${subtitles}\n${variant}\n` })
    .serve('/live/text.m3u8', { body: `#EXTM3U\n${list}\n` })
    .serve('/live/text.vtt', { body: 'WEBVTT\n\n00:00.500 --> 00:01.500\nHello\n' });
  const url = Address.parse(`${server.origin}/live/parts.m3u8`)!;
  stage = new PlayerStage(channelFor('parts', { url, protocol: 'hlsManifest' }), {}, engine);
  await plays('parts');
});

// The engine takes the end of such a list for a lost connection if it may.
test.each([
  ['in chunks', {}],
  ['until the connection closes', { 'transfer-encoding': 'identity', connection: 'close' }],
])('a channel asks once for a list that comes %s, and plays', async (_how, headers) => {
  const { server } = world.media;
  const serve = (path: string, ...lines: string[]) =>
    server.serve(path, () => ({ headers, body: inOnePart(`#EXTM3U\n${lines.join('\n')}\n`) }));
  serve('/live/channel', '#EXT-X-STREAM-INF:BANDWIDTH=100000', 'parts');
  // They are shorter in fact, so that the list isn't due again.
  const parts = [0, 1, 2, 3].map((part) => `#EXTINF:20,\n/hls/hls_${part}.ts`);
  serve('/live/parts', '#EXT-X-TARGETDURATION:20', ...parts);
  const url = Address.parse(`${server.origin}/live/channel`)!;
  stage = new PlayerStage(channelFor('channel', { url }), {}, engine);
  await plays('channel');
  expect(server.requestsTo('/live/parts')).toHaveLength(1);
});

/**
 * A generator has no length to announce, so the end of the list shows only in the last chunk or
 * the closing of the connection.
 */
async function* inOnePart(text: string): AsyncGenerator<Uint8Array> {
  yield Buffer.from(text);
}

test('whoever leaves a film within its first moments causes no crash report', async () => {
  const report = vi.spyOn(AppErrorReporter, 'report');
  for (const hasBegun of [false, true]) {
    stage = new PlayerStage(film('harbour'), {}, engine);
    // The first round disposes of the player while its engine may still be starting; in the second
    // the engine has answered a question before.
    if (hasBegun) await stage.player.engine.getProperty('idle-active');
    stage.player.dispose();
    // Failures of the teardown may come late, so the reports are looked at only after the engine
    // is gone.
    await stage.player.ended;
  }
  expect(report.mock.calls).toEqual([]);
});
