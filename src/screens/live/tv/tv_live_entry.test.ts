/*
 * Checks the way into live television on a TV with a real router and a clock that the tests move
 * by hand. The route says when the player appears and where Back leads, and the `settle` spy says
 * whether the page had to show itself. Time stands still unless a test passes it, which makes the
 * launch delay exact to the millisecond.
 */
import { beforeEach, expect, test, vi } from 'vitest';
import { currentPlaybackProvider } from '../../../catalog/playback/current_playback.ts';
import { liveChannelFailureProvider } from '../../../live/channels/live_channel_failure.ts';
import { liveReturnRouteProvider } from '../../../live/channels/live_return_route.ts';
import { instantKind } from '../../../platform/navigator/page.ts';
import { Router } from '../../../platform/navigator/router.ts';
import { requestFor } from '../../../player/testing/player_stage.ts';
import { liveChannel, LiveStage } from '../testing/live_stage.ts';
import { TvLiveEntry } from './tv_live_entry.ts';

let stage: LiveStage;
let router: Router;
let settle: ReturnType<typeof vi.fn<() => void>>;
let entry: TvLiveEntry;

beforeEach(() => {
  stage = new LiveStage();
  stage.surface = 'tv';
  stage.last = liveChannel('a');
  // Where leaving the player should lead; it differs from the initial '/live', so that a return is
  // visible in the path.
  stage.providers.read(liveReturnRouteProvider.notifier).set('/search');
  const page = () => ({ kind: instantKind, content: null });
  router = new Router({
    routes: ['/live', '/player', '/search', '/profiles'].map((path) => ({ path, page })),
    errorPage: page,
    initialLocation: '/live',
  });
  settle = vi.fn<() => void>();
  // Built last, because the launch delay counts from construction.
  entry = new TvLiveEntry(stage.providers, router, settle);
});

const path = () => router.state.path;
const isPlaying = () => vi.waitFor(() => expect(stage.playing).toEqual(['a', 'a']));

test('the last channel has its player after 300 ms, and Back leads past the live page', async () => {
  // Not awaited here: the promise is fulfilled only after the player has been left again.
  const ended = entry.autoResumeLastChannel();
  await isPlaying();
  // 299 of the 300 ms leave 1 ms to wait, so the live page is still there; the next millisecond
  // brings the player.
  await stage.time.pass(299);
  expect(path()).toBe('/live');
  await stage.time.pass(1);
  expect(path()).toBe('/player');
  // Back uncovers '/live' for a moment, and the entry goes on from there to '/search'. It does not
  // settle, as the page is being left.
  router.pop();
  await ended;
  expect(path()).toBe('/search');
  expect(settle).not.toHaveBeenCalled();
});

test('a channel that failed last waits in its player for a key', async () => {
  // The failure is marked by channel id, and it is the same id as that of the channel to resume.
  stage.providers.read(liveChannelFailureProvider.notifier).mark(liveChannel('a').id);
  const push = vi.spyOn(router, 'push');
  void entry.autoResumeLastChannel();
  await isPlaying();
  await stage.time.pass(300);
  expect(push).toHaveBeenCalledWith('/player', expect.objectContaining({ startHeld: true }));
});

test.each([
  ['there is no channel', () => void (stage.last = undefined)],
  ['this is no TV', () => void (stage.surface = 'desktop')],
  [
    'a film plays',
    () => stage.providers.read(currentPlaybackProvider.notifier).open(requestFor('film')),
  ],
  [
    'the account refuses it',
    () => void stage.leases.beginMainPlayback.mockRejectedValue(new Error('Busy')),
  ],
])('the page shows itself when %s', async (_why, prepare) => {
  // Each preparation undoes one condition for starting by itself, on top of the common setup.
  prepare();
  await entry.autoResumeLastChannel();
  expect(settle).toHaveBeenCalledOnce();
  expect(path()).toBe('/live');
});

test('the page shows itself to whoever left the player for elsewhere and comes back', async () => {
  const ended = entry.autoResumeLastChannel();
  await isPlaying();
  await stage.time.pass(300);
  // The player is replaced, so the path is not '/live' when it has gone. The entry must not lead
  // to '/search' then, but it settles, so that the live page below has something to show on
  // return.
  void router.replace('/profiles');
  await ended;
  expect(path()).toBe('/profiles');
  expect(settle).toHaveBeenCalledOnce();
});

test('of two openings the newer one shows its player, and what it plays is left alone', async () => {
  void entry.autoResumeLastChannel();
  await isPlaying();
  const answer = stage.holdLease();
  // Begins while the first opening still waits for its 300 ms. That one is outdated when the time
  // is up, so the path stays '/live' until the held lease is answered.
  void entry.openPickedChannel(liveChannel('a'));
  await stage.time.pass(300);
  expect(path()).toBe('/live');
  answer();
  await vi.waitFor(() => expect(path()).toBe('/player'));
  // The player covers the page now, so this opening finds the path '/player' and may not push a
  // second one: the two entries are the live page and one player.
  await entry.openPickedChannel(liveChannel('a'));
  expect(router.entries).toHaveLength(2);
  expect(stage.playing).toEqual(['a', 'a']);
});

test('whoever leaves while the channel starts has no player, and nothing plays', async () => {
  const ended = entry.autoResumeLastChannel();
  await isPlaying();
  // Ended before the delay is over: the channel already plays, but its player has not been shown,
  // so the playback has to be given back.
  entry.end();
  router.go('/search');
  await stage.time.pass(300);
  await ended;
  expect(path()).toBe('/search');
  expect(stage.playing).toEqual([undefined, undefined]);
  expect(stage.steps.at(-1)).toBe('release');
});
