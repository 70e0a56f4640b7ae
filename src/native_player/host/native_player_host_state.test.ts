import { beforeEach, expect, test } from 'vitest';
import { candidateOf } from '../../catalog/candidates/testing/candidate_of.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { PlaybackConflictException } from '../../core/errors/value_validation_errors.ts';
import { loaderFrameClock } from '../../orvy_design/brand/loader_frame_clock.ts';
import { ChannelError } from '../../platform/host/errors.ts';
import { channelFor, requestFor } from '../../player/testing/player_stage.ts';
import { NativeStandIn } from '../testing/native_stand_in.ts';

const identity = { provider: 'tmdb', mediaType: 'movie', contentId: 'film' };
const film = requestFor('film.mkv', { identity });
/**
 * Episodes differ in their number alone and share content id and season, so a test that tells them
 * apart relies on the whole identity.
 */
const episode = (episodeNumber: number) =>
  requestFor(`${episodeNumber}.mkv`, {
    identity: { ...identity, mediaType: 'episode', seasonNumber: 1, episodeNumber },
  });
const conflict = new PlaybackConflictException('Busy', { device: 'Salon' });

let native: NativeStandIn;
beforeEach(async () => {
  native = await NativeStandIn.create();
});

/**
 * The film lasts six minutes unless the values say otherwise; they also add an epoch or a count of
 * rewinds.
 */
const progress = (positionMs: number, values = {}) =>
  native.tell({ type: 'progress', positionMs, durationMs: 360_000, ...values });
/**
 * Makes one line of each saved place. Flags that are false drop out, so a plain save reads
 * "film.mkv 100200" and one after a rewind ends in "back".
 */
const saved = () =>
  native.reports.onProgress.mock.calls.map(([request, { position, rewound, completed }]) =>
    [request.title, position, rewound && 'back', completed && 'seen'].filter(Boolean).join(' '),
  );

test('a position is saved every 12 s, in another second than the last, or after a way back', async () => {
  await native.start({ request: film });
  await progress(100_200);
  await native.time.pass(13_000);
  // After 13 s a save is due by time, but 100 900 ms lies in the same second as the saved 100 200
  // ms. The next report, 101 000 ms, reaches another second and is kept.
  await progress(100_900);
  expect(saved()).toEqual(['film.mkv 100200']);
  await progress(101_000);
  await native.time.pass(1000);
  // Just 1 s after the last save, the count of rewinds rises from 0 to 1 and forces another. The
  // report after it carries the same count, so it is no new way back and has to wait.
  await progress(40_000, { rewinds: 1 });
  await progress(41_000, { rewinds: 1 });
  expect(saved().slice(1)).toEqual(['film.mkv 101000', 'film.mkv 40000 back']);
});

test('an episode is handed out, and counts once the player tells of it', async () => {
  // Each lookup takes one episode off this list, so a lookup too many would shift the titles
  // expected below.
  const episodes = [2, 3].map(episode);
  await native.start({
    request: episode(1),
    resolveNextEpisode: async () => episodes.shift(),
    subtitleLineFor: async ({ title }) => `Line of ${title}`,
    upNextInfo: async ({ title }) => ({ label: `After ${title}` }),
  });
  // Asking already tells the place of the first episode, 359 000 ms, as seen. The second episode
  // is merely handed out here, under epoch 1, and the first one goes on playing.
  const answer = native.ask('resolveEpisode', { trigger: 'up_next', lastPositionMs: 359_000 });
  await expect(answer).resolves.toMatchObject({
    epoch: 1,
    title: '2.mkv',
    subtitle: 'Line of 2.mkv',
    recovery: { identity: { episodeNumber: 2 } },
  });
  // News without an epoch belong to whatever plays, here still the first episode. Epoch 1 then
  // begins the second, whose save clock is its own, so 1500 ms is kept at once. The last report
  // has no epoch either and now counts for the second episode, but comes too soon for another
  // save.
  await progress(359_500);
  await progress(1500, { epoch: 1 });
  await progress(360_000);
  expect(saved()).toEqual(['1.mkv 359000 seen', '1.mkv 359500', '2.mkv 1500']);
  // The label depends on the playing title alone, so finding the next episode brings no further
  // card; each episode announces itself once.
  expect(native.calls.map(([, card]) => card)).toEqual([
    { label: 'After 1.mkv' },
    { label: 'After 2.mkv' },
  ]);
  expect(native.reports.onRequestChanged.mock.lastCall?.[0].title).toBe('2.mkv');

  // Epoch 0 is of the first episode, while 1 is current, so the place in this result is not saved.
  // The session ends all the same and the third episode is launched.
  await native.tell({ type: 'result', reason: 'completed', lastPositionMs: 360_000, epoch: 0 });
  expect(saved()).toHaveLength(3);
  expect(native.payload).toMatchObject({ playback: { title: '3.mkv', isEpisode: true } });
});

