/*
 * Plays real films through a MediaEngine, a host media object and local servers, and checks what
 * the engine tells of them. Each test gets its own world, engine and list of failures, which are
 * put up before it and taken down after it. Commands go to the engine as calls, while their
 * effects come back later as news that change engine.state. For that reason the tests poll the
 * state up to a time limit and seldom trust it right after a call. Most trouble is staged at the
 * servers, by refused, cut or altered answers; some is staged by signals to the engine's process.
 */
import { setImmediate } from 'node:timers/promises';
import { afterEach, beforeEach, describe, expect, test, vi } from 'vitest';
import { HostEventHub } from '../../../host/host_event_hub.ts';
import { createMedia } from '../../../host/media/media.ts';
import { fileAnswer } from '../../../test/world/file_answer.ts';
import type { Trouble } from '../../../test/world/stand_in_server.ts';
import { startWorld, type World } from '../../../test/world/world.ts';
import { withResolvers } from '../providers/with_resolvers.ts';
import { MediaEngine, type MediaChanges, type MediaFailure } from './media_engine.ts';
import { enginePid } from './testing/engine_pid.ts';

/**
 * A check is tried again every 20 ms and fails for good after 10 seconds.
 */
const PATIENCE = { timeout: 10_000, interval: 20 };

let world: World;
let engine: MediaEngine;
/**
 * Opening a film that fails does not reject, so a failure shows up here and in engine.failure. The
 * list is replaced for each test, which lets a test count its own failures exactly.
 */
let failures: MediaFailure[];
let close: () => Promise<void>;

// The engine calls listen as a member of the object it is given, so without the bind "this" would
// be that object and no longer the hub. The failure listener is added before a test opens
// anything, so that no early failure is missed.
beforeEach(async () => {
  world = await startWorld();
  const events = new HostEventHub();
  const media = await createMedia(events);
  engine = new MediaEngine({ media, listen: events.listen.bind(events) });
  failures = [];
  engine.listen('failure', (failure) => failures.push(failure));
  close = () => media.close();
});

// The order matters: disposing the engine still calls the media object, so that one is closed
// after it, and the servers go last. A test that has disposed its engine itself does no harm, as a
// second dispose returns at once.
afterEach(async () => {
  await engine.dispose();
  await close();
  await world.close();
});

const until = (check: () => void): Promise<void> => vi.waitFor(check, PATIENCE);

/**
 * Playing alone would prove little, since an opening is shown as playing and buffering before a
 * single picture is there. An opening also drops the properties of the last film, so the position
 * has to rise above 0 anew and the old film cannot satisfy this check.
 */
const isPlaying = (): void => {
  expect(engine.state).toMatchObject({ playing: true, buffering: false });
  expect(engine.state.position).toBeGreaterThan(0);
};

test('a film plays, tells what it holds, and can be sought and paused', async () => {
  await engine.open({ url: world.media.filmUrl });
  expect(engine.state).toMatchObject({ playing: true, buffering: true, position: 0 });
  await until(isPlaying);
  // With 0 digits, toBeCloseTo accepts less than half a second of difference, here from 19.5 to
  // 20.5 seconds.
  expect(engine.state.duration / 1000).toBeCloseTo(20, 0);
  expect(engine.state.video).toMatchObject({ width: 640, height: 360 });
  expect(engine.state.tracks).toMatchObject({
    video: [{ codec: 'h264', isSelected: true }],
    audio: [
      { id: '1', language: 'fra', title: 'Français', codec: 'opus', channels: 1, isSelected: true },
      { id: '2', language: 'eng', isSelected: false },
    ],
    subtitle: [{ language: 'fra' }, { language: 'eng' }],
  });

  // The film is loaded by now, so the seek goes straight to the engine, as "12" seconds. A seek
  // before that takes another way, which the next test covers.
  await engine.seek(12_000);
  await until(() => expect(engine.state.position).toBeGreaterThanOrEqual(12_000));
  await engine.pause();
  // The promise of pause ends when the command is taken. The state follows only with the engine's
  // own news, hence the wait.
  await until(() => expect(engine.state.playing).toBe(false));
  await engine.play();
  await until(isPlaying);
  expect(failures).toEqual([]);
});

