/*
 * Simulates slow, good and silent lines by telling the engine how much is loaded while a false
 * clock passes, then checks what the player does about waits. Films and past programmes gather
 * more before they go on, or change their tracks in place; channels are opened anew for another
 * picture. Most tests start with play, let the film run dry some times, and read the commands or
 * openings that follow. The helpers build on the engine's present state, so their order matters.
 */
import { expect, test } from 'vitest';
import type { PlainData } from '../../platform/host/plain_data.ts';
import { channelFor, PlayerStage, requestFor } from '../testing/player_stage.ts';

/**
 * Three pictures, each with a sound of the same id; quality is the id of the selected pair. With
 * 2, the picture of 1280 by 720 and sound 2 are selected.
 */
const playing = (quality: number) => ({
  'file-format': 'hls',
  'track-list': [
    [640, 360],
    [1280, 720],
    [1920, 1080],
  ].flatMap(([width = 0, height = 0], index) => {
    const id = index + 1;
    const selected = id === quality;
    return [
      { type: 'video', id, selected, 'demux-w': width, 'demux-h': height },
      { type: 'audio', id, selected },
    ];
  }),
});
const several = playing(3);

const film = requestFor('film.m3u8');
const pastProgramme = requestFor('past.m3u8', { candidateId: undefined });
const channel = channelFor('channel.m3u8');

async function play(request = film, properties: Record<string, PlainData> = {}) {
  const stage = new PlayerStage(request);
  await stage.load(properties);
  await stage.play();
  await stage.tell(properties);
  // What the start itself has sent is dropped, so the tests see just the commands that come later.
  stage.commands.splice(0);
  return stage;
}

/** In each second as much of the film comes as the line can carry. */
async function load(stage: PlayerStage, seconds: number, share: number): Promise<void> {
  // Two steps make a second. With a share of 0.8 each step loads 0.4 seconds of film, while 0.5
  // are played unless the film is waiting. The state counts in milliseconds, the properties in
  // seconds.
  for (let step = 0; step < seconds * 2; step++) {
    await stage.time.pass(500);
    const { buffered, buffering, position } = stage.player.engine.state;
    await stage.tell({
      'demuxer-cache-time': buffered / 1000 + share / 2,
      'time-pos': position / 1000 + (buffering ? 0 : 0.5),
    });
  }
}

const PART_SECONDS = 6;

/** Each part of a channel comes as fast as the line can carry it, and then nothing until the next one. */
async function loadParts(stage: PlayerStage, minutes: number, speed: number): Promise<void> {
  for (let part = 0; part < (minutes * 60) / PART_SECONDS; part++) {
    const { buffered, position } = stage.player.engine.state;
    // At speed 20 a part of 6 seconds comes in 0.3 and the line then rests for 5.7; at speed 2 it
    // takes 3 seconds.
    const loadingSeconds = PART_SECONDS / speed;
    for (let second = 0; second < loadingSeconds; second += 0.9) {
      // Counted from what was loaded when the part began, since buffered was read before this
      // loop. The extra 0.01 shows at second 0 that loading has begun.
      await stage.tell({ 'demuxer-cache-time': buffered / 1000 + 0.01 + second * speed });
      await stage.time.pass(Math.min(0.9, loadingSeconds - second) * 1000);
    }
    await stage.tell({ 'demuxer-cache-time': buffered / 1000 + PART_SECONDS });
    await stage.time.pass((PART_SECONDS - loadingSeconds) * 1000);
    await stage.tell({ 'time-pos': position / 1000 + PART_SECONDS });
  }
}

/**
 * One wait of 2 seconds and then 8 of playing. At the usual share 8 seconds of film come in these
 * 10, so the line is slower than the film.
 */
async function runDry(stage: PlayerStage, share = 0.8): Promise<void> {
  await stage.tell({ 'paused-for-cache': true });
  await load(stage, 2, share);
  await stage.tell({ 'paused-for-cache': false });
  await load(stage, 8, share);
}

