import { beforeEach, expect, test, vi } from 'vitest';
import { candidateOf } from '../../catalog/candidates/testing/candidate_of.ts';
import type { RenewStream } from '../../catalog/discovery/renew_stream.ts';
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { KeyValueStore } from '../../core/storage/key_value_store.ts';
import { Address } from '../../platform/address/address.ts';
import type { PreferenceValue } from '../../platform/host/preferences.ts';
import { sourceAnswers } from '../../player/page/source_answers.ts';
import { channelFor, PlayerStage, requestFor } from '../../player/testing/player_stage.ts';
import { consumePendingNativeResult } from '../protocol/launch_native_player.ts';
import { NativeStandIn } from '../testing/native_stand_in.ts';
import { KeptResult } from './session/kept_result.ts';
import { episodeAnswers, reportsTo } from './session/scaffold_inputs.ts';
import { TvPlayer } from './tv_player.ts';

const identity = { provider: 'tmdb', mediaType: 'movie', contentId: 'film' };
const film = requestFor('film.mkv', { identity });
/**
 * The number is also the start of the file name, which serves as the title: several tests read it
 * back with parseInt to work out the next episode.
 */
const episode = (episodeNumber: number) =>
  requestFor(`${episodeNumber}.mkv`, {
    identity: { ...identity, mediaType: 'episode', seasonNumber: 1, episodeNumber },
  });

let app: NativeStandIn;
let preferences: Record<string, PreferenceValue>;
let tvPlayer: TvPlayer;
beforeEach(async () => {
  app = await NativeStandIn.create();
  preferences = {};
  tvPlayer = startTvPlayer();
});

/** One that finds what the last one kept. */
function startTvPlayer(): TvPlayer {
  // The store works on the shared preferences and not on data of its own, so a second TvPlayer in
  // the same test reads what the first one wrote.
  const store = new KeyValueStore({
    readAll: async () => ({ ...preferences }),
    write: async (key, value) => void (preferences[key] = value),
    remove: async (key) => {
      delete preferences[key];
    },
  });
  const { now, startTimer } = clock();
  return new TvPlayer({ now, startTimer, kept: new KeptResult(store) });
}

/**
 * The time is looked up at each call, but startTimer is taken at once, so this may run only when
 * app is set.
 */
const clock = () => ({ now: () => app.time.now, startTimer: app.time.startTimer });

/** The app has it play, on an engine that says what the test says. */
async function play(
  inputs: Parameters<NativeStandIn['start']>[0],
  begins: Parameters<PlayerStage['play']>[0] = {},
): Promise<PlayerStage> {
  const stage = await launch(inputs);
  await stage.play(begins);
  return stage;
}

async function launch(inputs: Parameters<NativeStandIn['start']>[0]): Promise<PlayerStage> {
  // Starting sends the launch through the channels, and that is what sets tvPlayer.session. The
  // line below relies on it.
  await app.start({ players: [tvPlayer.channels], ...inputs });
  const session = tvPlayer.session!;
  const stage = new PlayerStage(session.order.request, {
    ...session.order.wishes,
    ...reportsTo(session),
    ...episodeAnswers(session),
    ...clock(),
    surface: 'tv',
  });
  // Without this the session would know nothing of the player, which the stage has built outside
  // it. It comes before the stage begins to play, so that the session sees the start as well.
  session.follow(stage.player);
  return stage;
}

/** The engine is that far, in seconds. */
async function reach(stage: PlayerStage, position: number): Promise<void> {
  // The clock moves by one second however far the position jumps: a test can go from 15 to 599.9
  // seconds without ten minutes passing for the timers.
  await app.time.pass(1000);
  await stage.tell({ 'time-pos': position });
  await app.settle();
}

/**
 * One line per report, with the position in milliseconds, such as "film.mkv 599900 seen". When
 * completed is false, the filter drops that part and the line ends with the number.
 */
const saved = () =>
  app.reports.onProgress.mock.calls.map(([{ title }, { position, completed }]) =>
    [title, position, completed && 'seen'].filter(Boolean).join(' '),
  );