test('a seek that comes too early is made as soon as the film is there', async () => {
  // Left without await on purpose. The opening runs at once up to its first wait and clears any
  // earlier wish to seek; the seek below then finds no film and is only noted. It is sent when the
  // engine first tells whether it is seeking. Awaiting the opening could let the film load first,
  // and the noted seek would go untested.
  void engine.open({ url: world.media.filmUrl });
  await engine.seek(12_000);
  await until(() => expect(engine.state.position).toBeGreaterThanOrEqual(12_000));
});

test('another sound can be chosen while a film still looks for its place', async () => {
  await engine.open({ url: world.media.filmUrl });
  await until(isPlaying);
  // It used to stand still about one time in four.
  for (const place of [2000, 6000, 10_000, 4000, 8000, 2000, 6000, 10_000, 4000, 8000]) {
    const other = engine.state.tracks.audio.find(({ isSelected }) => !isSelected);
    // Not awaited, so that the other sound is chosen while the seek is still under way. Since the
    // other track is looked up anew each time, the two sounds take turns.
    void engine.seek(place);
    await engine.selectTrack('audio', other?.id ?? '');
    await until(() => {
      // The window is 2000 ms wide, and places that follow each other lie at least 4000 ms apart.
      // After 2000 comes 6000, so a position left over from 2000 to 4000 cannot pass for one from
      // 6000 to 8000.
      expect(engine.state.position).toBeGreaterThan(place);
      expect(engine.state.position).toBeLessThan(place + 2000);
    });
  }
});

test('only the chosen tracks are ever played', async () => {
  // Gathers each language that was selected at any time, however briefly; a look at the final
  // state would miss a track that played for a moment. Sound and subtitles are both English in the
  // end, and the set keeps that as one entry.
  const played = new Set<string>();
  engine.listen('tracks', ({ audio, subtitle }) => {
    for (const { language, isSelected } of [...audio, ...subtitle]) {
      if (isSelected) played.add(String(language));
    }
  });
  // Called once the film is loaded and its tracks are in the state, which is why they can be
  // checked in here. The engine holds the film until it has the answer.
  const chooseTracks = (): Record<string, string> => {
    expect(engine.state.tracks.audio).toMatchObject([{ language: 'fra' }, { language: 'eng' }]);
    return { aid: '2', sid: '2' };
  };
  await engine.open({ url: world.media.filmUrl, chooseTracks });
  await until(isPlaying);
  expect([...played]).toEqual(['eng']);
  // The choice belongs to one opening. Without chooseTracks this one falls back to the first
  // sound.
  await engine.open({ url: world.media.filmUrl });
  await until(isPlaying);
  expect(engine.state.tracks.audio[0]!.isSelected).toBe(true);
});

test('a film that is left while its tracks are chosen holds up nothing', async () => {
  const { filmUrl, longFilmUrl, server } = world.media;
  // Makes a chooser that goes elsewhere before it answers. By the time it returns, the engine's
  // opening number has moved on, yet the answer still goes out under the old number and so cannot
  // reach the new film.
  const leaveFor = (next: () => Promise<void>) => () => {
    void next();
    return {};
  };
  await engine.open({
    url: filmUrl,
    chooseTracks: leaveFor(() => engine.open({ url: longFilmUrl })),
  });
  await until(isPlaying);
  // The first film lasts about 20 seconds, so a length above 300 shows that the long one is
  // playing.
  expect(engine.state.duration).toBeGreaterThan(300_000);
  await engine.open({ url: filmUrl, chooseTracks: leaveFor(() => engine.stop()) });
  // A film that still waited for its tracks would keep its connection open. Zero connections show
  // that it was let go.
  await vi.waitFor(async () => expect(await server.connections()).toBe(0), PATIENCE);
});