test('the next episode is looked for ahead, once, and not asked for again at the end', async () => {
  const asked: string[] = [];
  await native.start({
    request: episode(1),
    async resolveNextEpisode({ title }) {
      asked.push(title);
      return episode(2);
    },
  });
  // At 119 000 of 360 000 ms nothing is asked yet; 120 000 ms starts the lookup. Neither the
  // report after it nor the end of the episode asks again, and the end launches what was found.
  await progress(119_000);
  expect(asked).toEqual([]);
  await progress(120_000);
  await progress(121_000);
  await native.tell({ type: 'result', reason: 'completed', completed: true });
  expect(asked).toEqual(['1.mkv']);
  expect(native.launches).toHaveLength(2);
});

test('what was found ahead is announced in place of an episode that is nowhere', async () => {
  await native.start({
    request: episode(1),
    resolveNextEpisode: async () => episode(3),
    upNextInfo: async (_, next) => ({ label: next ? next.title : 'The second' }),
  });
  // The first report comes before the lookup and leaves the first card as it is. At 200 000 ms the
  // lookup finds the third episode, whose label differs and replaces the card; 201 000 ms repeats
  // nothing.
  for (const position of [1000, 200_000, 201_000]) await progress(position);
  expect(native.calls.map(([, card]) => card)).toEqual([
    { label: 'The second' },
    { label: '3.mkv' },
  ]);
});

// A reason the host does not know and a navigation without a path both end in an exit, so the
// viewer is never left on an empty page.
test.each([
  ['userClosed', {}, 'exit'],
  ['completed', {}, 'exit'],
  ['something new', {}, 'exit'],
  ['navigate', {}, 'exit'],
  ['navigate', { navigateTo: '/home' }, 'to /home'],
  ['episodePicker', {}, 'plays picked.mkv'],
  ['sourceSwitch', {}, 'plays untried.mkv'],
])('after %s %j: %s', async (reason, values, expected) => {
  await native.start({
    request: film,
    pickEpisode: async () => requestFor('picked.mkv'),
    nextUntriedCandidate: async (_film, position, failed) =>
      position === 9000 && failed.has('a') ? requestFor('untried.mkv') : undefined,
  });
  // The error puts "a" among the failed candidates. The lookup for the last row yields a stream
  // only if it gets that id together with the 9000 ms of the result.
  await native.tell({ type: 'error', candidateId: 'a', kind: 'gone' });
  await native.tell({ type: 'result', reason, lastPositionMs: 9000, ...values });
  // A result told twice must not exit twice: the joined outcome would read "exit,exit".
  await native.tell({ type: 'result', reason: 'userClosed' });
  const { onExit, navigateTo } = native.reports;
  const outcome =
    native.launches.length > 1
      ? `plays ${JSON.stringify(native.payload['playback']).split('"title":"')[1]?.split('"')[0]}`
      : onExit.mock.calls.map(() => 'exit').join();
  expect(navigateTo.mock.lastCall ? `to ${navigateTo.mock.lastCall[0]}` : outcome).toBe(expected);
});