test('a film that a crash ended goes on where it was paused; while it plays nobody gets that place', async () => {
  const stage = await play({ request: film });
  await reach(stage, 15);
  await stage.tell({ pause: true });
  await stage.tell({ 'time-pos': 15.08 });
  await app.settle();
  // The session still runs, so its place is not handed out yet.
  await expect(consumePendingNativeResult([tvPlayer.channels])).resolves.toBeUndefined();

  // A new player on the same preferences stands for the app after the crash. It has no session, so
  // it hands out the place: 15.08 seconds, told while paused, arrive as 15_080.
  tvPlayer = startTvPlayer();
  const kept = () => consumePendingNativeResult([tvPlayer.channels]);
  await expect(kept()).resolves.toMatchObject({
    result: { reason: 'userClosed', lastPosition: 15_080, completed: false },
    identity: { contentId: 'film' },
  });
  // Taking the result uses it up; a second question finds nothing.
  await expect(kept()).resolves.toBeUndefined();
});

test('a channel that failed last time is no failure again, and plays nowhere until the viewer wants it', async () => {
  const stage = await launch({ request: channelFor('a.ts', { startHeld: true }) });
  await app.settle();
  await stage.fail('ENGINE_FAILED', 'Its process ended in standby');
  // The channel was launched held, so no stream was opened. The failure of the waiting engine
  // reaches the app as the rest "idle" and not as a failure.
  expect(stage.opened).toEqual([]);
  expect(app.reports.onRest).toHaveBeenCalledExactlyOnceWith('idle');
  expect(app.reports.onFailure).not.toHaveBeenCalled();
  // The retry stands for the viewer's wish: only now is the address opened, and the app is told
  // once of the request.
  await stage.player.failures.retryAfterFailure();
  await app.settle();
  expect(stage.opened).toEqual(['a.ts']);
  expect(app.reports.onRequestChanged).toHaveBeenCalledOnce();
});

test('a film that ends leaves nothing behind', async () => {
  const stage = await play({ request: film });
  await reach(stage, 599.9);
  await stage.tell({ 'eof-reached': true });
  await app.settle();
  expect(saved().at(-1)).toBe('film.mkv 599900 seen');
  expect(app.reports.onExit).toHaveBeenCalledOnce();
  expect(tvPlayer.session).toBeUndefined();
  // The place that was kept during playback has to be gone as well, or the next start would offer
  // a film that is already over.
  expect(preferences).toEqual({});
});

test('a film in whose place a notice plays closes, and is left where it was', async () => {
  const stage = await play({ request: { ...film, resumePosition: 2_400_000 } });
  // The film has begun in play(); this second start gives the stream a length of 90 seconds, which
  // marks it as something other than the film that resumes at 40:00.
  await stage.play({ duration: 90 });
  await reach(stage, 89.9);
  await stage.tell({ 'eof-reached': true });
  await app.settle();
  expect(app.reports.onExit).toHaveBeenCalledOnce();
  // The last report has to repeat the 40:00 of the request, and not the 89.9 seconds reached in
  // the notice. No report may carry the notice's length either, since that would pass for the
  // film's.
  const told = app.reports.onProgress.mock.calls.map(([, progress]) => progress);
  expect(told.at(-1)).toMatchObject({ position: 2_400_000, completed: false });
  expect(told.some(({ duration }) => duration === 90_000)).toBe(false);
});

test('a film that broke off stays on the TV when its panel sends a notice first', async () => {
  const stage = await play({ request: film }, { at: 300 });
  await reach(stage, 310);
  await stage.fail('BROKEN_OFF', 'End of data');
  // After the break at 310 seconds the stream that opens is only 20 seconds long. Its positions 6
  // and 20 must not replace 310 as the film's place, and its end must not close the player.
  await stage.play({ duration: 20 });
  for (const position of [6, 20]) await reach(stage, position);
  await stage.tell({ 'eof-reached': true });
  // Now the film itself is back. The player seeks to 310, so the next position told, 311, counts
  // as the place again.
  await stage.play();
  await reach(stage, 311);
  expect(app.reports.onExit).not.toHaveBeenCalled();
  expect(stage.commands).toContain('seek 310 absolute+exact');
  expect(stage.player.place).toBe(311_000);
});

