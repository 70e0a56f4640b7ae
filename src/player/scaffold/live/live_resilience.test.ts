/*
 * Plays channels on a stage where the test tells the engine's properties and moves the time, then
 * reads what was opened, which commands were sent and what the view shows. The first tests cover
 * channels that end, break off or stand still, and when these are opened anew. The later ones
 * cover how far a channel lags behind the present, and how much is skipped when its server sends a
 * stretch twice. Positions are told in seconds, while the player reckons in milliseconds.
 */
import { expect, test, vi } from 'vitest';
import { channelFor, PlayerStage } from '../../testing/player_stage.ts';
import type { PlayerInputs } from '../player_inputs.ts';

const hls = channelFor('live.M3U8');

async function end(stage: PlayerStage): Promise<void> {
  await stage.tell({ 'eof-reached': true });
}

test('a channel that ends four times is opened anew three times, and then fails', async () => {
  const stage = new PlayerStage(hls);
  await stage.play();
  // All three restarts fall within some 6 s, so no quiet time gives the channel new ones, and its
  // fourth end is final.
  for (const [restarts, delay] of [250, 2000, 4000].entries()) {
    await end(stage);
    expect(stage.player.view).toMatchObject({ isOpening: true, isReconnecting: true });
    await stage.time.pass(delay - 1);
    expect(stage.openings).toHaveLength(restarts + 1);
    await stage.time.pass(1);
    expect(stage.openings).toHaveLength(restarts + 2);
    expect(stage.player.view.isReconnecting).toBe(true);
    await stage.play();
    expect(stage.player.view).toMatchObject({ isOpening: false, isReconnecting: false });
  }
  await end(stage);
  expect(stage.player.view.failure).toBe('interrupted');
  // This option lets a playlist start at its last segment. The first opening goes without it, the
  // three restarts have it.
  const edges = stage.openings.map(({ options }) =>
    options?.['demuxer-lavf-o']?.includes('live_start_index=-1'),
  );
  expect(edges).toEqual([false, true, true, true]);
});

test('the channel that is chosen in place of one that ended is only opened', async () => {
  const stage = new PlayerStage(hls);
  await stage.play();
  await end(stage);
  // Chosen while the restart of the old channel is still pending, so the new one must not inherit
  // the sign of reconnecting.
  await stage.player.channels.switchToLiveRequest(channelFor('next.ts'));
  expect(stage.player.view).toMatchObject({ isOpening: true, isReconnecting: false });
});

test('a channel names its present programme a few seconds after standby', async () => {
  const channel = { channelId: '1', channelName: 'One', groupTitle: 'News', isFavorite: false };
  let nowTitle = 'Evening Quay';
  const stage = new PlayerStage(hls, { liveOsdInfo: async () => ({ ...channel, nowTitle }) });
  await stage.play();
  expect(stage.player.view.liveOsdInfo).toMatchObject({ nowTitle });
  await stage.time.pass(4000);
  nowTitle = 'Morning Quay';
  stage.time.standBy(8 * 3_600_000);
  // One full refresh interval: however much of it was left before standby, the programme has been
  // asked for again by now.
  await stage.time.pass(5000);
  expect(stage.player.view.liveOsdInfo).toMatchObject({ nowTitle });
});

test('a channel that standby has broken off is opened anew once, as if nothing had failed', async () => {
  const stage = new PlayerStage(hls);
  await stage.play({ at: 10 });
  await stage.tell({ 'time-pos': 11 });
  stage.time.standBy(8 * 3_600_000);
  await stage.fail('BROKEN_OFF', 'Connection reset');
  // An ordinary restart would show as reconnecting; this one does not, though the engine told of a
  // failure.
  expect(stage.openings).toHaveLength(2);
  expect(stage.player.view).toMatchObject({ isOpening: true, isReconnecting: false });
});

test('a channel that stands still is opened anew, but not while it still gets data', async () => {
  const stage = new PlayerStage(hls);
  await stage.play({ at: 10 });
  await stage.tell({ 'demuxer-cache-time': 11, 'paused-for-cache': true });
  await stage.time.pass(20_000);
  await stage.tell({ 'demuxer-cache-time': 12 });
  // Makes 49 s of standing still in all, but the second of data that came after 20 s has put the
  // restart off.
  await stage.time.pass(29_000);
  expect(stage.openings).toHaveLength(1);
  await stage.time.pass(2000);
  expect(stage.openings).toHaveLength(2);
});

