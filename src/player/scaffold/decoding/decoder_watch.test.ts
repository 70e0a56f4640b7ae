/*
 * Drives a whole player on a stage whose clock and engine the tests steer, and judges the decoder
 * watch mostly by the number of openings. One opening means that playback was left alone; a second
 * one means that software decoding, a live restart or a new engine took over. Properties, log
 * lines and failures are set first, then time passes or the stage settles.
 */
import { expect, test } from 'vitest';
import { channelFor, PlayerStage, requestFor } from '../../testing/player_stage.ts';

const severe = { prefix: 'vd', level: 'error', text: 'Could not decode' } as const;
const never = new Promise<never>(() => undefined);

const decoders = (stage: PlayerStage) => stage.openings.map(({ options }) => options?.['hwdec']);

test('three complaints of a hardware decoder lead to software, once, at the same place', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 60 });
  // The third line passes the limit of two. The other three ask the engine as well, before it has
  // answered, and must not cause a third opening.
  for (let line = 0; line < 6; line++) stage.log(severe);
  await stage.settle();
  expect(decoders(stage)).toEqual(['auto-copy', 'no']);
  expect(stage.openings[1]!.startMs).toBe(60_000);
  for (let line = 0; line < 6; line++) stage.log(severe);
  await stage.settle();
  expect(stage.openings).toHaveLength(2);
});

test('complaints count for nothing where software decodes anyway', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  stage.properties['hwdec-current'] = 'no';
  stage.properties['decoder-frame-drop-count'] = '200';
  await stage.play();
  for (let line = 0; line < 6; line++) stage.log(severe);
  await stage.time.pass(60_000);
  expect(stage.openings).toHaveLength(1);
});

// More than 10 are needed, and the count is read after 4 seconds: 10 lost pictures change nothing,
// 11 lead to a second opening.
test.each([
  ['10', 1],
  ['11', 2],
])('with %s lost pictures there are %i openings', async (count, openings) => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  stage.properties['decoder-frame-drop-count'] = count;
  await stage.play();
  await stage.time.pass(4500);
  expect(stage.openings).toHaveLength(openings);
});

// At position 60 with 90 loaded there are 30 seconds ahead, so the standing picture is a stall.
// With 60.5 loaded it is half a second, less than the 5 that are needed, and so a wait for data.
test.each([
  ['stands still although much is loaded', { 'demuxer-cache-time': 90 }, 2],
  ['waits for data', { 'paused-for-cache': true, 'demuxer-cache-time': 60.5 }, 1],
  ['is paused', { pause: true }, 1],
])('a picture that %s', async (_name, state, openings) => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 55 });
  await stage.time.pass(2000);
  await stage.tell({ 'time-pos': 60, ...state });
  await stage.time.pass(12_000);
  expect(stage.openings).toHaveLength(openings);
});

// The clock jumps from 40 back to -30. A different position counts as progress even when it is
// earlier, so a step of 1 never stalls, while a step of 0 passes the limit of 8 seconds.
test.each([
  ['goes on', 1, 1],
  ['stands still', 0, 2],
])('a channel whose clock begins anew, and that %s', async (_name, step, openings) => {
  const stage = new PlayerStage(channelFor('1'));
  await stage.play({ at: 40 });
  await stage.time.pass(2000);
  for (let second = 0; second < 12; second++) {
    await stage.tell({ 'time-pos': -30 + second * step, 'demuxer-cache-time': -10 });
    await stage.time.pass(1000);
  }
  expect(stage.openings).toHaveLength(openings);
});

test('a device that has slept takes no decoder for dead', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 55 });
  await stage.time.pass(2000);
  // The clock leaps 3 minutes between two looks. The look after that counts the picture as
  // standing for 2 seconds, not for 182.
  stage.time.sleep(180_000);
  await stage.time.pass(2000);
  expect(stage.openings).toHaveLength(1);
});

test('an engine that hangs is replaced, and the film goes on', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 60 });
  // This question is never answered, so the watch gets further only if the wait for it is limited.
  stage.properties['hwdec-current'] = never;
  await stage.time.pass(30_000);
  expect(stage.restart).toHaveBeenCalledOnce();
  expect(stage.openings.map(({ startMs }) => startMs)).toEqual([undefined, 60_000]);
});

test('a killed engine is replaced once, whoever decodes', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'), { decoder: 'software' });
  await stage.play({ at: 60 });
  await stage.fail('ENGINE_FAILED', 'The process of the media engine ended');
  expect(stage.openings.map(({ startMs }) => startMs)).toEqual([undefined, 60_000]);
  await stage.fail('ENGINE_FAILED', 'The process of the media engine ended');
  await stage.time.pass(5000);
  expect(stage.openings).toHaveLength(2);
  expect(stage.player.view.failure).toBe('unknown');
});