/** Resumes the film at 40:00, where this stream is over, and plays it from its beginning. */
async function playAnew(duration: number): Promise<PlayerStage> {
  const request = { ...film, resumePosition: 2_400_000 };
  // A length of 0 means that it is unknown, and the engine then begins at the 2400 seconds of the
  // request. With a length of 1800 it begins at 1800, the end of the shorter stream.
  const stage = await play({ request }, { at: duration || 2400, duration });
  await stage.tell({ 'eof-reached': true });
  // The end comes right after the start, so the player opens the same film a second time, without
  // a start position.
  expect(stage.openings.map(({ startMs }) => startMs)).toEqual([2_400_000, undefined]);
  await stage.play({ duration });
  return stage;
}

// The lengths are in seconds. Only a known length lets the film count as seen: with 0 the last
// line is the bare place 1800000.
test.each([
  ['in a shorter cut', 1800, 'film.mkv 1800000 seen'],
  ['without a known length', 0, 'film.mkv 1800000'],
])(
  'a film that was left at its end begins anew %s, and has a new place',
  async (...[, length, end]) => {
    const stage = await playAnew(length);
    await reach(stage, 299);
    // Up to here the old place of 40:00 stands, so a viewer who leaves within the first minutes
    // loses nothing.
    expect(new Set(saved())).toEqual(new Set(['film.mkv 2400000']));
    await reach(stage, 301);
    // Between 299 and 301 seconds the new run takes over: the place falls from 2_400_000 to
    // 301_000, and rewound tells the app that the step back is meant.
    expect(app.reports.onProgress.mock.lastCall).toMatchObject([
      { resumePosition: 301_000 },
      { position: 301_000, rewound: true },
    ]);
    await reach(stage, 1800);
    await stage.tell({ 'eof-reached': true });
    await app.settle();
    expect(saved().at(-1)).toBe(end);
    expect(app.reports.onExit).toHaveBeenCalledOnce();
  },
);

test('a notice that is played from its beginning closes the player at its end, and costs no place', async () => {
  // Same start as with the shorter cut, but the 90 seconds end before the run could take over the
  // place. So the 40:00 are all that is ever reported.
  const stage = await playAnew(90);
  await reach(stage, 89.9);
  expect(app.reports.onExit).not.toHaveBeenCalled();
  await stage.tell({ 'eof-reached': true });
  await app.settle();
  expect(app.reports.onExit).toHaveBeenCalledOnce();
  expect(new Set(saved())).toEqual(new Set(['film.mkv 2400000']));
});

// In the first row the request names no running time and the stream lasts 20 seconds. In the
// second it names 2_700_000 ms, which is 45 minutes, against a stream of 60 seconds.
test.each([
  [20, undefined],
  [60, 2_700_000],
])(
  'after a notice of %s s in place of an episode nothing follows, and whoever closes it has not seen it',
  async (duration, runningTime) => {
    const request = { ...episode(1), runningTime };
    const stage = await play({ request, resolveNextEpisode: async () => episode(2) });
    await stage.play({ duration });
    await reach(stage, duration - 0.1);
    await stage.tell({ 'eof-reached': true });
    await app.settle();
    // The next episode could be resolved, yet it isn't opened: the end of the notice leads to the
    // question of what follows. Going back from there closes the player, and no report says seen.
    expect(stage.opened).toEqual(['1.mkv']);
    expect(tvPlayer.session?.view.hasEnded).toBe(true);
    tvPlayer.session?.goBack();
    await app.settle();
    expect(app.reports.onExit).toHaveBeenCalledOnce();
    expect(saved().filter((line) => line.endsWith('seen'))).toEqual([]);
  },
);

