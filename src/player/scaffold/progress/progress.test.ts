/*
 * These tests play films on a simulated stage and check which place the player keeps, tells and
 * goes on from. Each one drives the player as an engine would, with positions in seconds, an end
 * or a failure, and then compares the reports, openings and seek commands, where reported places
 * are in milliseconds. Order matters: a stream has to be opened, by the player itself or by the
 * viewer, before the next `play` feeds it. Many cases hang on the stages of `FreshStart`, which
 * tell a film from a short notice that a server sends in its place.
 */
import { expect, test, vi } from 'vitest';
import { PlayerStage, requestFor } from '../../testing/player_stage.ts';
import type { PlayerInputs } from '../player_inputs.ts';

/**
 * Only the place and the mark of a way back are kept of a report. The first argument is dropped,
 * so lengths and completion need a look at the calls themselves.
 */
const told = (stage: PlayerStage) =>
  stage.reports.onProgress.mock.calls.map(([, { position, rewound }]) => [position, rewound]);

test('positions are told now and then, and at the end', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 10 });
  // The stage's time moves 4 s before each position. At 14 s it stands 8 s after the first report
  // and nothing is told; at 22 s it stands at 12 s and the place is told. 23 s follows too soon
  // and comes out only with the leave.
  for (const seconds of [11, 14, 22, 23]) {
    await stage.time.pass(4000);
    await stage.tell({ 'time-pos': seconds });
  }
  stage.player.dispose();
  // A second leave tells nothing more, so 23 s appears once below.
  stage.player.dispose();
  expect(told(stage).map(([position]) => position)).toEqual([10_000, 22_000, 23_000]);
});

test('a film that has ended is told as seen while its last picture stands', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 590 });
  await stage.tell({ 'time-pos': 600 });
  await stage.tell({ 'eof-reached': true });
  const [, last] = stage.reports.onProgress.mock.lastCall ?? [];
  expect(last).toMatchObject({ position: 600_000, completed: true });
});

// The end counts, not the distance to the length: 300 s of 600 s is told as completed, and with
// its true position rather than the length. Without a place to resume, `replacesEnd` returns at
// its first check.
test('a film that ends long before its time is told as seen', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 300 });
  await stage.tell({ 'eof-reached': true });
  const [, last] = stage.reports.onProgress.mock.lastCall ?? [];
  expect(last).toMatchObject({ position: 300_000, completed: true });
});

test('a way back is told once, and not when the viewer has moved on', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 100 });
  // Arriving at 41 s, close to the sought 40 s, marks the report as a way back, and 42 s doesn't
  // repeat it. After the second seek the film shows up at 30 s, 20 s away from the sought 10 s,
  // and nothing is told.
  stage.player.transport.seekRecordingRewind(40_000);
  await stage.tell({ 'time-pos': 41 });
  await stage.tell({ 'time-pos': 42 });
  stage.player.transport.seekRecordingRewind(10_000);
  await stage.tell({ 'time-pos': 30 });
  expect(told(stage)).toEqual([
    [100_000, false],
    [41_000, true],
  ]);
});

test('a step back in a film that began at 0:00 instead of its place is no way back from there', async () => {
  const stage = new PlayerStage(requestFor('a.mkv', { resumePosition: 300_000 }));
  await stage.play({ at: 60 });
  // From 60 s to 50 s is only a small step, though 50 s lies far below the 300 s to resume at.
  // Once the film has been at 310 s, going to 100 s and then to 20 s are real ways back, and both
  // are told.
  for (const seconds of [50, 310, 100, 20]) {
    stage.player.transport.seekRecordingRewind(seconds * 1000);
    await stage.tell({ 'time-pos': seconds });
  }
  expect(told(stage)).toEqual([
    [60_000, false],
    [100_000, true],
    [20_000, true],
  ]);
});

test('a notice in place of the film does not count as the film seen to its end', async () => {
  const stage = new PlayerStage(requestFor('a.mkv', { resumePosition: 150_000 }));
  await stage.play({ at: 19.9, duration: 20 });
  await stage.tell({ 'eof-reached': true });
  stage.player.dispose();
  // Neither a completed report nor 19.9 s may be told, since either would take the place of the
  // 150 s where the film was left.
  expect(told(stage)).toEqual([]);
});