test('each further wait of a film within a minute gathers twice as much; a skip is none, and begins anew', async () => {
  const stage = await play();
  const gathered = async (...waits: (() => Promise<unknown>)[]) => {
    for (const wait of waits) await wait();
    const commands = stage.commands.splice(0);
    // Keeps the last word of each set command: 'set cache-pause-wait 4' becomes '4'.
    return commands.filter((text) => text.startsWith('set')).map((text) => text.split(' ').at(-1));
  };
  const wait = () => runDry(stage);
  const skip = async () => {
    // The seek is told before the wait, which is how the player can tell a skip from a slow line.
    await stage.tell({ seeking: true });
    await stage.tell({ 'paused-for-cache': true, seeking: false });
    await stage.tell({ 'paused-for-cache': false });
  };
  expect(await gathered(wait, wait, wait, wait)).toEqual(['1', '2', '4', '8']);
  await stage.tell({ pause: true });
  // The fourth wait began 10 seconds before this pause, so the next one comes a full minute after
  // it and starts at 1 again.
  await stage.time.pass(50_000);
  await stage.tell({ pause: false });
  expect(await gathered(wait, wait)).toEqual(['1', '2']);
  expect(await gathered(skip, skip, wait)).toEqual(['1']);
});

test('a film that gathers much is not taken for one whose decoder is dead', async () => {
  const stage = await play();
  for (let wait = 0; wait < 3; wait++) await runDry(stage);
  const { position } = stage.player.engine.state;
  // After waits that gathered 1, 2 and 4 seconds, this one gathers 8. The 7 that are loaded don't
  // suffice yet, so standing still is no failure.
  await stage.tell({ 'paused-for-cache': true, 'demuxer-cache-time': position / 1000 + 7 });
  await stage.time.pass(12_000);
  expect(stage.openings).toHaveLength(1);
});

test.each([
  ['a film', film],
  ['a past programme', pastProgramme],
])(
  'at its second wait %s goes on with a picture that the line can carry',
  async (_what, request) => {
    const stage = await play(request, several);
    await runDry(stage);
    expect(stage.commands).toEqual(['set cache-pause-wait 1']);
    await runDry(stage);
    expect(stage.commands.slice(1)).toEqual(['set vid 2', 'set aid 2', 'seek 0 relative+exact']);
    // The menu of sounds tells only what the viewer has chosen.
    expect(stage.player.view.chosenTracks).not.toHaveProperty('audio');
    // The same film opened again keeps the smaller picture; playing a request instead, even the
    // same one, forgets it.
    await stage.player.openPlayback();
    expect(await stage.load(several)).toMatchObject({ vid: '2', aid: '2' });
    await stage.player.playInstead(request);
    expect(await stage.load(several)).not.toHaveProperty('vid');
  },
);

test('a smaller picture that fails gives way to the best one, with the sound that was chosen', async () => {
  const stage = await play(film, several);
  stage.player.tracks.selectAudioTrack('3');
  for (let wait = 0; wait < 2; wait++) await runDry(stage);
  // The smaller picture brings its own sound 2, but the viewer's choice of 3 is remembered for the
  // opening after the failure.
  expect(stage.commands).toContain('set aid 2');
  await stage.fail('BROKEN_OFF', 'test');
  const chosen = await stage.load(several);
  expect(chosen).toMatchObject({ aid: '3' });
  expect(chosen).not.toHaveProperty('vid');
});

test('a channel is opened anew for a smaller picture, paused if it was, and the next one begins with the best', async () => {
  const stage = await play(channel, several);
  await runDry(stage);
  await stage.player.engine.pause();
  await stage.tell({ 'paused-for-cache': true });
  // The second opening comes from the second wait, and must not start a channel that the viewer
  // has paused.
  expect(stage.openings).toMatchObject([{ paused: false }, { paused: true }]);
  expect(await stage.load(several)).toMatchObject({ vid: '2', aid: '2' });
  await stage.player.channels.switchToLiveRequest(channelFor('next.m3u8'));
  expect(await stage.load(several)).not.toHaveProperty('vid');
  expect(stage.commands.join()).not.toContain('cache-pause-wait');
});

async function playSmall(): Promise<PlayerStage> {
  const stage = await play(channel, several);
  // The second wait opens the channel anew, and goOnSmall then answers that opening with the
  // smaller picture.
  for (let wait = 0; wait < 2; wait++) await runDry(stage);
  await goOnSmall(stage);
  return stage;
}