test('a notice in place of an episode costs neither that episode nor what is known of the next', async () => {
  const stage = await play({
    request: episode(1),
    // The answer depends on the title asked about: "1.mkv" gives episode 2, "2.mkv" gives episode
    // 3. Asking about the wrong one would therefore show in what is opened.
    resolveNextEpisode: async ({ title }) => episode(Number.parseInt(title) + 1),
    upNextInfo: async ({ title }) => ({ label: `After ${title}` }),
  });
  // In the first round the next episode is opened and a notice of 20 seconds plays in its place.
  // In the second round the same command opens 2.mkv again and not 3.mkv, because episode 2 has
  // not been played yet.
  for (const opened of ['1.mkv 2.mkv', '1.mkv 2.mkv 2.mkv']) {
    await stage.player.episodes.playNextEpisode();
    await stage.play({ duration: 20 });
    expect(stage.opened.join(' ')).toBe(opened);
    await reach(stage, 19.9);
    expect(tvPlayer.session?.view.hasEnded).toBe(false);
    await stage.tell({ 'eof-reached': true });
    await app.settle();
    expect(tvPlayer.session?.view.hasEnded).toBe(true);
  }
  // The announcement still belongs to what comes after episode 2, although its place was taken by
  // a notice twice.
  expect(tvPlayer.session?.view.announcedEpisode?.label).toBe('After 2.mkv');
});

test('whoever has changed to another stream can go back to the one before', async () => {
  const streams = ['a', 'b'].map((id) => candidateOf(id));
  const [first, second] = streams.map((stream) => PlaybackRequest.fromCandidate(stream));
  await play({ request: first, alternates: streams });
  const session = tvPlayer.session!;
  const offered = () => session.alternates.map(({ id }) => id);
  // The stream that plays is left out of the offer. After the change to b the offer is therefore
  // a, and that is the way back.
  expect(offered()).toEqual(['b']);
  session.changeRequest({ ...second!, isChosen: true });
  expect(offered()).toEqual(['a']);
  session.changeRequest(first!);
  await app.settle();
  expect(app.reports.onRequestChanged.mock.calls).toMatchObject([
    [{ candidateId: 'b', isChosen: true }],
    [{ candidateId: 'a' }],
  ]);
});

test('a retry leads back to the stream that the player has left by itself, and the app hears of it', async () => {
  const streams = ['a', 'b'].map((id) => candidateOf(id));
  const request = PlaybackRequest.fromCandidate(streams[0]!);
  const stage = await play({ request, alternates: streams }, { at: 300 });
  const { player } = stage;
  // The stage's player gets its other streams only through these inputs. Without them it could not
  // leave stream a by itself.
  const others = sourceAnswers(tvPlayer.session!.alternates, player.inputs.layers, 'tv');
  player.changeInputs({ ...player.inputs, ...others });
  // How many attempts the player makes is left open: each one is refused until it gives up and
  // shows the failure. By then it has moved from a to b.
  while (!player.view.failure) await stage.fail('OPEN_FAILED', 'Connection refused');
  // Nobody asked for it.
  expect(app.reports.onRequestChanged.mock.calls).toMatchObject([
    [{ candidateId: 'b', isChosen: false }],
  ]);
  // Forgets the report of the move to b, so that what follows shows the retry alone.
  app.reports.onRequestChanged.mockClear();
  await player.failures.retryAfterFailure();
  await app.settle();
  const told = app.reports.onRequestChanged.mock.calls.map(([one]) => one);
  // The retry reports a with no failures attached, so the stream starts with a clean slate. It
  // also opens at 300_000, the place at which the film had begun.
  expect(told.map(({ candidateId, failures }) => [candidateId, failures])).toEqual([
    ['a', undefined],
  ]);
  expect(stage.openings.at(-1)).toMatchObject({ url: request.url.toString(), startMs: 300_000 });
});

test("a guest's episode leads on to the next from another stream, too", async () => {
  const streams = ['a', 'b'].map((id) => candidateOf(id));
  // Only the source tells what it is.
  const episodes = [{ ...candidateOf('next'), mediaKind: 'episode' as const }];
  const request = { ...PlaybackRequest.fromCandidate(streams[0]!), episodes };
  const resolveNextEpisode = async () => episode(2);
  const stage = await play({ request, alternates: streams, resolveNextEpisode });
  const { player } = stage;
  const others = sourceAnswers(tvPlayer.session!.alternates, player.inputs.layers, 'tv');
  player.changeInputs({ ...player.inputs, ...others });
  // Each refusal brings the player closer to stream b. What has to survive the change is the
  // knowledge that an episode plays, which this request carries in its list and not in an
  // identity.
  while (player.request.candidateId !== 'b') await stage.fail('OPEN_FAILED', 'Connection refused');
  await stage.play();
  await reach(stage, 599.9);
  await stage.tell({ 'eof-reached': true });
  await app.settle();
  expect(stage.opened.at(-1)).toBe('2.mkv');
});