test('a radio channel that stands still is opened anew, though it has neither length nor picture', async () => {
  const stage = new PlayerStage(hls);
  await stage.tell({ 'paused-for-cache': false, seeking: false, 'time-pos': 10 });
  // Neither a length nor a picture was told before this, so the watch over a channel that stands
  // still must do without them.
  await stage.tell({ 'demuxer-cache-time': 10, 'paused-for-cache': true });
  await stage.time.pass(25_250);
  expect(stage.openings).toHaveLength(2);
});

test.each([
  ['ended', {}],
  ['changed its codec', { 'paused-for-cache': true }],
])('a channel whose sound has %s is opened anew, whoever decodes', async (_what, state) => {
  const stage = new PlayerStage(channelFor('1.ts'));
  stage.properties['hwdec-current'] = 'no';
  await stage.play({ at: 10 });
  await stage.time.pass(2000);
  await stage.tell({ 'time-pos': 12, ...state });
  // Data keep coming while the position stays at 12: the channel is 34 s and then 40 s ahead of
  // what plays, so this is no lack of data.
  for (const loaded of [46, 52]) {
    await stage.tell({ 'demuxer-cache-time': loaded });
    await stage.time.pass(6000);
  }
  expect(stage.openings).toHaveLength(2);
  // A restart is the whole remedy: the player has not turned to software decoding because of the
  // silence.
  expect(stage.player.decoding.usesSoftware).toBe(false);
});

test('waits that add up lead to a way back to the present; the first one counts for nothing', async () => {
  const stage = new PlayerStage(hls);
  // Longer than the 15 s that make a channel late, but spent while it was still opening, when
  // stalls are not counted.
  await stage.time.pass(20_000);
  await stage.play();
  // The second wait needs 5 s more to reach 15, and its timer rings 100 ms after that, so 5.2 s is
  // just enough.
  for (const [seconds, isBehind] of [
    [10, false],
    [5.2, true],
  ] as const) {
    await stage.tell({ 'paused-for-cache': true });
    await stage.time.pass(seconds * 1000);
    expect(stage.player.view.isBehindLive).toBe(isBehind);
    await stage.tell({ 'paused-for-cache': false });
  }
  stage.player.liveDrift.catchUpToLiveEdge();
  await stage.settle();
  expect(stage.player.view.isBehindLive).toBe(false);
  expect(stage.openings).toHaveLength(2);
});

test.each([
  ['played is live again', false, { openings: 2, isBehindLive: false }],
  ['was paused waits to be', true, { openings: 1, isBehindLive: true }],
])('after a sleep a channel that %s', async (_name, pause, expected) => {
  const stage = new PlayerStage(hls);
  await stage.play({ at: 10 });
  await stage.tell({ 'time-pos': 11, pause });
  // A channel that played has a last moment of playing, and a gap of 15 s or more after it leads
  // to the live edge. A pause clears that moment, so the paused channel is not opened again, but
  // its 180 s count as a stall and show it as behind.
  stage.time.sleep(180_000);
  await stage.tell({ pause: false, 'time-pos': 11.1 });
  const { isBehindLive } = stage.player.view;
  expect({ openings: stage.openings.length, isBehindLive }).toEqual(expected);
});

/** Its server begins anew 16 s earlier. */
async function sendTwice(stage: PlayerStage, loaded: number): Promise<void> {
  await stage.tell({ 'time-pos': 46, 'demuxer-cache-time': loaded });
  await stage.tell({ 'time-pos': 30 });
  // The skip is decided only after this delay, from the position and the loaded data of that
  // moment.
  await stage.time.pass(1500);
}

// The jump from 46 to 30 is 16 s. With 70 loaded the lead is 40 s, of which 12 are kept: 30 + 28 =
// 58. With 55 the lead is 25 s and keeping 12 would skip only 13, less than the jump, so the whole
// 16 are skipped, to 46.
test.each([
  ['what a server sends twice is skipped', 'mpegts', 70, ['seek 58 absolute+exact']],
  ['a skip leads behind all that has played', 'mpegts', 55, ['seek 46 absolute+exact']],
  ['parts never come twice: a jump back is a new clock', 'hls', 70, []],
])('%s', async (_name, format, loaded, commands) => {
  const stage = new PlayerStage(channelFor('1'));
  await stage.play({ at: 40 });
  await stage.tell({ 'file-format': format });
  // Jumps in the first 5 s after an opening are ignored, so the server may begin anew only after
  // that.
  await stage.time.pass(6000);
  await sendTwice(stage, loaded);
  expect(stage.commands).toEqual(commands);
});