test('only what never played has failed, and a row of errors is one failure', async () => {
  await native.start({ request: film });
  const fail = () => native.tell({ type: 'error', kind: 'unsupported' });
  const state = (value: string) => native.tell({ type: 'state', value });
  // The first error is reported and the second belongs to the same row. Buffering opens a new row,
  // so the third is reported too. After "playing" the stream has started, and the fourth error is
  // no failure to play. That leaves two.
  await fail();
  await fail();
  await state('buffering');
  await fail();
  await state('playing');
  await fail();
  const kinds = native.reports.onFailure.mock.calls.map(([, kind]) => kind);
  expect(kinds).toEqual(['unsupportedFormat', 'unsupportedFormat']);
});

test('what is over gives way to other devices until it plays again, if it still may', async () => {
  await native.start({ request: film });
  const { onRest, onRequestChanged, onRefused } = native.reports;
  const states = (...values: string[]) =>
    Promise.all(values.map((value) => native.tell({ type: 'state', value })));
  await states('buffering', 'playing', 'paused');
  expect(onRest).not.toHaveBeenCalled();
  await states('paused', 'ended');
  expect(onRest).toHaveBeenCalledOnce();
  // The refusal has to be in place before the states, as playing again after the end claims the
  // playback anew. Buffering and playing together make one claim, not two.
  onRequestChanged.mockRejectedValueOnce(conflict);
  await states('buffering', 'playing');
  expect(onRequestChanged).toHaveBeenCalledOnce();
  expect(onRefused).toHaveBeenCalledWith(conflict);
});

const alternates = Object.entries({ b: 'en', c: 'en', d: 'fr' }).map(([id, language]) =>
  candidateOf(id, { sourceId: 'other', language }),
);

test('a stream that people change to is their choice, and once it has failed whatever speaks like it', async () => {
  await native.start({ request: film, alternates });
  await native.tell({ type: 'sourceChanged', candidateId: 'b' });
  // The error precedes each change, so the change counts as a replacement although the player does
  // not say whether it was chosen. Its kind is then taken from the last error, "refused".
  for (const [failed, candidateId] of [
    ['b', 'c'],
    ['c', 'd'],
  ] as const) {
    await native.tell({ type: 'error', candidateId: failed, kind: 'refused' });
    await native.tell({ type: 'sourceChanged', candidateId });
  }
  // The viewer chose b, and c speaks English as b does, so the choice carries over to it. The
  // French d is a stopgap that no longer counts as chosen.
  expect(native.reports.onRequestChanged.mock.calls).toMatchObject([
    [{ candidateId: 'b', isChosen: true, version: { language: 'en' } }],
    [
      {
        candidateId: 'c',
        isChosen: true,
        isStopgap: true,
        version: { language: 'en' },
        failures: [{ sourceId: 'other', kind: 'refused' }],
      },
    ],
    [{ candidateId: 'd', isChosen: false, isStopgap: true, version: { language: 'fr' } }],
  ]);
});

test('what has failed before a stream is told with its place, until people try that again', async () => {
  await native.start({ request: film, alternates });
  const toldAfter = async (value: string, positionMs: number) => {
    await native.tell({ type: 'state', value });
    await native.tell({ type: 'sourceChanged', candidateId: 'b', isChosen: false, kind: 'noFilm' });
    // Passing 20 s exceeds the 12 s between saves, so the progress told next does reach the
    // report.
    await native.time.pass(20_000);
    await native.tell({ type: 'progress', positionMs });
    return native.reports.onProgress.mock.lastCall?.[0].failures?.map(({ kind }) => kind);
  };
  expect(await toldAfter('playing', 20_000)).toEqual(['noFilm']);
  // Some players tell a stream more than once.
  expect(await toldAfter('playing', 40_000)).toEqual(['noFilm']);
  // The same candidate is told all three times. While it plays the repetition is ignored, but once
  // the player is idle it means another try, which clears the earlier failures.
  expect(await toldAfter('idle', 60_000)).toEqual([]);
});