test('a film of parts goes on from the same second with another sound, also after a pause', async () => {
  const { server, hlsUrl } = world.media;
  // Both sounds lead to the same list of parts; the query only gives each its own address, so that
  // they count as two tracks.
  const sounds = ['en', 'fr'].map(
    (name) => `#EXT-X-MEDIA:TYPE=AUDIO,GROUP-ID="sound",NAME="${name}",URI="${hlsUrl}?${name}"`,
  );
  const film = ['#EXT-X-STREAM-INF:BANDWIDTH=100000,AUDIO="sound"', hlsUrl];
  server.serve('/hls/film.m3u8', { body: ['#EXTM3U', ...sounds, ...film].join('\n') });
  await engine.open({ url: `${server.origin}/hls/film.m3u8` });
  await until(isPlaying);
  const places = [engine.state.position];
  engine.listen('position', (position) => places.push(position));
  await engine.selectTrack('audio', '1');
  await until(() => expect(engine.state.position).toBeGreaterThan(2000));
  await engine.pause();
  await engine.selectTrack('audio', '2');
  await engine.play();
  await until(() => expect(engine.state.position).toBeGreaterThan(4000));
  // Each step is a position less the one before it: 1200, 1450, 1700 give 250 and 250. Slicing off
  // the first place shifts the index by one, so places[index] is the predecessor. A jump ahead of
  // a second or more fails the test.
  const steps = places.slice(1).map((place, index) => place - places[index]!);
  expect(Math.max(...steps)).toBeLessThan(1000);
});

/** Long enough for the engine to take a while. */
const subtitlesText = [
  'WEBVTT',
  ...Array<string>(3000).fill('00:00.000 --> 09:00.000\nHello'),
].join('\n\n');
const listedSubtitles = (text: Promise<string>) => ({
  isDefault: false,
  isForced: false,
  // Hands out the caller's promise, so a test decides when the subtitles count as read.
  read: () => text,
});

test('the next film plays also when it is opened while subtitles are added to the last one', async () => {
  await engine.open({ url: world.media.filmUrl });
  for (let film = 0; film < 8; film++) {
    await until(isPlaying);
    engine.offerSubtitles([listedSubtitles(Promise.resolve(subtitlesText))]);
    const selection = engine.selectTrack('subtitle', engine.state.tracks.subtitle.at(-1)!.id);
    // Gives the selection time to read its text and send it off, so that the opening below meets
    // an engine busy with it. Without this pause the opening would come first and the selection
    // would be dropped as outdated.
    await setImmediate();
    await engine.open({ url: world.media.filmUrl });
    await selection;
  }
  await until(isPlaying);
});

describe.each([
  ['while they load', false],
  ['once they are loaded', true],
])('of subtitles that are quickly chosen %s', (_name, areLoaded) => {
  test.each([
    ['listed, listed'],
    ['listed, with the same words'],
    ['listed, own'],
    ['listed, none'],
    ['listed, none, listed'],
  ])('the last ones show: %s', async (choices) => {
    await engine.open({ url: world.media.filmUrl });
    await until(isPlaying);
    // One promise serves both listed subtitles, so their texts are identical. They can be told
    // apart only because the engine is given each text with its id added.
    const { promise, resolve } = withResolvers<string>();
    if (areLoaded) resolve(subtitlesText);
    engine.offerSubtitles([listedSubtitles(promise), listedSubtitles(promise)]);
    // The film brings two subtitles of its own, and listed ones are added behind them. The gap
    // skips the film's second.
    const [own, , listed, same] = engine.state.tracks.subtitle.map(({ id }) => id);
    const ids = new Map([
      ['own', own!],
      ['listed', listed!],
      ['with the same words', same!],
      ['none', 'no'],
    ]);
    // For example, "listed, none, listed" becomes the listed id, "no", and the listed id again.
    const chosen = choices.split(', ').map((choice) => ids.get(choice)!);
    const selections: Promise<void>[] = [];
    for (const id of chosen) {
      selections.push(engine.selectTrack('subtitle', id));
      // Lets each choice get under way before the next one overtakes it.
      await setImmediate();
    }
    // Starts the reading to its end only after all choices are made. If the promise was resolved
    // above, this second call has no effect.
    resolve(subtitlesText);
    await Promise.all(selections);
    await vi.waitFor(async () => {
      // Asks both the engine and the state, which must agree on the last choice: with "none" last
      // the pair is true and "no", with a listed one it is false and that id.
      const hasNone = (await engine.getProperty('sid')) === 'no';
      const shown = engine.state.tracks.subtitle.find(({ isSelected }) => isSelected)?.id;
      expect([hasNone, shown ?? 'no']).toEqual([chosen.at(-1) === 'no', chosen.at(-1)]);
    }, PATIENCE);
  });
});

