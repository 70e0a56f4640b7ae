/*
 * The page's leave to play is followed here through its two reports: onRest, when the player gives
 * it back, and onRequestChanged, when the player asks for it again. Mocks play the page's part: a
 * rejected promise is a refusal, and one left open keeps the player waiting until the test
 * resolves it. What was opened and which commands reached the engine show whether the player
 * waited.
 */
import { expect, test } from 'vitest';
import { withResolvers } from '../../platform/providers/with_resolvers.ts';
import { channelFor, PlayerStage, requestFor } from '../testing/player_stage.ts';

const atEnd = { 'time-pos': 599.9, 'eof-reached': true };
const seeksOf = ({ commands }: PlayerStage) => commands.filter((word) => word.startsWith('seek'));

test('a film that is over gives way to other devices, and asks before it plays again', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  const { player, reports } = stage;
  await stage.play({ at: 60 });
  await stage.tell({ pause: true });
  expect(reports.onRest).not.toHaveBeenCalled();
  await stage.tell({ pause: false, ...atEnd });
  expect(reports.onRest).toHaveBeenCalledExactlyOnceWith('ended');
  await stage.time.pass(10_000);
  // The controls usually hide within this time; at the end of a film they stay, and further down
  // they hide again once it plays.
  expect(player.view.areControlsShown).toBe(true);

  player.transport.togglePlayPause();
  await stage.tell({ 'time-pos': 0.1, 'eof-reached': false });
  expect(reports.onRequestChanged).toHaveBeenCalledOnce();
  expect(seeksOf(stage)).toEqual(['seek 0 absolute+exact']);
  await stage.time.pass(10_000);
  expect(player.view.areControlsShown).toBe(false);

  await stage.tell(atEnd);
  reports.onRequestChanged.mockRejectedValueOnce(new Error('PLAYBACK_CONFLICT'));
  player.transport.skipBy(-10);
  await stage.settle();
  // The one seek is that of the earlier replay. The skip by -10 waits for the leave, and after the
  // refusal it is dropped.
  expect(seeksOf(stage)).toHaveLength(1);
  expect(stage.commands.at(-1)).toBe('stop');
  expect(player.view.failure).toBe('refused');
});

test('an episode that leads on by itself gives way to nobody', async () => {
  const identity = { provider: 'tmdb', mediaType: 'episode', contentId: '7' };
  const onNextEpisode = async () => requestFor('2.mkv', { identity });
  const stage = new PlayerStage(requestFor('1.mkv', { identity }), { onNextEpisode });
  await stage.play({ at: 590 });
  await stage.tell(atEnd);
  expect(stage.opened).toEqual(['1.mkv', '2.mkv']);
  // While the next episode is on its way the navigation is busy, and giveBackAtEnd then keeps the
  // leave.
  expect(stage.reports.onRest).not.toHaveBeenCalled();
});

test.each([
  ['goes on if it may', undefined],
  ['stops when another device plays', 'refused'],
])('a stream that recovers beneath the failure view %s', async (_what, failure) => {
  const stage = new PlayerStage(requestFor('a.mkv'), { decoder: 'software' });
  const { player, reports } = stage;
  await stage.play({ at: 60 });
  player.failures.handlePlaybackError('Connection reset');
  expect(reports.onRest).toHaveBeenCalledExactlyOnceWith('idle');
  if (failure) reports.onRequestChanged.mockRejectedValueOnce(new Error('PLAYBACK_CONFLICT'));
  // A new position shows that the stream runs again. The leave went back with the failure, so the
  // page is asked once more, and its answer decides between clearing the view and stopping the
  // engine.
  await stage.tell({ 'time-pos': 61 });
  expect(reports.onRequestChanged).toHaveBeenCalledOnce();
  expect(player.view.failure).toBe(failure);
  expect(stage.commands.includes('stop')).toBe(failure !== undefined);
});

test('a film is tried again although the page still thinks about the first try', async () => {
  const others = [requestFor('b.mkv')];
  const onNextCandidate = async () => others.shift();
  const stage = new PlayerStage(requestFor('a.mkv'), { onNextCandidate });
  const answers = [withResolvers<void>(), withResolvers<void>()];
  // The first promise answers the question put for b.mkv, the second the one put by the retry.
  for (const { promise } of answers) stage.reports.onRequestChanged.mockReturnValueOnce(promise);
  await stage.fail('OPEN_FAILED', 'HTTP error 503');
  await stage.fail('OPEN_FAILED', 'HTTP error 503');
  expect(stage.player.view.failure).toBe('unreachable');
  void stage.player.failures.retryAfterFailure();
  // Resolving the first answer opens nothing, since its question was dropped when the leave was
  // given back. Only the second lets a.mkv open again.
  for (const { resolve } of answers) {
    expect(stage.opened).toEqual(['a.mkv', 'b.mkv']);
    resolve();
    await stage.settle();
  }
  expect(stage.opened).toEqual(['a.mkv', 'b.mkv', 'a.mkv']);
});

test('a channel that failed is opened from where its source offers it now, once it may play', async () => {
  const moved = channelFor('moved.ts');
  const stage = new PlayerStage(channelFor('a.ts'), { presentLiveChannel: async () => moved });
  const leave = withResolvers<void>();
  stage.reports.onRequestChanged.mockReturnValueOnce(leave.promise);
  await stage.fail('OPEN_FAILED', 'HTTP error 404');
  await stage.time.pass(4000);
  const retried = stage.player.failures.retryAfterFailure();
  await stage.settle();
  expect(stage.opened).toEqual(['a.ts']);
  // The failure view gives way to the opening view before the page has answered, although nothing
  // is opened yet.
  expect(stage.player.view).toMatchObject({ failure: undefined, isOpening: true });
  leave.resolve();
  await retried;
  expect(stage.opened).toEqual(['a.ts', 'moved.ts']);
  // The page is asked about the channel's new address, not about the one that failed.
  expect(stage.reports.onRequestChanged).toHaveBeenCalledExactlyOnceWith(moved);
});
