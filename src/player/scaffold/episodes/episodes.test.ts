/*
 * Plays whole episodes on a stage and checks when the next one is announced, started, held back or
 * dropped. Most tests set a position near the end of an episode of 360 seconds, tell the engine's
 * next state and then compare the files that were opened. Where a search matters, the test keeps
 * its resolve function and answers at the moment it wants to examine. That shows how the
 * announcement, the searches and the lock of the navigation work on each other.
 */
import { expect, test, vi } from 'vitest';
import type { PlaybackEpisodeEntry } from '../../../catalog/candidates/playback_episode_entry.ts';
import type { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { type Outcome, withResolvers } from '../../../platform/providers/with_resolvers.ts';
import { PlayerStage, requestFor } from '../../testing/player_stage.ts';
import type { PlayerInputs } from '../player_inputs.ts';
import { upNextCardInfo } from './up_next_card_info.ts';

const identity = (episodeNumber: number) => ({
  provider: 'tmdb',
  mediaType: 'episode',
  contentId: '7',
  seasonNumber: 1,
  episodeNumber,
});

const entry = (episodeNumber: number): PlaybackEpisodeEntry => {
  const { url, title, headers, protocol } = requestFor(`${episodeNumber}.mkv`);
  const place = { seasonNumber: 1, episodeNumber, sourceId: 'source', sourceName: 'Source' };
  return { id: title, mediaKind: 'episode', url, title, headers, protocol, ...place };
};

/**
 * The list holds what follows: episode(1, 3) lists 2 and 3. Without a second argument it is empty,
 * so the next episode has to come from onNextEpisode.
 */
const episode = (number: number, last = number): PlaybackRequest =>
  requestFor(`${number}.mkv`, {
    identity: identity(number),
    episodes: Array.from({ length: last - number }, (_, index) => entry(number + index + 1)),
  });

const SIX_MINUTES = { duration: 360 };
const timing = { nextEpisodeTiming: 'beforeEnd' } as const;

// The countdown runs from 290 to 300, so 9.9 remaining seconds at 290.1 are shown as 10, and the
// start comes at 299.5 but not at 299.4. After three automatic starts the fourth episode asks
// whether anybody is watching, and even its end opens nothing more.
test('episodes start by themselves until nobody seems to watch', async () => {
  const stage = new PlayerStage(episode(1, 6), timing);
  for (const number of [1, 2, 3]) {
    await stage.play({ at: 289, ...SIX_MINUTES });
    expect(stage.player.view.upNext).toBeUndefined();
    await stage.tell({ 'time-pos': 290.1 });
    expect(stage.player.view.upNext).toMatchObject({ mode: 'countdown', secondsLeft: 10 });
    await stage.tell({ 'time-pos': 299.4 });
    expect(stage.openings).toHaveLength(number);
    await stage.tell({ 'time-pos': 299.5 });
    expect(stage.openings).toHaveLength(number + 1);
    // The last report is about the episode that was left. It counts as completed although 299.5 of
    // 360 seconds were played.
    const [request, progress] = stage.reports.onProgress.mock.lastCall!;
    expect([request.identity, progress.completed]).toEqual([identity(number), true]);
  }
  await stage.play({ at: 299.5, ...SIX_MINUTES });
  expect(stage.player.view.upNext).toMatchObject({ mode: 'stillWatching' });
  await stage.tell({ 'time-pos': 359.9, 'eof-reached': true });
  expect(stage.opened).toEqual(['1.mkv', '2.mkv', '3.mkv', '4.mkv']);
});

// The request found in advance has the old address. renewStream runs only at the switch, and its
// address is the one that must be opened.
test('the next episode begins where it lies by then, though it was found an hour before', async () => {
  const { url } = requestFor('2.mkv?fresh');
  const stage = new PlayerStage(episode(1), {
    onNextEpisode: async () => episode(2),
    renewStream: async (stream) => ({ ...stream, url }),
  });
  await stage.play({ at: 300 });
  await stage.player.episodes.playNextEpisode();
  expect(stage.opened).toEqual(['1.mkv', '2.mkv?fresh']);
});

test('who jumps past the time of the next episode sees the end of this one', async () => {
  const stage = new PlayerStage(episode(1, 2), timing);
  await stage.play({ at: 60, ...SIX_MINUTES });
  await stage.tell({ 'time-pos': 320 });
  // The jump to 320 skips the start at 300, so the countdown now leads to the end: 360 - 320 = 40
  // seconds are left, out of 360 - 290 = 70 in all.
  expect(stage.player.view.upNext).toMatchObject({ secondsLeft: 40, totalMs: 70_000 });
  stage.player.upNext.dismissUpNext();
  await stage.tell({ 'time-pos': 359.9 });
  expect(stage.openings).toHaveLength(1);
});

// The refusal holds for the present episode alone: its end opens nothing, yet the episode after it
// is announced again at 335.
test('who wants no next episode now hears of the one after that', async () => {
  const stage = new PlayerStage(episode(1, 3));
  await stage.play({ at: 335, ...SIX_MINUTES });
  stage.player.upNext.dismissUpNext();
  await stage.tell({ 'time-pos': 359.9, 'eof-reached': true });
  expect(stage.openings).toHaveLength(1);
  await stage.player.episodes.playNextEpisode();
  await stage.play({ at: 335, ...SIX_MINUTES });
  expect(stage.player.view.upNext).toMatchObject({ mode: 'countdown' });
});

test('without autoplay nothing starts, and without a length nothing is announced', async () => {
  const stage = new PlayerStage(episode(1, 2), { ...timing, autoplay: false });
  await stage.play({ at: 359.9, ...SIX_MINUTES });
  expect(stage.player.view.upNext).toMatchObject({ mode: 'manual' });
  expect(stage.openings).toHaveLength(1);

  // This stream reports a length of 28 seconds that must not be taken for its end: nothing is
  // announced at 27.9, and reaching the end does not make it completed.
  const endless = new PlayerStage(episode(1, 2), timing);
  await endless.tell({ 'file-format': 'mpegts', duration: 28, 'time-pos': 27.9 });
  await endless.tell({ 'eof-reached': true });
  expect(endless.player.view.upNext).toBeUndefined();
  expect(endless.reports.onProgress.mock.lastCall![1]).toMatchObject({ completed: false });
});

test('an episode that ends behind the list of episodes is followed once the list is closed', async () => {
  let close = (): void => undefined;
  const onEpisodePicker: PlayerInputs['onEpisodePicker'] = () =>
    new Promise((resolve) => {
      close = () => resolve(undefined);
    });
  const stage = new PlayerStage(episode(1, 2), { onEpisodePicker });
  await stage.play({ at: 335, ...SIX_MINUTES });
  const navigation = stage.player.episodes.openEpisodePicker();
  // The episode ends while the open list holds the lock, so nothing can start yet. Closing the
  // list gives no request, frees the lock and lets the player catch up with the end.
  await stage.tell({ 'time-pos': 359.96, 'eof-reached': true });
  expect(stage.opened).toEqual(['1.mkv']);
  close();
  await navigation;
  await stage.settle();
  expect(stage.opened).toEqual(['1.mkv', '2.mkv']);
});

test('a list of other sources closes when the next episode begins behind it', async () => {
  let list: AbortSignal | undefined;
  const onTryAnotherSource: PlayerInputs['onTryAnotherSource'] = (_request, _position, signal) => {
    list = signal;
    return new Promise((resolve) => {
      // The list answers only when it is aborted, so it would stay open if the automatic start did
      // not give the signal.
      signal?.addEventListener('abort', () => resolve(undefined));
    });
  };
  const stage = new PlayerStage(episode(1, 2), { onTryAnotherSource });
  await stage.play({ at: 335, ...SIX_MINUTES });
  stage.player.sources.tryAnotherSource();
  await stage.tell({ 'time-pos': 359.9 });
  expect(stage.opened).toEqual(['1.mkv', '2.mkv']);
  expect(list?.aborted).toBe(true);
});

test('an error while the next episode is announced takes the announcement away', async () => {
  const stage = new PlayerStage(episode(1, 2), { decoder: 'software' });
  await stage.play({ at: 335, ...SIX_MINUTES });
  expect(stage.player.view.upNext).toBeDefined();
  stage.player.failures.handlePlaybackError('Connection reset');
  expect(stage.player.view).toMatchObject({ failure: 'unreachable', upNext: undefined });
});

// In the first case the list jumps from episode 1 to 3, in the second it does name episode 2.
// Opening found.mkv and not 2.mkv shows that the search was preferred to the list both times, by a
// press as well as by itself.
test.each([
  ['that the list leaves out', { episodes: [entry(3)] }],
  ['after one that plays for want of a better one', { episodes: [entry(2)], isStopgap: true }],
])('an episode %s is looked for, announced and played', async (_, changes) => {
  const second = requestFor('found.mkv', { identity: identity(2) });
  const onNextEpisode = async () => second;
  for (const isPressed of [true, false]) {
    const stage = new PlayerStage({ ...episode(1), ...changes }, { onNextEpisode });
    await stage.play({ at: 335, ...SIX_MINUTES });
    expect(stage.player.view.upNext).toMatchObject({ mode: 'countdown' });
    expect(upNextCardInfo(stage.player.view).label).toBe('S1 E2');
    if (isPressed) await stage.player.episodes.playNextEpisode();
    else await stage.tell({ 'time-pos': 359.9 });
    expect(stage.opened).toEqual(['1.mkv', 'found.mkv']);
  }
});

test('an episode that was not found at first is looked for once more near the end', async () => {
  // The third answer would be an episode. Two calls and no announcement therefore show that the
  // search at the beginning is repeated once and not again at 332.
  const found = [undefined, undefined, episode(2)];
  const onNextEpisode = vi.fn<NonNullable<PlayerInputs['onNextEpisode']>>(async () =>
    found.shift(),
  );
  const stage = new PlayerStage(episode(1), { onNextEpisode });
  await stage.play(SIX_MINUTES);
  for (const seconds of [300, 331, 332]) await stage.tell({ 'time-pos': seconds });
  expect(onNextEpisode).toHaveBeenCalledTimes(2);
  expect(stage.player.view.upNext).toBeUndefined();
});

test('an episode that is found after an end that came early begins at once', async () => {
  let find = (_found: PlaybackRequest): void => undefined;
  const onNextEpisode: PlayerInputs['onNextEpisode'] = () =>
    new Promise((resolve) => {
      find = resolve;
    });
  const stage = new PlayerStage(episode(1), { onNextEpisode });
  // The end comes at 357 of 360 seconds while the search is still open, so the start has to come
  // from the answer and not from a further position.
  await stage.play({ at: 357, ...SIX_MINUTES });
  await stage.tell({ 'eof-reached': true });
  find(episode(2));
  await stage.settle();
  expect(stage.opened).toEqual(['1.mkv', '2.mkv']);
});

// The first press opens episode 1 again, as the short video was only a notice in its place. The
// second press, after the same thing has come again, goes on to episode 2. No opening may resume,
// or the 20 seconds of the notice would be taken for a place in the episode.
test.each([20, 0])(
  'after a notice of %s s the next episode is first the one in whose place it came',
  async (duration) => {
    const stage = new PlayerStage(episode(1, 2));
    for (const opened of [['1.mkv'], ['1.mkv', '1.mkv']]) {
      await stage.play({ duration });
      await stage.tell({ 'time-pos': 20 });
      await stage.tell({ 'eof-reached': true });
      expect(stage.opened).toEqual(opened);
      await stage.player.episodes.playNextEpisode();
      await stage.settle();
    }
    expect(stage.opened).toEqual(['1.mkv', '1.mkv', '2.mkv']);
    expect(stage.openings.map(({ startMs }) => startMs)).toEqual([undefined, undefined, undefined]);
  },
);

test('an episode that is found too late is dropped', async () => {
  let find = (_found: PlaybackRequest): void => undefined;
  const onNextEpisode: PlayerInputs['onNextEpisode'] = () =>
    new Promise((resolve) => {
      find = resolve;
    });
  const onTryAnotherSource = async () => requestFor('other.mkv');
  const stage = new PlayerStage(episode(1), { onNextEpisode, onTryAnotherSource });
  await stage.play(SIX_MINUTES);
  // Kept apart, because a later call of onNextEpisode would overwrite find, and the answer has to
  // go to the search that the press waits for.
  const findFirst = find;
  const navigation = stage.player.episodes.playNextEpisode();
  expect(stage.player.view.isNavigationBusy).toBe(true);
  stage.player.sources.tryAnotherSource();
  await stage.settle();
  // Another source plays by now, so the answer belongs to an opening that is gone. It is dropped,
  // and the busy sign must still go away.
  findFirst(episode(2));
  await navigation;
  expect(stage.opened).toEqual(['1.mkv', 'other.mkv']);
  expect(stage.player.view.isNavigationBusy).toBe(false);
});

// The search at the beginning fails without a message; only the press shows one. The error text is
// kept in it, but the two parts of the path that give access are removed.
test('an episode that can not be loaded is told without its secrets', async () => {
  const onNextEpisode = vi.fn<NonNullable<PlayerInputs['onNextEpisode']>>(async () => {
    throw new Error('No answer from http://panel.test/series/anna/lamp/2.mkv');
  });
  const stage = new PlayerStage(episode(1), { onNextEpisode });
  await stage.play(SIX_MINUTES);
  await stage.player.episodes.playNextEpisode();
  const [text = ''] = stage.reports.showMessage.mock.lastCall ?? [];
  expect(text).toMatch(/^Unable to load episode \(/);
  expect(text).not.toMatch(/anna|lamp/);
});

type EndOfSearch = (search: Outcome<undefined>, stage: PlayerStage) => unknown;

// The third case waits 30 more seconds after the 30 in the test, which together make the 60
// seconds at which a navigation gives up.
test.each<[string, 'playNextEpisode' | 'openEpisodePicker', EndOfSearch]>([
  ['no next episode is found', 'playNextEpisode', ({ resolve }) => resolve(undefined)],
  ['the next episode fails to load', 'playNextEpisode', ({ reject }) => reject(new Error())],
  ['the next episode takes too long', 'playNextEpisode', (_, { time }) => time.pass(30_000)],
  ['the list of episodes is closed', 'openEpisodePicker', ({ resolve }) => resolve(undefined)],
])('after a failure other sources are offered once %s', async (_what, navigate, end) => {
  const search = withResolvers<undefined>();
  const find = () => search.promise;
  const onTryAnotherSource = vi.fn<NonNullable<PlayerInputs['onTryAnotherSource']>>(find);
  const answers = { onNextEpisode: find, onEpisodePicker: find, onTryAnotherSource };
  // With findsEpisodesLate nothing is searched in advance, so the search begins with the press and
  // stays open until the test ends it.
  const stage = new PlayerStage(episode(1), { findsEpisodesLate: true, ...answers });
  await stage.fail('OPEN_FAILED', 'HTTP error 404');
  await stage.time.pass(2500);
  void stage.player.episodes[navigate]();
  await stage.time.pass(30_000);
  // After 2.5 seconds the countdown shows 3, and it still does 30 seconds later, because it rests
  // during the navigation. Once that ends, the remaining 2.5 seconds run off: nothing after 2400
  // ms, the other sources after 100 more.
  expect(stage.player.view.countdownSeconds).toBe(3);
  await end(search, stage);
  await stage.settle();
  await stage.time.pass(2400);
  expect(onTryAnotherSource).not.toHaveBeenCalled();
  await stage.time.pass(100);
  expect(onTryAnotherSource).toHaveBeenCalledOnce();
});