const paused = { pause: true };
const waiting = { 'paused-for-cache': true };
const playing = { pause: false, 'paused-for-cache': false };

// With 200 loaded and the position at 30 the lead is 170 s. Less the 12 that are kept, 158 are
// skipped, to 188. A pause is taken off as well: 60 s leave 98, to 128. After 600 s nothing would
// be left to skip, so the jump of 16 s is the least, to 46.
test.each([
  ['a wait for data is none', [[waiting, 10]], 'seek 188'],
  [
    'two of them add up',
    [
      [paused, 20],
      [playing, 1],
      [paused, 40],
    ],
    'seek 128',
  ],
  [
    'it lasts until the channel plays again',
    [
      [paused, 50],
      [{ ...waiting, pause: false }, 10],
    ],
    'seek 128',
  ],
  ['it may be longer than what is loaded', [[paused, 600]], 'seek 46'],
] as const)(
  'what came in a pause is kept when a server reconnects: %s',
  async (_what, steps, seek) => {
    const stage = new PlayerStage(channelFor('1'));
    await stage.play({ at: 40 });
    await stage.time.pass(6000);
    for (const [state, seconds] of steps) {
      await stage.tell(state);
      await stage.time.pass(seconds * 1000);
    }
    // Ends the pause, which is counted until the channel both plays and has data.
    await stage.tell(playing);
    await sendTwice(stage, 200);
    expect(stage.commands).toEqual([`${seek} absolute+exact`]);
  },
);

test('what came in a pause is kept when a server reconnects with a new clock', async () => {
  const stage = new PlayerStage(channelFor('1'));
  await stage.play({ at: 40 });
  await stage.tell(paused);
  await stage.time.pass(160_000);
  await stage.tell({ ...playing, 'time-pos': 46, 'demuxer-cache-time': 170 });
  await stage.tell({ 'time-pos': 0 });
  await stage.time.pass(1500);
  // At position 0 the clock may be new, so the lead must exceed the jump and the pause together:
  // 170 s are less than 46 + 160. Measured against the jump alone, 46 s that the viewer has not
  // seen would be skipped.
  expect(stage.commands).toEqual([]);
});

test('a pause counts for nothing once a channel was led back to the present', async () => {
  const stage = new PlayerStage(channelFor('1'));
  await stage.play({ at: 40 });
  await stage.tell(paused);
  await stage.time.pass(60_000);
  stage.player.liveDrift.catchUpToLiveEdge();
  await stage.play({ at: 40 });
  await stage.time.pass(6000);
  await sendTwice(stage, 200);
  // The same place as without a pause; had the 60 s outlived the new opening, it would be 128.
  expect(stage.commands).toEqual(['seek 188 absolute+exact']);
});

test('channels are changed one at a time, and the page hears which source plays', async () => {
  const found = [channelFor('2.ts'), channelFor('3.ts', { sourceId: 'other' }), undefined];
  const adjacentLiveChannel = vi.fn<NonNullable<PlayerInputs['adjacentLiveChannel']>>(async () =>
    found.shift(),
  );
  const stage = new PlayerStage(channelFor('1.ts'), { adjacentLiveChannel });
  const { channels } = stage.player;
  // The second call finds the first still asking and gives up without a question, so 3.ts is left
  // for the next press.
  await Promise.all([channels.zapAdjacentChannel(1), channels.zapAdjacentChannel(1)]);
  expect(stage.opened).toEqual(['1.ts', '2.ts']);
  expect(stage.reports.onLiveChannelSwitched).toHaveBeenCalledOnce();
  await channels.zapAdjacentChannel(-1);
  expect(stage.reports.onRequestChanged).toHaveBeenCalledOnce();
  // The app finds no channel this time, so 3.ts plays on, and the flash still seen below is the
  // one from its opening.
  await channels.zapAdjacentChannel(1);
  expect(stage.opened).toEqual(['1.ts', '2.ts', '3.ts']);
  expect(stage.player.view.isChannelFlashing).toBe(true);
  await stage.time.pass(4000);
  expect(stage.player.view.isChannelFlashing).toBe(false);
});