// The length that plays is weighed against the running time: 61 s of 94 or 20 minutes is a notice,
// while 200 s of 22 minutes still passes for the film. With no running time, 61 s is believed.
test.each([
  ['a notice of a minute in place of a film', 94, 61, false],
  ['a notice of a minute in place of an episode', 20, 61, false],
  ['a short cartoon', 4, 230, true],
  ['a cartoon that the film database counts with others', 22, 200, true],
  ['a film whose length nobody tells', undefined, 61, true],
])('the end of %s', async (_what, minutes, duration, isSeen) => {
  // An unknown running time has to stay undefined; multiplied, it would become NaN.
  const runningTime = minutes && minutes * 60_000;
  const stage = new PlayerStage(requestFor('a.mkv', { runningTime }));
  await stage.play({ at: duration - 0.1, duration });
  await stage.tell({ 'eof-reached': true });
  expect(stage.player.isSeen).toBe(isSeen);
  // The player's own state and what it reports have to agree, or one could call a title seen that
  // the other doesn't.
  expect(stage.reports.onProgress.mock.calls.some(([, { completed }]) => completed)).toBe(isSeen);
});

test('a film that goes on where it broke off keeps that place while a notice plays', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 300 });
  await stage.fail('BROKEN_OFF', 'End of data');
  await stage.play({ at: 3, duration: 90 });
  await stage.tell({ 'time-pos': 89.9 });
  await stage.tell({ 'eof-reached': true });
  expect([stage.player.place, stage.player.isSeen]).toEqual([300_000, false]);
  expect(told(stage)).toEqual([[300_000, false]]);
});

// When the player is left, the engine holds the 90 s of the notice while the place, 303 s, is the
// film's. Told together they would make the film look long over, so the length is left undefined.
test('the length of a notice is never told for that of the film that broke off', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 300 });
  await stage.tell({ 'time-pos': 303 });
  await stage.fail('BROKEN_OFF', 'End of data');
  await stage.play({ at: 3, duration: 90 });
  stage.player.dispose();
  expect(stage.reports.onProgress.mock.calls.map(([, progress]) => progress)).toMatchObject([
    { position: 300_000, duration: 600_000 },
    { position: 303_000, duration: undefined, completed: false },
  ]);
});

test('a film that comes after a notice of a moment goes on where it was left', async () => {
  const stage = new PlayerStage(requestFor('a.mkv', { resumePosition: 300_000 }));
  await stage.play({ at: 20, duration: 20 });
  await stage.tell({ 'eof-reached': true });
  await stage.play({ at: 0 });
  // The length of 600 s is enough for `followLength` to send the film to its place, before it has
  // played on.
  expect(stage.commands).toEqual(['seek 300 absolute+exact']);
  await stage.tell({ 'time-pos': 301 });
  expect(told(stage)).toEqual([[301_000, false]]);
});

/** To its end. Where it can't be sought it plays from its beginning. */
async function playNotice(stage: PlayerStage, begins: { at?: number; duration: number }) {
  await stage.play(begins);
  // At 6 s the stream has played long enough to count as playing on, which decides whether a
  // further notice may be followed. A notice that starts at its end skips this and is over in a
  // moment.
  for (const seconds of begins.at ? [] : [6, 20]) await stage.tell({ 'time-pos': seconds });
  await stage.tell({ 'eof-reached': true });
}

/**
 * By default 10 s are played before the break, enough for the film to count as played. Afterwards
 * the player has opened the stream anew, and the next `play` feeds that opening.
 */
async function breakOff(stage: PlayerStage, at: number, playedFrom = at - 10): Promise<void> {
  await stage.play({ at: playedFrom });
  await stage.tell({ 'time-pos': at });
  await stage.fail('BROKEN_OFF', 'End of data');
}