test('an opening brings its own start, headers, options and tracks, and leaves none behind', async () => {
  // Commas, quotes and percent signs have a meaning of their own in many option lists. The values
  // hold them to show that they reach the server unchanged.
  const headers = { 'User-Agent': 'Television/1.0 (a, b)', 'X-Names': 'one, "two", 100%' };
  await engine.open({
    url: world.media.filmUrl,
    headers,
    startMs: 15_000,
    paused: true,
    options: { 'sub-ass-force-style': 'Bold=1,Italic=1' },
  });
  // The film is opened paused, so the position can be compared exactly: nothing moves it on from
  // the start that was asked for.
  await until(() => expect(engine.state.position).toBe(15_000));
  expect(engine.state.playing).toBe(false);
  expect(await engine.getProperty('sub-ass-force-style')).toBe('Bold=1,Italic=1');
  const { requests } = world.media.server;
  expect(requests.at(-1)!.headers).toMatchObject({
    'user-agent': headers['User-Agent'],
    'x-names': headers['X-Names'],
  });
  await engine.selectTrack('audio', '2');
  await until(() => expect(engine.state.tracks.audio[1]!.isSelected).toBe(true));
  await engine.selectTrack('subtitle', '1');
  await until(() => expect(engine.state.tracks.subtitle[0]!.isSelected).toBe(true));

  await engine.open({ url: world.media.filmUrl });
  await until(isPlaying);
  // With the old start still in force the position would be at 15,000 or more.
  expect(engine.state.position).toBeLessThan(5000);
  expect(engine.state.tracks.audio[0]!.isSelected).toBe(true);
  expect(engine.state.tracks.subtitle[0]!.isSelected).toBe(false);
  expect(await engine.getProperty('sub-ass-force-style')).toBe('');
  expect(requests.at(-1)!.headers['x-names']).toBeUndefined();
  expect(requests.at(-1)!.headers['user-agent']).not.toBe(headers['User-Agent']);
});

// The addresses are functions because this table is built before beforeEach has started a world.
test.each<[string, (world: World) => string, MediaFailure]>([
  [
    'an address that answers 404',
    ({ media }) => `${media.server.origin}/nothing`,
    { code: 'OPEN_FAILED', reason: 'HTTP error 404' },
  ],
  [
    'a server that is not there',
    () => 'http://127.0.0.1:9/film.mkv',
    { code: 'OPEN_FAILED', reason: 'Connection refused' },
  ],
  [
    'a page in place of a film',
    ({ media }) => `${media.server.origin}/logo/none.svg`,
    { code: 'NO_MEDIA', reason: 'Failed to recognize file format' },
  ],
])('%s is one failure with its reason, and the next film plays', async (_name, url, failure) => {
  await engine.open({ url: url(world) });
  await until(() => expect(failures).toHaveLength(1));
  expect(failures[0]!.code).toBe(failure.code);
  expect(failures[0]!.reason).toContain(failure.reason);
  expect(engine.state).toMatchObject({ playing: false, buffering: false });
  await engine.open({ url: world.media.filmUrl });
  await until(isPlaying);
  // Counted again after the next film plays, so that a late second failure of the first address
  // would show.
  expect(failures).toHaveLength(1);
});

test('a film whose index is refused has no unknown format, but was refused', async () => {
  const { server } = world.media;
  // The index of an MP4 may follow its pictures.
  const film = Buffer.alloc(800_000);
  // Builds just enough of an MP4: a box of 16 bytes, then at byte 16 one of 800,000 - 100 =
  // 799,900 bytes. That second box ends at byte 799,916, short of the file's end, so a player has
  // to look behind it for the index, and that is the request which gets the 403.
  film.writeUInt32BE(16);
  film.write('ftypisom', 4);
  film.writeUInt32BE(film.length - 100, 16);
  film.write('mdat', 20);
  server.serve('/movie/late_index.mp4', (request) => fileAnswer(request, film, 'video/mp4'));
  server.disturb('/movie/late_index.mp4', { answer: { status: 403 }, after: 1 });
  // Else libmpv now and then asks on for longer than this test waits.
  const options = { 'stream-lavf-o': 'reconnect=0' };
  await engine.open({ url: `${server.origin}/movie/late_index.mp4`, options });
  await until(() => expect(failures).toHaveLength(1));
  expect(failures[0]).toMatchObject({
    code: 'OPEN_FAILED',
    reason: expect.stringContaining('HTTP error 403') as string,
  });
});