test('on a TV, too, a film goes on whose address has expired: the app asks its addon', async () => {
  const origin = {
    sourceId: 's1',
    type: 'movie',
    titleId: 'tt1',
    title: 'Lamp',
    name: '4K',
    at: 7,
  } as const;
  const url = Address.parse('http://films.test/fresh.mkv')!;
  const asked: unknown[] = [];
  // Keeps the stream's other data and replaces just the address, and notes each question so that
  // the test can count them.
  const renewStream: RenewStream = async (stream, renewal) => {
    asked.push([stream, renewal]);
    return { ...stream, url };
  };
  const stage = await play({ request: { ...film, origin }, renewStream }, { at: 300 });
  const { player } = stage;
  const { alternates, questions } = tvPlayer.session!;
  // The session's question goes into the player's inputs here; it leads over the channels to the
  // renewStream given above.
  const answers = sourceAnswers(alternates, player.inputs.layers, 'tv', questions.renewStream);
  player.changeInputs({ ...player.inputs, ...answers });
  await stage.fail('OPEN_FAILED', 'HTTP error 410 Gone');
  // Question and answer take several asynchronous steps, so one round of settling may not be
  // enough. It is repeated until the fresh address is opened at the old place, 300_000.
  await vi.waitFor(async () => {
    await app.settle();
    expect(stage.openings.at(-1)).toMatchObject({ url: url.toString(), startMs: 300_000 });
  });
  // Asked exactly once, with the address that had failed and its origin, and the viewer sees no
  // failure.
  expect(asked).toEqual([[{ url: film.url, origin }, { hasFailed: true }]]);
  expect(player.view.failure).toBeUndefined();
});

test('an episode leads on to the next in the same session, which counts for itself', async () => {
  const next = episode(2);
  const stage = await play({ request: episode(1), resolveNextEpisode: async () => next });
  // Held on to for the comparison below: the next episode must not come with a new session.
  const { session } = tvPlayer;
  await reach(stage, 599.9);
  await stage.tell({ 'eof-reached': true });
  await app.settle();
  await stage.play({ at: 3 });
  await reach(stage, 4);
  expect(stage.opened).toEqual(['1.mkv', '2.mkv']);
  expect(tvPlayer.session).toBe(session);
  expect(app.reports.onRest).not.toHaveBeenCalled();
  // Each episode reports under its own title: the first ends as seen at 599900, and the second
  // counts from its own position, 4 seconds.
  expect(saved().slice(-2)).toEqual(['1.mkv 599900 seen', '2.mkv 4000']);
});

test('without a next episode the present one goes on to its end, and the app does not search again', async () => {
  const asked: string[] = [];
  const resolveNextEpisode = async ({ title }: { readonly title: string }) => {
    asked.push(title);
    return undefined;
  };
  const labels = { episodeUnavailable: 'Nothing follows' };
  const stage = await play({ request: episode(1), labels, resolveNextEpisode });
  // The search finds nothing, so the player stays with the episode and shows a notice, which is
  // gone 4 seconds later.
  await stage.player.episodes.playNextEpisode();
  expect(tvPlayer.session?.view.notice).toBe('Nothing follows');
  await app.time.pass(4000);
  expect(tvPlayer.session?.view.notice).toBeUndefined();
  await reach(stage, 599.9);
  await stage.tell({ 'eof-reached': true });
  await app.settle();
  expect(saved().at(-1)).toBe('1.mkv 599900 seen');
  expect(app.reports.onExit).toHaveBeenCalledOnce();
  // The end of the episode relies on the earlier answer. A second entry here would mean another
  // search.
  expect(asked).toEqual(['1.mkv']);
});