// In the last case the film plays only from 299 s to 300 s, too short to count as played, and
// still has to be sent back to its place.
test.each([
  ['for a moment', { at: 20, duration: 20 }],
  ['that can not be sought', { duration: 20 }],
  ['without a known length', { duration: 0 }],
  ['that can not be sought right after its first pictures', { duration: 20 }, 299],
])(
  'a film that broke off goes on when its panel has sent a notice %s',
  async (_what, notice, playedFrom?: number) => {
    const stage = new PlayerStage(requestFor('a.mkv'));
    await breakOff(stage, 300, playedFrom);
    await playNotice(stage, notice);
    await stage.play();
    expect(stage.commands).toEqual(['seek 300 absolute+exact']);
    expect(stage.reports.onRest).not.toHaveBeenCalled();
    expect(stage.player.place).toBe(300_000);
  },
);

// Left at 15 s, the film has its place inside the 20 s of the notice. A position past the place
// therefore proves nothing by itself, which is why `isFilmAt` asks for `isNotice` too.
test.each([
  { duration: 20, at: 300 },
  { duration: 0, at: 300 },
  { duration: 20, at: 15 },
])(
  'a film whose panel sends a notice of $duration s twice is left at $at s, and Play goes on there',
  async ({ duration, at }) => {
    const stage = new PlayerStage(requestFor('a.mkv'));
    await stage.play();
    stage.player.tracks.selectAudioTrack('2');
    await breakOff(stage, at);
    await playNotice(stage, { duration });
    await playNotice(stage, { duration });
    expect(stage.reports.onRest).toHaveBeenCalledExactlyOnceWith('ended');
    // The three openings are the first, the one after the break and the one after the first
    // notice. That notice played on, so `hasAskedAgain` is set and the second one ends in rest.
    expect([stage.openings.length, stage.player.place]).toEqual([3, at * 1000]);

    stage.player.transport.togglePlayPause();
    await stage.play({ at });
    // The new stream comes with sound 1 selected, so the viewer's earlier choice of 2 has to be
    // set again.
    const sounds = [1, 2].map((id) => ({ type: 'audio', id, selected: id === 1 }));
    await stage.tell({ 'track-list': sounds });
    expect(stage.openings.slice(3)).toMatchObject([{ startMs: at * 1000, paused: false }]);
    expect(stage.commands.at(-1)).toBe('set aid 2');
  },
);

// `goOn` calls `failures.begin`, so what played before the seek doesn't count as progress. Back at
// 15 s the film has gained nothing, and the second break shows a failure instead of a fourth
// opening.
test('a film that breaks off again at its place is not opened for ever, whatever notices come between', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await breakOff(stage, 15);
  await playNotice(stage, { duration: 20 });
  await stage.play();
  await stage.tell({ 'time-pos': 15 });
  await stage.fail('BROKEN_OFF', 'End of data');
  expect(stage.openings).toHaveLength(3);
  expect(stage.player.view.failure).toBe('interrupted');
});

test('a long notice after a film that broke off is never the film seen to its end', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await breakOff(stage, 500);
  // The second round starts with the viewer's Play, which must not turn the notice into the film
  // either. At 310 s it is past the length allowed to a notice, yet it ends 100 s before the place
  // of the film.
  for (let time = 0; time < 2; time++) {
    await stage.play({ duration: 400 });
    for (const seconds of [6, 310, 400]) await stage.tell({ 'time-pos': seconds });
    await stage.tell({ 'eof-reached': true });
    stage.player.transport.togglePlayPause();
    await stage.time.pass(1000);
  }
  expect([stage.player.place, stage.player.isSeen]).toEqual([500_000, false]);
  expect(told(stage).at(-1)).toEqual([500_000, false]);
});

// A notice that is over in a moment doesn't use up the one further try, as nothing has played on.
// So the first case may open three times: at the start, after the short glimpse and after the
// notice that plays through.
test.each([
  ['that can be sought', [{ at: 20, duration: 20 }, { duration: 20 }]],
  ['that can not be sought', [{ duration: 20 }]],
  ['without a known length', [{ duration: 0 }]],
])('a resumed film follows a notice %s by itself, unless that repeats', async (_what, notices) => {
  for (const repeats of [false, true]) {
    const stage = new PlayerStage(requestFor('a.mkv', { resumePosition: 180_000 }));
    for (const notice of notices) await playNotice(stage, notice);
    expect(stage.openings).toHaveLength(notices.length + 1);
    if (repeats) await playNotice(stage, { duration: 20 });
    else await stage.play();
    expect(stage.openings).toHaveLength(notices.length + 1);
    expect(stage.commands).toEqual(repeats ? [] : ['seek 180 absolute+exact']);
    expect(stage.reports.onRest).toHaveBeenCalledTimes(repeats ? 1 : 0);
    expect(stage.player.place).toBe(180_000);
  }
});