test.each([{ isStopgap: true }, { isChosen: true }])(
  'a stream that people try again after others have failed is still what it was: %j',
  async (wish) => {
    const request = { ...film, ...wish, candidateId: 'a' };
    // The first stream has to be among the alternates, or the change back to "a" would find no
    // candidate and be ignored.
    await native.start({ request, alternates: [candidateOf('a'), ...alternates] });
    for (const candidateId of ['b', 'd', 'a']) {
      // By the time "a" returns, its request is kept among the failed ones, and that request is
      // taken up again rather than one built from the candidate.
      await native.tell({ type: 'sourceChanged', candidateId, isChosen: false });
    }
    expect(native.reports.onRequestChanged.mock.lastCall?.[0]).toEqual(request);
  },
);

test('another stream of the title brings its own source along', async () => {
  await native.start({ request: film, alternates });
  // An id that no alternate has changes nothing. As b is also told twice while it is not at rest,
  // exactly one change is reported.
  await native.tell({ type: 'sourceChanged', candidateId: 'gone' });
  await native.tell({ type: 'sourceChanged', candidateId: 'b' });
  // As after a failure, when it is tried again.
  await native.tell({ type: 'sourceChanged', candidateId: 'b' });
  expect(native.reports.onRequestChanged.mock.calls).toMatchObject([
    [{ sourceId: 'other', candidateId: 'b', identity }],
  ]);
});

test('an episode keeps its name when people change its stream, whose episodes follow', async () => {
  const listed = (id: string) => [{ ...candidateOf(id), seasonNumber: 1, episodeNumber: 2 }];
  const others = [candidateOf('english', { episodes: listed('english 2') }), candidateOf('addon')];
  const mediaInfo = { title: 'Harbour', provider: 'tmdb', mediaType: 'tv' };
  await native.start({
    request: { ...episode(1), mediaInfo, episodeTitle: 'Low Tide', episodes: listed('italian 2') },
    alternates: others,
  });
  // The addon lists no episodes, so the request keeps those it has by then. These come from the
  // English stream, not from the Italian one it began with.
  for (const { id } of others) await native.tell({ type: 'sourceChanged', candidateId: id });
  const next = [{ id: 'english 2', identity: episode(2).identity }];
  const same = { episodeTitle: 'Low Tide', episodes: next };
  expect(native.reports.onRequestChanged.mock.calls).toMatchObject([[same], [same]]);
});

test('a channel of another source that may not be played ends the playback', async () => {
  const found = [channelFor('two'), channelFor('far', { sourceId: 'other' })];
  // Each claim is refused from here on, yet the first switch succeeds: a channel of the same
  // source is reported as switched without a claim. The second belongs to another source and has
  // to claim.
  native.reports.onRequestChanged.mockRejectedValue(conflict);
  await native.start({
    request: channelFor('one'),
    liveAnswers: { resolveAdjacent: async () => found.shift() },
  });
  await expect(native.ask('resolveAdjacent')).resolves.toMatchObject({ channelName: 'two' });
  expect(native.reports.onLiveChannelSwitched).toHaveBeenCalledOnce();
  expect(native.calls).toEqual([]);
  await native.ask('resolveAdjacent', { direction: -1 });
  // The channel is answered without waiting for the claim, so the refusal and the cancelling come
  // later.
  await native.settle();
  expect(native.calls).toEqual([['cancel', null]]);
  expect(native.reports.onRefused).toHaveBeenCalledWith(conflict);
});

test('a past programme plays in a session of its own', async () => {
  const order = { channelId: 'one', startUtcMs: 0, endUtcMs: 60_000 };
  await native.start({
    request: channelFor('one'),
    liveAnswers: {
      findCatchup: async ({ channelId, end }) =>
        channelId === 'one' && end.getTime() === 60_000 ? requestFor('past.ts') : undefined,
    },
  });
  // Nothing is found for this channel, so the session goes on; the single cancel below is due to
  // the second order.
  await native.ask('playCatchup', { ...order, channelId: 'two' });
  await native.ask('playCatchup', order);
  await native.settle();
  expect(native.calls).toEqual([['cancel', null]]);
  expect(native.payload).toMatchObject({ playback: { title: 'past.ts', isLive: false } });
});