async function goOnSmall(stage: PlayerStage): Promise<void> {
  expect(await stage.load(playing(2))).toMatchObject({ vid: '2' });
  await stage.play();
  await stage.tell(playing(2));
}

test('a channel whose line was good for ten minutes plays the best picture again, but a pause loses nothing', async () => {
  const stage = await playSmall();
  await loadParts(stage, 9, 20);
  // Its clock begins anew.
  for (const isWaiting of [true, false]) await stage.tell({ 'paused-for-cache': isWaiting });
  await stage.player.engine.pause();
  await loadParts(stage, 2, 20);
  await stage.player.engine.play();
  await loadParts(stage, 1, 20);
  // The first opening and the one for the smaller picture: the two paused minutes haven't brought
  // a third.
  expect(stage.openings).toHaveLength(2);
  // No sign of a better line by itself.
  stage.player.liveDrift.catchUpToLiveEdge();
  await goOnSmall(stage);
  await loadParts(stage, 1, 20);
  // The third opening was the catch-up, still with the small picture; the fourth returns to the
  // best one.
  expect(stage.openings).toHaveLength(4);
  expect(await stage.load(several)).toMatchObject({ vid: '3', aid: '3' });
});

test.each([
  ['that can just carry it', 2, []],
  ['that has become good', 20, ['set vid 3', 'set aid 3', 'seek 0 relative+exact']],
])(
  'after ten minutes a past programme has the picture for a line %s',
  async (_what, speed, expected) => {
    const stage = await play(pastProgramme, several);
    await runDry(stage);
    // Together with runDry this makes the second wait, at which the smaller picture is chosen.
    for (const isWaiting of [true, false]) await stage.tell({ 'paused-for-cache': isWaiting });
    await stage.tell(playing(2));
    stage.commands.splice(0);
    // Its clock begins anew.
    for (const seconds of [0, 90_000]) await stage.tell({ 'demuxer-cache-time': seconds });
    // With the half minute of parts that follows, 620 seconds pass, just over the ten minutes.
    stage.time.standBy(590_000);
    await loadParts(stage, 0.5, speed);
    expect(stage.commands).toEqual(expected);
  },
);

test('a line that is good for a small picture only is seldom tried with larger ones', async () => {
  const stage = await play(pastProgramme, several);
  const triedWithin = async (minutes: number) => {
    await runDry(stage);
    for (const isWaiting of [true, false]) await stage.tell({ 'paused-for-cache': isWaiting });
    await stage.tell(playing(2));
    stage.commands.splice(0);
    // For 10 minutes, 9.6 pass here and 0.5 with parts, so the span is just exceeded.
    stage.time.standBy((minutes - 0.4) * 60_000);
    await loadParts(stage, 0.5, 20);
    // The largest picture is told as selected again, so the next round starts from it.
    await stage.tell(several);
    return stage.commands.some((text) => text.startsWith('set vid'));
  };
  expect(await triedWithin(10)).toBe(true);
  // Once the larger picture has run dry again, ten minutes no longer suffice for another try, but
  // twenty do.
  expect(await triedWithin(10)).toBe(false);
  expect(await triedWithin(20)).toBe(true);
});

test.each([
  ['falls silent', 10],
  ['lets only little through between two silences', 0.2],
])('a good line keeps the best picture, however often its server %s', async (_what, share) => {
  const stage = await play(channel, several);
  for (let silence = 0; silence < 4; silence++) {
    await stage.tell({ 'paused-for-cache': true });
    // For 7 seconds nothing comes at all. Then one second brings 10 seconds of film, or 0.2 in the
    // other case; neither may count as a slow line.
    await stage.time.pass(7000);
    await load(stage, 1, share);
    await stage.tell({ 'paused-for-cache': false });
    await load(stage, 3, 0);
  }
  expect(stage.openings).toHaveLength(1);
});

test('a server that sends about as fast as a film plays is no slow line', async () => {
  const stage = await play(film, several);
  // At 0.95 the film still runs dry, but four waits leave the picture alone, where two at 0.8
  // would change it.
  for (let wait = 0; wait < 4; wait++) await runDry(stage, 0.95);
  expect(stage.commands.join()).not.toContain('vid');
});