// After 6 s the stage is 'settled', or 'on its way' without a length, so only `wasShortNotice`
// could still open the film again. An end at 40 s with a place at 30 s isn't before that place, so
// the film is over.
test.each([
  { duration: 200, end: 200, resumedAt: 250 },
  { duration: 0, end: 200, resumedAt: 250 },
  { duration: 40, end: 40, resumedAt: 30 },
  // Or a notice that was taken for the film, which would be opened for ever.
  { duration: 0, end: 20, resumedAt: 20 },
])(
  'a short film of $end s that was left at $resumedAt s is over at its end',
  async ({ duration, end, resumedAt }) => {
    const stage = new PlayerStage(requestFor('a.mkv', { resumePosition: resumedAt * 1000 }));
    await stage.play({ duration });
    for (const seconds of [6, end / 2, end]) await stage.tell({ 'time-pos': seconds });
    await stage.tell({ 'eof-reached': true });
    expect(stage.openings).toHaveLength(1);
    expect(stage.reports.onRest).toHaveBeenCalledExactlyOnceWith('ended');
  },
);

/** Resumed at 400 s, where a notice comes first. */
async function playAfterNotice(): Promise<PlayerStage> {
  // The stream that is left playing has no length, so `followLength` can't settle whether it is
  // the film; only the time it plays can.
  const stage = new PlayerStage(requestFor('a.mkv', { resumePosition: 400_000 }));
  await stage.play({ at: 20, duration: 20 });
  await stage.tell({ 'eof-reached': true });
  await stage.play({ duration: 0 });
  return stage;
}

test('a film without a known length that comes after a notice goes on where it was left', async () => {
  const stage = await playAfterNotice();
  // Playing starts at 0.1 s, so 5 s means 4.9 s played, and 5.1 s is the first position that
  // counts as playing on. Only then does `follow` send the film to its place.
  await stage.tell({ 'time-pos': 5 });
  expect(stage.commands).toEqual([]);
  await stage.tell({ 'time-pos': 5.1 });
  expect(stage.commands).toEqual(['seek 400 absolute+exact']);
  // Some servers can't seek.
  await stage.tell({ 'time-pos': 11 });
  // The seek had no effect, but the stage is 'on its way', so 11 s isn't taken for the place of
  // the film.
  expect(stage.player.place).toBe(400_000);
  await stage.tell({ 'time-pos': 401 });
  expect(told(stage)).toEqual([[401_000, false]]);
});

test('a film without a known length that is over where it was left begins anew, also after a notice', async () => {
  const stage = await playAfterNotice();
  await stage.tell({ 'time-pos': 6 });
  await stage.tell({ 'time-pos': 400, 'eof-reached': true });
  await stage.play({ duration: 0 });
  await stage.tell({ 'time-pos': 6 });
  // The end at 400 s comes without a length in the stage 'opened', so it isn't taken for a notice.
  // The stage remains 'settled', and playing on in the third opening causes no second seek.
  expect(stage.openings.map(({ startMs }) => startMs)).toEqual([400_000, undefined, undefined]);
  expect(stage.commands).toHaveLength(1);
});

test('whoever seeks in a film that comes after a notice stays there', async () => {
  const stage = await playAfterNotice();
  // The viewer's seek sets `seekTarget`, which makes the stage 'settled' at the next position.
  // Without that, 400 s would be sought as soon as the film had played on.
  stage.player.transport.seekRecordingRewind(500_000);
  await stage.tell({ 'time-pos': 500 });
  await stage.time.pass(1000);
  await stage.tell({ 'time-pos': 505 });
  expect(stage.commands).toEqual(['seek 500 absolute+exact']);
  expect(stage.player.place).toBe(505_000);
});