/** The film, whose server is gone once it has sent the first half, or does something else then. */
async function openHalfOfFilm(then: Trouble = { hangUp: true }): Promise<void> {
  const { server, filmUrl } = world.media;
  const path = new URL(filmUrl).pathname;
  server.disturb(path, then);
  server.disturb(path, { breakOffAfter: 140_000, times: 1 });
  // Keeps the engine from spending time on ever longer waits between attempts to connect again.
  const options = { 'stream-lavf-o': 'reconnect_delay_max=0' };
  await engine.open({ url: filmUrl, options });
}

test('a film that breaks off is a failure, not its end, and what was loaded plays again', async () => {
  const completed = vi.fn<() => void>();
  engine.listen('completed', completed);
  // Set before the opening, since speed holds for later ones too. At eight times the speed the
  // loaded half is soon played to its end.
  await engine.setSpeed(8);
  await openHalfOfFilm();
  await until(() => expect(failures).toMatchObject([{ code: 'BROKEN_OFF' }]));
  expect(completed).not.toHaveBeenCalled();
  expect(engine.state.playing).toBe(false);
  await engine.setSpeed(1);
  await engine.seek(1000);
  // The seek leads back into the loaded part. The engine then tells that it is no longer at the
  // end, which clears a BROKEN_OFF failure; after any other failure such news would be ignored.
  await until(() => expect(engine.state).toMatchObject({ playing: true, buffering: false }));
  expect(engine.failure).toBeUndefined();
});

test('a film breaks off also when its server sends a notice in place of the rest', async () => {
  await engine.setSpeed(8);
  await openHalfOfFilm({ answer: { body: 'Too many connections' } });
  await until(() => expect(failures).toMatchObject([{ code: 'BROKEN_OFF' }]));
  expect(engine.state.completed).toBe(false);
});

test('a film that ends is completed, and plays again after a seek', async () => {
  // Leaves about one second of the film to play.
  await engine.open({ url: world.media.filmUrl, startMs: 19_000 });
  await until(() => expect(engine.state).toMatchObject({ completed: true, playing: false }));
  await engine.seek(3000);
  await until(() => expect(engine.state).toMatchObject({ completed: false, playing: true }));
  expect(failures).toEqual([]);
});

/** Pauses what plays and has it go on from another place. */
async function goOnFrom(placeMs: number): Promise<void> {
  await engine.pause();
  await engine.seek(placeMs);
  // Waits until the seek has arrived before play is called. Both callers go to places well above
  // 9000 from near the beginning, so the old position does not pass.
  await until(() => {
    expect(engine.state).toMatchObject({ playing: false, buffering: false });
    expect(engine.state.position).toBeGreaterThan(9000);
  });
  await engine.play();
}

test('a film that was sent to its end while paused is completed when it is to go on, and plays again', async () => {
  await engine.open({ url: world.media.filmUrl });
  // The second round shows that having ended and come back once leaves nothing behind that stops
  // it from happening again.
  for (let time = 0; time < 2; time++) {
    await until(isPlaying);
    await goOnFrom(engine.state.duration);
    await until(() => expect(engine.state).toMatchObject({ completed: true, playing: false }));
    await engine.seek(3000);
    await until(() => expect(engine.state).toMatchObject({ completed: false, playing: true }));
  }
  expect(failures).toEqual([]);
});

test('a film that broke off says so when it was sent past its loaded part while paused', async () => {
  await openHalfOfFilm();
  await until(isPlaying);
  // Lies beyond the half that was sent, so there is nothing to play there. The failure must come
  // without the position being moved.
  await goOnFrom(14_000);
  await until(() => expect(failures).toMatchObject([{ code: 'BROKEN_OFF' }]));
  expect(engine.state).toMatchObject({ completed: false, position: 14_000 });
});

