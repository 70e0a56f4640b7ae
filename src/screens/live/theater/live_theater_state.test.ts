/*
 * Runs the live page's state against a staged set of providers and checks what plays, which view
 * is shown and in what order the steps of a start happen. A test prepares the stage, opens a page,
 * which looks for the last channel one frame later, and then picks, retries, ends or closes.
 * Starts can be held open through the stage, so that a test can act while one is still under way.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { currentPlaybackProvider } from '../../../catalog/playback/current_playback.ts';
import { PlaybackConflictException } from '../../../core/errors/value_validation_errors.ts';
import { currentLiveChannelProvider } from '../../../live/channels/current_live_channel.ts';
import { liveSearchQueryProvider } from '../../../live/channels/live_search_query.ts';
import { afterNextFrame } from '../../../platform/frames/after_next_frame.ts';
import { requestFor } from '../../../player/testing/player_stage.ts';
import { startLiveChannelPlayback } from '../start/live_starts.ts';
import { liveChannel, LiveStage } from '../testing/live_stage.ts';
import { LiveTheaterState } from './live_theater_state.ts';

let stage: LiveStage;
let openChannelPicker: ReturnType<typeof vi.fn<() => void>>;
const closings: (() => void)[] = [];

beforeEach(() => {
  stage = new LiveStage();
  openChannelPicker = vi.fn<() => void>();
});
afterEach(() => {
  // `splice(0)` empties the list as it hands it out, so the next test starts with none. A page
  // that a test has closed itself is closed again here, so closing twice has to stay harmless.
  for (const close of closings.splice(0)) close();
});

/** A live page of a desktop, which has looked for the last channel. */
async function openTheater(): Promise<{ theater: LiveTheaterState; close: () => void }> {
  const theater = new LiveTheaterState(stage.providers, { openChannelPicker });
  const close = theater.open();
  closings.push(close);
  // The view is busy from its construction on, so this waits for the search for the last channel
  // and, if there is one, for its start as well.
  await vi.waitFor(() => expect(theater.view.isBusy).toBe(false));
  return { theater, close };
}

const pick = (name: string, channelIds?: readonly string[]) => ({
  channel: liveChannel(name),
  channelIds,
});

test('the last channel plays by itself, with its list over it', async () => {
  stage.last = liveChannel('a');
  const { theater } = await openTheater();
  expect(stage.playing).toEqual(['a', 'a']);
  expect(theater.opensList).toBe(true);
  expect(openChannelPicker).not.toHaveBeenCalled();
});

test.each([
  ['nothing was watched yet', undefined],
  ['the last channel is for adults', liveChannel('a', { isAdult: true })],
  ['another device remembers a heading', liveChannel('*** UK ENTERTAINMENT ***')],
])('people choose when %s, and only the first time by themselves', async (_why, last) => {
  stage.last = last;
  const { theater } = await openTheater();
  expect(theater.view.idle.kind).toBe('firstRun');
  await vi.waitFor(() => expect(openChannelPicker).toHaveBeenCalledOnce());
  // A second look finds no channel either, yet the picker stays at one call because the state
  // remembers having scheduled it.
  await theater.resumeLastChannel();
  expect(stage.playing).toEqual([undefined, undefined]);
  expect(openChannelPicker).toHaveBeenCalledOnce();
});

test.each([
  ['a last channel', liveChannel('a')],
  ['none', undefined],
])('with %s no list opens by itself over what a search has found', async (_which, last) => {
  stage.last = last;
  stage.providers.read(liveSearchQueryProvider.notifier).set('news');
  const { theater } = await openTheater();
  // The picker would open one frame after the search for a channel has ended. Without this wait
  // the check below could pass before that frame had come.
  await new Promise<void>((resolve) => void afterNextFrame(resolve));
  expect(theater.opensList).toBe(false);
  expect(openChannelPicker).not.toHaveBeenCalled();
});

test('of channels picked while one starts the last one follows, and no failure before it is shown', async () => {
  const { theater } = await openTheater();
  const answer = stage.holdLease();
  const first = theater.playChannel(pick('a'));
  // Neither this call nor the next waits for the lease: while 'a' is starting they only leave
  // their selection behind and return. 'c' overwrites 'b', which is why no step below names 'b'.
  await theater.playChannel(pick('b'));
  await theater.playChannel(pick('c', ['c', 'd']));
  expect(theater.view.isBusy).toBe(true);
  answer();
  // The first call also starts what was left pending, so its promise covers 'c' too.
  await first;
  expect(stage.playing).toEqual(['c', 'c']);
  expect(stage.providers.read(currentLiveChannelProvider)?.channelIds).toEqual(['c', 'd']);
  expect(stage.steps).toEqual(['remember a', 'release', 'switch c', 'remember c']);
});

test('a refused channel is said to be, and tried again with its list', async () => {
  const { theater } = await openTheater();
  const busy = new PlaybackConflictException('Busy');
  stage.leases.beginMainPlayback.mockRejectedValueOnce(busy);
  await theater.playChannel(pick('a', ['a', 'b']));
  expect(theater.view).toEqual({ isBusy: false, idle: { kind: 'conflict', error: busy } });
  // The refusal was for one call only, so the retry succeeds; it repeats the whole selection,
  // including the list of ids.
  theater.retry();
  await vi.waitFor(() => expect(stage.playing).toEqual(['a', 'a']));
  expect(stage.providers.read(currentLiveChannelProvider)?.channelIds).toEqual(['a', 'b']);
});

test.each(['here', 'before'])('a channel started %s that ends can be resumed', async (place) => {
  const start = { channel: liveChannel('a') };
  // Here the playback is older than the page, which then starts nothing and only notes 'stopped'
  // as what to show once it ends.
  if (place === 'before') await startLiveChannelPlayback(stage.providers, start);
  const { theater } = await openTheater();
  if (place === 'here') await theater.playChannel(start);
  stage.providers.read(currentPlaybackProvider.notifier).clear();
  expect(theater.view).toEqual({ isBusy: false, idle: { kind: 'stopped' } });
});

test.each(['plays', 'starts'])('whoever leaves while a channel %s ends it', async (moment) => {
  const { theater, close } = await openTheater();
  const answer = stage.holdLease();
  const started = theater.playChannel(pick('a'));
  if (moment === 'plays') {
    answer();
    await started;
  }
  // When 'a' already plays, closing notes its request and ends it a frame later. When 'a' is still
  // starting there is nothing to note yet, and the start itself cleans up once it has its request.
  // Both ways lead to the same steps.
  close();
  answer();
  await started;
  await vi.waitFor(() => expect(stage.playing).toEqual([undefined, undefined]));
  expect(stage.steps).toEqual(['remember a', 'release']);
});

test('leaving ends neither what another live page shows nor what began since', async () => {
  const { theater, close } = await openTheater();
  await theater.playChannel(pick('a'));
  const other = await openTheater();
  close();
  await vi.waitFor(() => expect(stage.playing).toEqual(['a', 'a']));
  other.close();
  // The film begins before the frame in which the closed page cleans up. What plays then is no
  // longer the request noted at closing, so it goes on, and the steps contain no 'release'.
  stage.providers.read(currentPlaybackProvider.notifier).open(requestFor('film'));
  await new Promise<void>((resolve) => void afterNextFrame(resolve));
  expect(stage.playing[0]).toBe('film');
  expect(stage.steps).toEqual(['begin a', 'remember a']);
});