/** Another stream is to go on at 590 s, and is over there at once. */
async function changeSource(
  stage: PlayerStage,
  { playedFrom = 585, duration }: { playedFrom?: number; duration: number },
): Promise<void> {
  // From 585 s to 590 s is just enough to count as played. With `playedFrom` at 590 the film has
  // only told its place, and a shorter cut then begins anew instead of being over.
  await stage.play({ at: playedFrom });
  await stage.tell({ 'time-pos': 590 });
  await stage.fail('OPEN_FAILED', 'HTTP error 404');
  // The engine tells its place before any length.
  await stage.tell({ 'time-pos': 590 });
  await stage.play({ at: duration || 590, duration });
  await stage.tell({ 'eof-reached': true });
}
const resumed = { resumePosition: 590_000 };
const onNextCandidate = async () => requestFor('b.mkv', resumed);

test('a film almost seen is over when its next source has a shorter cut, and begins anew for who asks', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'), { onNextCandidate });
  await changeSource(stage, { duration: 570 });
  expect(stage.opened).toEqual(['a.mkv', 'b.mkv']);
  expect(stage.reports.onRest).toHaveBeenCalledExactlyOnceWith('ended');
  expect(stage.player.place).toBe(590_000);
  stage.player.transport.togglePlayPause();
  await stage.play({ duration: 570 });
  await stage.time.pass(1000);
  // A new beginning may still be a notice, so 2 s and 299 s are held back. 301 s is too long for
  // one: `stay` makes it the new place, which is told as a way back from 590 s.
  for (const seconds of [2, 299, 301]) await stage.tell({ 'time-pos': seconds });
  expect(told(stage)).toEqual([
    [585_000, false],
    [590_000, false],
    [301_000, true],
  ]);
});

test('a film almost seen is over when its next source sends a notice and then a shorter cut', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'), { onNextCandidate });
  await changeSource(stage, { duration: 20 });
  await stage.play({ duration: 570 });
  // The film has played before, so 570 s, too long for a notice, is enough to send it to 590 s
  // although this cut ends earlier. There it is over, and isn't opened a fourth time.
  expect(stage.commands).toEqual(['seek 590 absolute+exact']);
  await stage.tell({ 'time-pos': 590, 'eof-reached': true });
  expect(stage.openings).toHaveLength(3);
  expect(stage.reports.onRest).toHaveBeenCalledExactlyOnceWith('ended');
});

// An unknown length is 0 and so may still be a notice, which is why the second case begins anew
// even though the film has played.
test.each([
  ['a notice comes in place of a film almost seen', { duration: 20 }],
  ['a film almost seen has no known length in its next source', { duration: 0 }],
  [
    'a film is shorter in its second source and has only told its place in the first',
    { playedFrom: 590, duration: 570 },
  ],
])('%s: it gets another chance from its beginning', async (_what, change) => {
  const stage = new PlayerStage(requestFor('a.mkv', resumed), { onNextCandidate });
  await changeSource(stage, change);
  expect(stage.opened).toEqual(['a.mkv', 'b.mkv', 'b.mkv']);
  expect(stage.openings.at(-1)?.startMs).toBeUndefined();
});

// What counts as played belongs to one title. The second episode ends at 570 s, before its place
// at 590 s, and begins anew because nothing of it has been watched.
test('an episode that is resumed beyond its end begins anew, whatever played before', async () => {
  const onNextEpisode = async () => requestFor('2.mkv', resumed);
  const stage = new PlayerStage(requestFor('1.mkv'), { onNextEpisode });
  await stage.play({ at: 300 });
  await stage.player.episodes.playNextEpisode();
  await stage.play({ at: 570, duration: 570 });
  await stage.tell({ 'eof-reached': true });
  expect(stage.opened).toEqual(['1.mkv', '2.mkv', '2.mkv']);
});

test('a film without a known length whose viewer goes to its end at once is over there', async () => {
  const stage = new PlayerStage(requestFor('a.mkv', { resumePosition: 300_000 }));
  await stage.play({ at: 300, duration: 0 });
  // The skip from 300 s to 360 s makes the stage 'settled'. In the stage 'opened' the same end
  // would start the film over.
  stage.player.transport.skipBy(60);
  await stage.tell({ 'time-pos': 360, 'eof-reached': true });
  expect(stage.openings).toHaveLength(1);
  expect(stage.reports.onRest).toHaveBeenCalledExactlyOnceWith('ended');
});