// The columns are the changed settings, the announcement of a next episode and the notice expected
// at the end. Nothing resolves a next episode in any row.
test.each([
  ['closes the player', {}, undefined, undefined],
  ['closes the player with autoplay off, too', { autoplay: false }, undefined, undefined],
  ['says so where another one was announced', {}, { label: 'S1 E2' }, 'Nothing follows'],
])('the end of a series %s', async (_, settings, announced, notice) => {
  const stage = await play({
    request: episode(1),
    settings: { ...app.settings, ...settings },
    labels: { episodeUnavailable: 'Nothing follows' },
    upNextInfo: async () => announced,
  });
  await reach(stage, 599.9);
  await stage.tell({ 'eof-reached': true });
  await app.settle();
  expect(tvPlayer.session?.view.notice).toBe(notice);
  // Lets the notice run out before the exit is checked. The rows without a notice wait as well, so
  // the test doesn't tell how early they close.
  await app.time.pass(4000);
  expect(app.reports.onExit).toHaveBeenCalledOnce();
  expect(saved().at(-1)).toBe('1.mkv 599900 seen');
});

test('an episode that has none before it still leads on to the next', async () => {
  const stage = await play({ request: episode(1), resolveNextEpisode: async () => episode(2) });
  // No previous episode can be found. That result must not be taken for an answer about the next
  // one, which the end below still has to open.
  await stage.player.episodes.playPreviousEpisode();
  await app.time.pass(4000);
  await reach(stage, 599.9);
  await stage.tell({ 'eof-reached': true });
  await app.settle();
  expect(stage.opened).toEqual(['1.mkv', '2.mkv']);
});

test.each([
  ['with autoplay off', { autoplay: false }],
  ['after the next one was cancelled', {}],
])('%s the end of an episode is a question', async (_name, settings) => {
  const stage = await play({
    request: episode(1),
    settings: { ...app.settings, ...settings },
    resolveNextEpisode: async () => episode(2),
  });
  // The two rows reach the question by different ways: with autoplay on, the viewer has to turn
  // the next episode down first.
  if (stage.player.inputs.autoplay) stage.player.upNext.dismissUpNext();
  await reach(stage, 599.9);
  // Shown on purpose just before the end, so that the check below proves that the question puts
  // the controls away.
  stage.player.controls.revealControls();
  await stage.tell({ 'eof-reached': true });
  await app.settle();
  expect(tvPlayer.session?.view.hasEnded).toBe(true);
  expect(stage.player.view.areControlsShown).toBe(false);
  expect(stage.opened).toEqual(['1.mkv']);
  expect(app.reports.onRest).toHaveBeenCalledOnce();
  // The viewer's answer. It takes the question away and opens the next episode within the running
  // session.
  await stage.player.episodes.playNextEpisode();
  await app.settle();
  expect(tvPlayer.session?.view.hasEnded).toBe(false);
  expect(stage.opened).toEqual(['1.mkv', '2.mkv']);
  expect(app.reports.onRequestChanged).toHaveBeenCalled();
});

/** Of whom nothing is remembered: only the source tells that it is an episode. */
const episodeOfGuest = (episodeNumber: number) => {
  // The request has no identity, unlike those of episode(). Its list names the following file with
  // its title as the id, so for 1 it holds 2.mkv.
  const next = requestFor(`${episodeNumber + 1}.mkv`);
  const place = { id: next.title, sourceName: '', sourceId: 'source' };
  return requestFor(`${episodeNumber}.mkv`, {
    episodes: [{ ...next, ...place, mediaKind: 'episode' }],
  });
};

test.each([
  ['who', episode],
  ['a guest who', episodeOfGuest],
])('%s has slept through three episodes is asked before another one', async (_who, numbered) => {
  const resolveNextEpisode = async ({ title }: { readonly title: string }) =>
    numbered(Number.parseInt(title) + 1);
  const stage = await play({ request: numbered(1), resolveNextEpisode });
  // The ends of 1, 2 and 3 each open the next file by themselves. The end of 4 brings the question
  // instead, so play is skipped, and the fifth round shows that one more end signal opens nothing.
  for (let seen = 0; seen < 5; seen++) {
    await reach(stage, 599.9);
    await stage.tell({ 'eof-reached': true });
    await app.settle();
    if (!tvPlayer.session?.view.hasEnded) await stage.play();
  }
  expect(stage.opened).toEqual(['1.mkv', '2.mkv', '3.mkv', '4.mkv']);
  expect(tvPlayer.session?.view.hasEnded).toBe(true);
});