test('a film that is much shorter than it says is completed', async () => {
  const { server, filmUrl } = world.media;
  const film = Buffer.from(await (await fetch(filmUrl)).arrayBuffer());
  // The number right behind these three bytes is the length the film claims, so adding 3 gives the
  // place to write to. The 60,000 written there comes back as the duration below, while the film
  // really ends after about 20 seconds.
  const length = film.indexOf(Buffer.from([0x44, 0x89, 0x88])) + 3;
  film.writeDoubleBE(60_000, length);
  server.serve('/movie/short.film', (request) => fileAnswer(request, film, 'video/x-matroska'));
  await engine.open({ url: `${server.origin}/movie/short.film`, startMs: 17_000 });
  await until(() => expect(engine.state).toMatchObject({ completed: true, duration: 60_000 }));
  expect(failures).toEqual([]);
});

test('a film of parts that is much shorter than its list says is completed', async () => {
  const { server, hlsUrl } = world.media;
  const list = await (await fetch(hlsUrl)).text();
  // Claims 4 seconds for each part. The duration of 16,000 below is thus four parts of 4 seconds,
  // though the list really plays for about 8.
  const body = list.replaceAll(/#EXTINF:[\d.]+/g, '#EXTINF:4');
  server.disturb(new URL(hlsUrl).pathname, { answer: { body } });
  await engine.setSpeed(4);
  await engine.open({ url: hlsUrl });
  await until(() => expect(engine.state).toMatchObject({ completed: true, duration: 16_000 }));
  expect(failures).toEqual([]);
});

test('a channel and a playlist of parts play', async () => {
  await engine.open({ url: world.media.liveUrl });
  await until(isPlaying);
  await engine.open({ url: world.media.hlsUrl });
  await until(isPlaying);
  expect(engine.state.duration / 1000).toBeCloseTo(8, 0);
});

test('news of an older opening are not taken for the newer one', async () => {
  const heard: [keyof MediaChanges, number][] = [];
  engine.listen('failure', (_failure, opening) => heard.push(['failure', opening]));
  engine.listen('video', (_video, opening) => heard.push(['video', opening]));
  // The first two openings are not awaited, so numbers 1 and 2 are already outdated when the third
  // begins. Their failures carry old numbers and are dropped; the one thing heard is the picture
  // of opening 3.
  void engine.open({ url: 'http://127.0.0.1:9/film.mkv' });
  void engine.open({ url: `${world.media.server.origin}/nothing` });
  await engine.open({ url: world.media.filmUrl });
  await until(isPlaying);
  expect(heard).toEqual([['video', 3]]);
});

test('who opens the next one as soon as playback stops hears nothing of the failure before it', async () => {
  const told: boolean[] = [];
  // A failure first shows the state as standing still and is told itself only afterwards. Opening
  // another film in between clears it, so it is never told. The listener removes itself first, or
  // a later stop would open the film again.
  const stop = engine.listen('playing', (playing) => {
    if (playing) return;
    stop();
    void engine.open({ url: world.media.filmUrl });
  });
  // Compares each value told with the state at that moment. A listener that opens something in the
  // middle of a change must not cause the others to hear values of the state before it.
  engine.listen('buffering', (buffering) => told.push(buffering === engine.state.buffering));
  await engine.open({ url: `${world.media.server.origin}/nothing` });
  await until(isPlaying);
  expect(failures).toEqual([]);
  expect(told).not.toContain(false);
});

test('a killed engine is one failure; the next opening works, with the settings kept', async () => {
  await engine.setVolume(40);
  await engine.open({ url: world.media.filmUrl });
  await until(isPlaying);
  process.kill(enginePid()!, 'SIGKILL');
  await until(() => expect(failures).toMatchObject([{ code: 'ENGINE_FAILED' }]));
  await engine.open({ url: world.media.filmUrl });
  await until(isPlaying);
  // Read as a number, so that forms such as "40" and "40.000000" count as the same.
  expect(Number(await engine.getProperty('volume'))).toBe(40);
  expect(failures).toHaveLength(1);
});

test('an engine that hangs is ended, and the next opening works', async () => {
  await engine.open({ url: world.media.filmUrl });
  await until(isPlaying);
  // A stopped process stays alive but answers nothing, so unlike a killed one it does not show its
  // loss by ending. The restart moves on to a new opening number, and no failure is told.
  process.kill(enginePid()!, 'SIGSTOP');
  await engine.restart();
  await engine.open({ url: world.media.filmUrl });
  await until(isPlaying);
  expect(failures).toEqual([]);
});

/** A film as servers send it that only just make it: nothing in it tells how long it is. */
async function filmWithoutLength({ media }: World): Promise<string> {
  const film = Buffer.from(await (await fetch(media.longFilmUrl)).arrayBuffer());
  // The field becomes one that players skip.
  film.set([0xec, 0x89], film.indexOf(Buffer.from([0x44, 0x89, 0x88])));
  media.server.serve('/movie/new.film', (request) => fileAnswer(request, film, 'video/x-matroska'));
  // At this rate the whole film takes a minute to send. As it lasts more than 300 seconds, it
  // arrives on average over five times as fast as it plays, yet is far from complete during the
  // test.
  media.server.disturb('/movie/new.film', { bytesPerSecond: film.length / 60 });
  return `${media.server.origin}/movie/new.film`;
}

test('a channel whose clock begins anew goes on before its start', async () => {
  const { server, hlsUrl } = world.media;
  // After part 3 comes part 0 again, so the time inside the parts falls back. The list has no end
  // mark and therefore counts as a channel. Positions are counted from where playback began and
  // must go below 0 here instead of standing still.
  const parts = [0, 2, 3, 0, 1].map((part) => `#EXTINF:2,\nhls_${part}.ts`);
  const list = ['#EXTM3U', '#EXT-X-TARGETDURATION:2', ...parts].join('\n');
  server.disturb(new URL(hlsUrl).pathname, { answer: { body: list } });
  const places: number[] = [];
  engine.listen('position', (position) => places.push(position));
  await engine.open({ url: hlsUrl });
  await until(() => expect(places.filter((place) => place < 0).length).toBeGreaterThan(5));
});

/** Each time that it is asked for, the list names one more part. */
async function growingList({ media }: World): Promise<string> {
  const lines = (await (await fetch(media.hlsUrl)).text()).split('\n');
  let parts = 1;
  media.server.serve('/hls/growing.m3u8', () => ({
    headers: { 'content-type': 'application/vnd.apple.mpegurl' },
    body: lines
      .slice(0, lines.indexOf('#EXT-X-ENDLIST'))
      .slice(0, 5 + 2 * parts++)
      .join('\n'),
  }));
  return `${media.server.origin}/hls/growing.m3u8`;
}

test.each([
  ['a channel', ({ media }: World) => media.liveUrl, 0],
  ['a film that is only just being made', filmWithoutLength, 0],
  ['such a film that goes on at its place', filmWithoutLength, 100_000],
  ['a list of parts that grows', growingList, 0],
])('the length of %s is unknown', async (_name, serve, startMs) => {
  const lengths = new Set<number>();
  // Notes the length at each position above 0, so a length that appears for only a moment is
  // caught as well. Unknown is told as 0, which must stay the only entry.
  engine.listen('position', (position) => position > 0 && lengths.add(engine.state.duration));
  await engine.open({ url: await serve(world), startMs });
  await until(() => expect(engine.state.position).toBeGreaterThan(startMs + 2500));
  expect([...lengths]).toEqual([0]);
});

test('a film that is a little longer than it says has a length', async () => {
  const { server, filmUrl } = world.media;
  const film = Buffer.from(await (await fetch(filmUrl)).arrayBuffer());
  // The film claims 18 seconds but holds about 20. Starting at 16 seconds, it plays past its
  // claimed end, and the length must grow with it and not be taken for unknown.
  film.writeDoubleBE(18_000, film.indexOf(Buffer.from([0x44, 0x89, 0x88])) + 3);
  server.serve('/movie/long.film', (request) => fileAnswer(request, film, 'video/x-matroska'));
  await engine.open({ url: `${server.origin}/movie/long.film`, startMs: 16_000 });
  await until(() => expect(engine.state.completed).toBe(true));
  expect(engine.state.duration / 1000).toBeCloseTo(20, 0);
});

test('nothing is left of a player that was disposed', async () => {
  await engine.open({ url: world.media.liveUrl });
  await until(isPlaying);
  await engine.dispose();
  // After a dispose the error is passed on to the caller, whereas a living player would turn it
  // into a failure that listeners hear.
  await expect(engine.open({ url: world.media.filmUrl })).rejects.toThrow('disposed');
  await vi.waitFor(async () => expect(await world.media.server.connections()).toBe(0), PATIENCE);
});