// After a real end the other source is asked to start at 0; after a notice of 20 s it gets the 150
// s that the film was resumed with.
test.each([
  ['of a film that is over begins anew', 600, 0],
  ['that is chosen after a notice goes on where the film was', 20, 150_000],
])('another source %s', async (_what, duration, expected) => {
  const onTryAnotherSource = vi.fn<NonNullable<PlayerInputs['onTryAnotherSource']>>(
    async () => undefined,
  );
  const request = requestFor('a.mkv', { resumePosition: 150_000 });
  const stage = new PlayerStage(request, { onTryAnotherSource });
  await stage.play({ at: duration - 0.1, duration });
  await stage.tell({ 'eof-reached': true });
  stage.player.sources.tryAnotherSource();
  expect(onTryAnotherSource.mock.lastCall?.[1]).toBe(expected);
});

// The sought place is told although hardly any time has passed since the report at 60 s. Otherwise
// the other source would leave 60 s as the last known place.
test.each([
  ['fails', (stage: PlayerStage) => stage.fail('OPEN_FAILED', 'HTTP error 404')],
  ['is changed', async ({ player }: PlayerStage) => player.sources.tryAnotherSource()],
])('a place that was sought just before the source %s is not lost', async (_what, change) => {
  const other = async () => requestFor('b.mkv');
  const answers = { onNextCandidate: other, onTryAnotherSource: other };
  const stage = new PlayerStage(requestFor('a.mkv'), answers);
  await stage.play({ at: 60 });
  stage.player.transport.seekRecordingRewind(300_000);
  await stage.tell({ 'time-pos': 300 });
  await change(stage);
  await stage.settle();
  stage.player.dispose();
  expect(stage.opened).toEqual(['a.mkv', 'b.mkv']);
  expect(told(stage)).toEqual([
    [60_000, false],
    [300_000, false],
  ]);
});

test('a film that is over is told as seen once, also when another source is chosen then', async () => {
  const onTryAnotherSource = async () => requestFor('b.mkv');
  const stage = new PlayerStage(requestFor('a.mkv'), { onTryAnotherSource });
  await stage.play({ at: 600 });
  await stage.tell({ 'eof-reached': true });
  stage.player.sources.tryAnotherSource();
  await stage.settle();
  expect(stage.opened).toEqual(['a.mkv', 'b.mkv']);
  const seen = stage.reports.onProgress.mock.calls.filter(([, { completed }]) => completed);
  expect(seen).toHaveLength(1);
});

// Place 0 is a real position and has to be told; a check that takes 0 for nothing would leave 300
// s standing.
test('who goes back to the very beginning and leaves has left it there', async () => {
  const stage = new PlayerStage(requestFor('a.mkv', { resumePosition: 300_000 }));
  await stage.play({ at: 300 });
  await stage.tell({ pause: true });
  stage.player.transport.seekRecordingRewind(0);
  await stage.tell({ 'time-pos': 0 });
  stage.player.dispose();
  expect(told(stage)).toEqual([
    [300_000, false],
    [0, true],
  ]);
});

test('a clock that is set back keeps no place from being told', async () => {
  let now = Date.UTC(2026, 9, 25, 3);
  const stage = new PlayerStage(requestFor('a.mkv'), { now: () => new Date(now) });
  await stage.play({ at: 100 });
  // An hour back makes the time since the last report negative. If that counted as too soon,
  // nothing would be told until the clock had caught up.
  now -= 3_600_000;
  await stage.tell({ 'time-pos': 101 });
  expect(told(stage)).toHaveLength(2);
});

test('playing means that pictures move', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play();
  await stage.tell({ 'paused-for-cache': true });
  await stage.tell({ 'paused-for-cache': false });
  await stage.tell({ pause: true });
  // Waiting for data stops the playing as a pause does, but only the viewer's pause reaches
  // `onPaused`, with the place of 100 ms and the length.
  expect(stage.reports.onPlayingChanged.mock.calls).toEqual([[true], [false], [true], [false]]);
  expect(stage.reports.onPaused).toHaveBeenCalledExactlyOnceWith(
    stage.player.request,
    100,
    600_000,
  );
});