test.each<[string, number, ((native: NativeStandIn) => Promise<unknown>) | undefined, object]>([
  ['of two programmes the last one plays', 2, undefined, { plays: 'past 2' }],
  [
    'a channel that was chosen since goes on',
    1,
    (player) => player.ask('resolveAdjacent'),
    { plays: 'one' },
  ],
  [
    'nothing plays any more for who has left',
    1,
    (player) => player.tell({ type: 'result', reason: 'userClosed' }),
    { plays: 'one' },
  ],
  ['a programme that is nowhere is told', 3, undefined, { plays: 'one', told: 1 }],
])('when panels take long to find a programme, %s', async (_, count, meanwhile, expected) => {
  // Holds the resolver of each lookup, so all orders are placed before the first one is answered.
  const answers: ((found: PlaybackRequest | undefined) => void)[] = [];
  await native.start({
    request: channelFor('one'),
    liveAnswers: {
      findCatchup: () => new Promise((resolve) => void answers.push(resolve)),
      resolveAdjacent: async () => channelFor('two'),
    },
  });
  for (let order = 0; order < count; order++) {
    await native.ask('playCatchup', { channelId: 'one', startUtcMs: order, endUtcMs: 60_000 });
  }
  await meanwhile?.(native);
  for (const [index, answer] of answers.entries()) {
    // The first two lookups find a programme and the third finds none. With three orders both
    // finds are outdated when they arrive, and just the last, empty answer is told.
    answer(index < 2 ? requestFor(`past ${index + 1}`) : undefined);
    await native.settle();
  }
  // A channel switched within the session launches nothing, so the payload still names "one" after
  // it.
  const { title: plays } = native.payload['playback'] as { title: string };
  const told = native.reports.onCatchupFailed.mock.calls.length;
  expect({ plays, told }).toEqual({ told: 0, ...expected });
});

// An error with an empty message falls back to the general text, so the page has something to
// show.
test.each([
  [new ChannelError('BUSY', 'The decoder is busy'), 'The decoder is busy'],
  [new ChannelError('BUSY', ''), 'Player failed to launch'],
])('a launch that fails says so, and can be tried again', async (refusal, message) => {
  native.refusal = refusal;
  const host = await native.start();
  expect(host.errorMessage).toBe(message);
  expect(native.reports.onRest).toHaveBeenCalledOnce();
  native.refusal = undefined;
  host.retry();
  await native.settle();
  expect(host.errorMessage).toBeUndefined();
  expect(native.launches).toHaveLength(1);
});

test('without any player the launch fails as well', async () => {
  const host = await native.start({ players: [] });
  expect(host.errorMessage).toBe('Player failed to launch');
});

test('the loaders of the app stand still while the native player goes on with them', async () => {
  const host = await native.start();
  // The frame time goes to the player in microseconds and to the loaders in milliseconds: 1 000
  // 500 and 1000.5 are the same moment.
  expect(native.payload).toMatchObject({ handoff: { loaderFrameMicros: 1_000_500 } });
  expect(loaderFrameClock.get()).toBe(1000.5);
  host.dispose();
  expect(loaderFrameClock.get()).toBeUndefined();
  expect(native.calls).toEqual([['cancel', null]]);
});

test('a result that was kept while the app was away ends the session', async () => {
  const host = await native.start({ request: film });
  // Coming back with no kept result must leave the session alone.
  host.resume();
  await native.settle();
  expect(native.reports.onExit).not.toHaveBeenCalled();
  // The kept result names no epoch, so it is of the film that plays: its place is saved, and then
  // the player exits.
  native.keptResult = JSON.stringify({ reason: 'userClosed', lastPositionMs: 50_000 });
  host.resume();
  await native.settle();
  expect(saved()).toEqual(['film.mkv 50000']);
  expect(native.reports.onExit).toHaveBeenCalledOnce();
});
