/*
 * Drives a player through failures and checks what it does next: open the same stream again, wait,
 * go on from another source, or show the failure. On a PlayerStage the test plays the engine, with
 * play, tell, fail and hinder for what the engine reports and log for its log lines, while
 * time.pass moves the stage's clock. The outcome is read from the openings, the player's view and
 * the calls to the page. Places are told in seconds but opened in milliseconds, so 180 comes back
 * as 180_000.
 */
import { expect, onTestFinished, test, vi } from 'vitest';
import { createHttp } from '../../../../host/http/http.ts';
import { StandInServer } from '../../../../test/world/stand_in_server.ts';
import { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { Address } from '../../../platform/address/address.ts';
import type { NetworkKind } from '../../../platform/host/device.ts';
import type { MediaLogLine } from '../../../platform/host/media.ts';
import { channelFor, PlayerStage, requestFor } from '../../testing/player_stage.ts';
import type { PlayerInputs } from '../player_inputs.ts';

/**
 * Each call takes the next name and carries the resume position over. Once the names are used up
 * it answers undefined: there is no other source left.
 */
const next = (...names: string[]) =>
  vi.fn<NonNullable<PlayerInputs['onNextCandidate']>>(async (_request, resumePosition) => {
    const name = names.shift();
    return name === undefined ? undefined : requestFor(name, { resumePosition });
  });

test('a film that breaks off goes on at its place: first by itself, then from another source', async () => {
  const onNextCandidate = next('b.mkv');
  const stage = new PlayerStage(requestFor('a.mkv'), { onNextCandidate });
  await stage.play({ at: 180 });
  // The text alone would be sorted as an unsupported format, yet a film that broke off while
  // playing is first opened again from the same source.
  await stage.fail('BROKEN_OFF', 'Could not open codec.');
  await stage.fail('OPEN_FAILED', 'Connection refused');
  expect(stage.opened).toEqual(['a.mkv', 'a.mkv', 'b.mkv']);
  expect(stage.openings.map(({ startMs }) => startMs)).toEqual([undefined, 180_000, 180_000]);
  // The third argument holds the ids of the sources that have failed so far.
  expect(onNextCandidate.mock.lastCall![2]).toEqual(new Set(['a.mkv']));
  expect(stage.reports.onRequestChanged).toHaveBeenCalledOnce();

  // The only other name is used up, so this refusal is final and reaches the view. Each retry
  // after it adds exactly one opening, still at 180 seconds.
  await stage.fail('OPEN_FAILED', 'Connection refused');
  expect(stage.player.view).toMatchObject({ failure: 'unreachable', isOpening: false });
  for (const attempt of [4, 5]) {
    await stage.player.failures.retryAfterFailure();
    expect(stage.openings).toHaveLength(attempt);
    expect(stage.openings.at(-1)!.startMs).toBe(180_000);
    await stage.fail('OPEN_FAILED', 'Connection refused');
  }
  expect(stage.reports.onFailure).toHaveBeenCalledTimes(2);
});

// Playing on from 180 to 186 earns the film another new opening after the next break. The two
// seconds from 186 to 188 do not, so the third break is shown as interrupted.
test('a film that breaks off is opened anew at its place, once until it has played on, with its decoder', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 180 });
  await stage.fail('BROKEN_OFF', 'Stream ends prematurely');
  await stage.play({ at: 180 });
  await stage.tell({ 'time-pos': 186 });
  await stage.fail('BROKEN_OFF', 'Stream ends prematurely');
  await stage.play({ at: 186 });
  await stage.tell({ 'time-pos': 188 });
  await stage.fail('BROKEN_OFF', 'Stream ends prematurely');
  expect(stage.openings.map(({ startMs }) => startMs)).toEqual([undefined, 180_000, 186_000]);
  // The value "no" would turn hardware decoding off; a stream that ends too early is not blamed on
  // the decoder.
  expect(stage.openings.map(({ options }) => options?.['hwdec'])).not.toContain('no');
  expect(stage.player.view.failure).toBe('interrupted');
});

// The second break comes at 204, four seconds after the place of the new opening. That is too
// little progress to earn one more, unlike the six seconds in the test before.
test('a film that breaks off again at its place is not opened a third time', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 180 });
  for (const place of [200, 204]) {
    // With its first picture the engine no longer waits, and tells the place only then.
    await stage.tell({ seeking: false, 'time-pos': place });
    await stage.fail('BROKEN_OFF', 'Stream ends prematurely');
  }
  expect(stage.openings.map(({ startMs }) => startMs)).toEqual([undefined, 200_000]);
  expect(stage.player.view.failure).toBe('interrupted');
});

test('a film that is refused its place reads on to there when a new opening was no help', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 60 });
  stage.player.transport.seekRecordingRewind(300_000);
  await stage.tell({ 'time-pos': 300, seeking: true });
  // Three refusals lead to a single new opening at 300 seconds. After that the player leaves the
  // engine to read on towards the place and shows no failure.
  for (let refusal = 0; refusal < 3; refusal++) {
    await stage.hinder('SEEK_REFUSED');
    await stage.tell({ 'time-pos': 300, seeking: true });
  }
  expect(stage.openings.map(({ startMs }) => startMs)).toEqual([undefined, 300_000]);
  expect(stage.player.view.failure).toBeUndefined();
  // Only when the engine has missed the place as well does the player give up. It stops the engine
  // but keeps 300_000 as its place.
  await stage.hinder('PLACE_MISSED');
  expect(stage.player.view.failure).toBe('interrupted');
  expect(stage.commands.at(-1)).toBe('stop');
  expect(stage.player.place).toBe(300_000);
});

const TIME_OUT = {
  prefix: 'ffmpeg',
  level: 'warn',
  text: 'http: Will reconnect at 710000 in 0 second(s), error=Connection timed out.',
} as const;
/**
 * In a film of parts the line starts again at 0 and names no error, and still has to count as
 * silence.
 */
const PART_TIME_OUT = { ...TIME_OUT, text: 'http: Will reconnect at 0 in 1 second(s).' };
/**
 * The same line with another error: here the connection broke, which must not be taken for
 * silence.
 */
const LOST = {
  ...TIME_OUT,
  text: 'http: Will reconnect at 710000 in 0 second(s), error=Input/output error.',
};

/** The film has played all that it got. */
async function fallSilent(stage: PlayerStage, line: MediaLogLine = TIME_OUT): Promise<void> {
  // The cache reaches one second past the place at 180 and the engine waits for more, so the log
  // line meets a film that has really run dry.
  await stage.tell({ 'demuxer-cache-time': 181, 'paused-for-cache': true });
  stage.log(line);
}

test.each([
  ['a film', TIME_OUT],
  ['a film of parts', PART_TIME_OUT],
])(
  '%s whose server falls silent is opened anew after 10 seconds, then another source goes on',
  async (_what, line) => {
    const stage = new PlayerStage(requestFor('a'), { onNextCandidate: next('b') });
    await stage.play({ at: 180 });
    await fallSilent(stage, line);
    // The two waits enclose the limit: nothing happens at 9.9 seconds, and at 10.1 the same source
    // is opened again.
    await stage.time.pass(9900);
    expect(stage.opened).toEqual(['a']);
    await stage.time.pass(200);
    expect(stage.opened).toEqual(['a', 'a']);
    await stage.time.pass(12_000);
    // The second silence is not waited out for another 10 seconds: the time-out line, coming 12
    // seconds after the new opening, sends the player straight to the other source.
    stage.log(line);
    await stage.settle();
    expect(stage.opened).toEqual(['a', 'a', 'b']);
    expect(stage.openings.map(({ startMs }) => startMs)).toEqual([undefined, 180_000, 180_000]);
  },
);

// Each case lacks one thing that makes a silence: the time-out, the lasting lack of data, the wish
// to play, or a kind of stream that is watched for it.
test.each<[string, PlaybackRequest, (stage: PlayerStage) => Promise<void>]>([
  ['a film whose connection broke', requestFor('a'), (stage) => fallSilent(stage, LOST)],
  [
    'a film that gets data again',
    requestFor('a'),
    async (stage) => {
      await fallSilent(stage);
      await stage.time.pass(9000);
      // A tenth of a second more in the cache is enough to show that data flows again, even 9
      // seconds into the silence.
      await stage.tell({ 'demuxer-cache-time': 181.1 });
    },
  ],
  [
    'a film that is paused',
    requestFor('a'),
    async (stage) => {
      await fallSilent(stage);
      await stage.tell({ pause: true });
    },
  ],
  ['a channel', channelFor('a'), fallSilent],
  [
    'a past programme whose engine goes on after its longer wait',
    { ...requestFor('a'), candidateId: undefined },
    async (stage) => {
      // The engine is starved for 13 seconds before the time-out line comes, and data follows at
      // once. Opening anew after 10 seconds would have cut off a stream that recovers by itself.
      await stage.tell({ 'demuxer-cache-time': 181, 'paused-for-cache': true });
      await stage.time.pass(13_000);
      stage.log(TIME_OUT);
      await stage.tell({ 'demuxer-cache-time': 181.1 });
    },
  ],
])('%s is not taken for silent', async (_what, request, happen) => {
  const stage = new PlayerStage(request);
  await stage.play({ at: 180 });
  await happen(stage);
  // Twice the limit of 10 seconds, so a new opening that was merely late would show up too.
  await stage.time.pass(20_000);
  expect(stage.openings).toHaveLength(1);
});

// The same kind of request as the past programme above, but its format is told as hls. With that
// the limit of 10 seconds holds for it as well.
test('a past programme of parts whose panel falls silent is opened anew after 10 seconds', async () => {
  const stage = new PlayerStage({ ...requestFor('a'), candidateId: undefined });
  await stage.play({ at: 180 });
  await stage.tell({ 'file-format': 'hls' });
  await fallSilent(stage, PART_TIME_OUT);
  await stage.time.pass(9900);
  expect(stage.openings).toHaveLength(1);
  await stage.time.pass(200);
  expect(stage.openings.map(({ startMs }) => startMs)).toEqual([undefined, 180_000]);
});

// While nothing answers at all, a film waits on its own source, since another one would fare no
// better. The two rows differ in what is left when the wait is over.
test.each([
  ['of all sources', { onNextCandidate: next('b') }],
  ['of its only source', { untriedStreams: undefined }],
])('a film waits for the end of a silence %s', async (_whose, answers) => {
  const stage = new PlayerStage(requestFor('a'), answers);
  // The player's own question to the server gets no answer either, which makes the whole
  // connection suspect and not just this stream.
  stage.httpStatus = undefined;
  await stage.play({ at: 180 });
  await fallSilent(stage);
  await stage.time.pass(10_000);
  for (const reason of ['Failed to open it.', 'Connection timed out Failed to open it.']) {
    await stage.fail('OPEN_FAILED', reason);
    await stage.time.pass(2000);
  }
  stage.log(TIME_OUT);
  await stage.time.pass(12_000);
  // The five openings are the first one, one after the 10 seconds of silence, one after each of
  // the two failures and one after the next time-out line.
  expect(stage.opened).toEqual(['a', 'a', 'a', 'a', 'a']);
  await stage.time.pass(10_000);
  expect(stage.player.view.failure).toBeUndefined();
  stage.log(TIME_OUT);
  await stage.settle();
  // When the wait has run out, the film goes on from the other source if there is one, and
  // otherwise ends as interrupted.
  expect(stage.opened.at(-1)).toBe('onNextCandidate' in answers ? 'b' : 'a');
  expect(stage.player.view.failure).toBe('onNextCandidate' in answers ? undefined : 'interrupted');
});

// With 0 the network is back by the first failure after the silence, with 1 a failed try comes
// before that. Neither may cost the film its source.
test.each([0, 1])(
  'a film goes on itself when the network comes back during try %i after its silence',
  async (triesBefore) => {
    const stage = new PlayerStage(requestFor('a'), { onNextCandidate: next('b') });
    const fail = async () => {
      await stage.fail('OPEN_FAILED', 'Failed to open it.');
      await stage.time.pass(2000);
    };
    stage.httpStatus = undefined;
    await stage.play({ at: 180 });
    await fallSilent(stage);
    await stage.time.pass(10_000);
    for (let tries = 0; tries < triesBefore; tries++) await fail();
    stage.httpStatus = 200;
    // This try may have begun while the network was still away, so its failure is forgiven
    // although the server answers now. The next failure has no such excuse and leads to b.
    await fail();
    expect(new Set(stage.opened)).toEqual(new Set(['a']));
    await fail();
    expect(stage.opened.at(-1)).toBe('b');
  },
);

// Silence and refusal take turns, four failures in all. A change of reason must not start the
// waiting over each time, or the film would never come to a failure.
test('a film whose only server now says nothing and now refuses is not waited for without end', async () => {
  const stage = new PlayerStage(requestFor('a'), { untriedStreams: undefined });
  await stage.play({ at: 180 });
  for (let tries = 0; tries < 2; tries++) {
    for (const reason of ['Connection timed out', 'HTTP error 503']) {
      await stage.fail('OPEN_FAILED', reason);
      await stage.time.pass(2000);
    }
  }
  expect(stage.player.view.failure).toBe('unreachable');
});

test('a film is waited for when its panel answers while all its streams are silent', async () => {
  // The address of b counts as untried until b itself has failed; after that no stream is left to
  // ask.
  const untriedStreams = (failedIds: ReadonlySet<string>) =>
    failedIds.has('b') ? [] : [requestFor('b').url];
  const stage = new PlayerStage(requestFor('a'), { onNextCandidate: next('b'), untriedStreams });
  const fail = () => stage.fail('OPEN_FAILED', 'Failed to open it.');
  await stage.play({ at: 180 });
  // Twelve failures, two seconds apart, make 24 seconds. In that time b is tried once, and then
  // the player returns to a at its place and stays with it.
  for (let second = 0; second < 24; second += 2) {
    await fail();
    await stage.time.pass(2000);
  }
  expect(stage.opened.slice(0, 4)).toEqual(['a', 'b', 'a', 'a']);
  expect(stage.openings.at(-1)).toMatchObject({ url: stage.openings[0]!.url, startMs: 180_000 });
  expect(stage.player.view.failure).toBeUndefined();
  // Ten seconds more bring the wait to 34 seconds, and the next failure is the last one.
  await stage.time.pass(10_000);
  await fail();
  expect(stage.player.view.failure).toBe('unreachable');
});

// Uses a real local server and a real http client. Hanging up is also a sign of life: the network
// is there, so the fault lies with the stream of a and the player moves on to b.
test('a server that hangs up on whoever asks for no stream is there, and its film goes on', async () => {
  const server = await StandInServer.start();
  onTestFinished(() => server.close());
  const http = await createHttp();
  onTestFinished(() => http.close());
  server.disturb('/', { hangUp: true });
  const untriedStreams = () => [Address.parse(`${server.origin}/b`)!];
  const stage = new PlayerStage(requestFor('a'), { onNextCandidate: next('b'), untriedStreams });
  const { player } = stage;
  // Only http is replaced; the rest of the stage's host stays, so the engine is still played by
  // the test.
  player.changeInputs({ ...player.inputs, host: { ...player.inputs.host, http } });
  await stage.play({ at: 180 });
  await stage.fail('OPEN_FAILED', 'Failed to open it.');
  // The answer comes over a real socket, which the stage's clock does not drive, so the
  // expectation is repeated until it holds.
  await vi.waitFor(() => expect(stage.opened).toEqual(['a', 'b']));
});

/**
 * This text gives its reason, the network that can not be reached, and is what saysNoRoute looks
 * for.
 */
const NO_NETWORK =
  'tcp: Connection to tcp://partner.test:80 failed: Network is unreachable Failed to open it.';
/**
 * saysNoName looks for the host name that can't be resolved. Beyond the failed opening no phrase
 * of the classifier matches, so isFailedToOpen holds for this text as well.
 */
const NO_NAME =
  'tcp: Failed to resolve hostname partner.test: Temporary failure in name resolution Failed to open it.';

// The remembered kind is finer than what classifyPlaybackError yields: a page in place of a film
// would be an unsupported format there, and noNetwork is not among its results. What has happened
// before counts too, since the same time-out is unreachable at the start and interrupted once the
// film has played.
test.each<[string, string, string, { at: number }?]>([
  ['a server that is silent', 'Connection timed out', 'unreachable'],
  ['a missing file', 'Failed to open it: HTTP error 404', 'gone'],
  ['a panel that is busy', 'HTTP error 503 Service Unavailable Failed to open it.', 'unreachable'],
  ['a missing network', NO_NAME, 'noNetwork'],
  ['a server that is silent midway', 'Connection timed out', 'interrupted', { at: 180 }],
  ['a page in place of a film', 'Failed to recognize file format.', 'noFilm'],
  ['an unknown codec', 'Could not open codec. No video or audio streams.', 'unsupportedFormat'],
])('%s is remembered as what it is', async (_, reason, kind, played) => {
  const onNextCandidate = next('b.mkv');
  const stage = new PlayerStage(requestFor('a.mkv'), { onNextCandidate });
  if (played) await stage.play(played);
  // A decoder may have been to blame.
  while (!onNextCandidate.mock.lastCall) await stage.fail('OPEN_FAILED', reason);
  // The fourth argument is the kind of failure handed on with the request for another source.
  expect(onNextCandidate.mock.lastCall[3]).toBe(kind);
});

// Time tells the first two apart, as the text is the same: 5 seconds without a word are silence,
// 100 ms are not. A 503 is an answer however late it comes, so the third row is not silent.
test.each([
  ['says nothing for seconds', 5000, 'Failed to open it.', 'silent'],
  ['hangs up at once', 100, 'Failed to open it.', 'unreachable'],
  ['is slow to say that it is busy', 5000, 'HTTP error 503 Failed to open it.', 'unreachable'],
])('a server that %s is remembered so', async (_, passed, reason, kind) => {
  const onNextCandidate = next('b');
  const stage = new PlayerStage(requestFor('a'), { onNextCandidate });
  await stage.time.pass(passed);
  await stage.fail('OPEN_FAILED', reason);
  expect(onNextCandidate.mock.lastCall?.[3]).toBe(kind);
});

// Here the engine reports nothing, not even a failure. The player ends the opening by itself after
// 30 seconds and goes on to b.
test('an opening that leads to nothing for half a minute was silence', async () => {
  const onNextCandidate = next('b');
  const stage = new PlayerStage(requestFor('a'), { onNextCandidate });
  await stage.time.pass(30_000);
  expect(onNextCandidate.mock.lastCall?.[3]).toBe('silent');
  expect(stage.opened).toEqual(['a', 'b']);
});

// Both requests belong to the same content and differ only in the episode number, which is enough
// to keep their failures apart.
test('a retry forgives what failed of the same title before: it may have been an outage', async () => {
  const [first, second] = [1, 2].map((episodeNumber) => ({
    ...requestFor(`${episodeNumber}`),
    identity: { provider: 'tmdb', mediaType: 'episode', contentId: '7', episodeNumber },
  }));
  const { failures } = PlaybackRequest.insteadOf(first!, second!, 'unreachable');
  // Adds a failure of the second episode to that of the first. The retry plays the second episode,
  // so only the note on the first may remain.
  const request = PlaybackRequest.insteadOf({ ...second!, failures }, second!, 'unreachable');
  const stage = new PlayerStage(request);
  await stage.fail('OPEN_FAILED', 'Connection refused');
  await stage.player.failures.retryAfterFailure();
  expect(stage.player.request.failures).toEqual(failures);
});

// The second failure is still put down to the network although the server answers by then, because
// the opening of b may have begun without one. Only c, refused with a 503 after that, is blamed
// itself.
test('no version is to blame for a network that comes back while one after the other is tried', async () => {
  const onNextCandidate = next('b', 'c');
  const stage = new PlayerStage(requestFor('a'), { onNextCandidate });
  stage.httpStatus = undefined;
  await stage.fail('OPEN_FAILED', 'Failed to open it.');
  stage.httpStatus = 200;
  await stage.fail('OPEN_FAILED', 'Failed to open it.');
  await stage.fail('OPEN_FAILED', 'HTTP error 503');
  expect(stage.opened).toEqual(['a', 'b', 'c']);
  expect(onNextCandidate.mock.calls.map(([, , , kind]) => kind)).toEqual([
    'noNetwork',
    'noNetwork',
    'unreachable',
  ]);
});

// The verdict on the first source is not carried over: b fails with a time-out of its own and is
// remembered as unreachable, not as a case of no network.
test('a source whose name is gone says nothing of the next one, whose server is silent', async () => {
  const onNextCandidate = next('b', 'c');
  const stage = new PlayerStage(requestFor('a'), { onNextCandidate });
  await stage.fail('OPEN_FAILED', NO_NAME);
  await stage.fail('OPEN_FAILED', 'Connection timed out');
  expect(onNextCandidate.mock.calls.map(([, , , kind]) => kind)).toEqual([
    'noNetwork',
    'unreachable',
  ]);
});

test('a film of parts that fails is not opened once more while other servers are asked', async () => {
  const stage = new PlayerStage(requestFor('a.m3u8'), { onNextCandidate: next('b') });
  const { player, time } = stage;
  const silence = new DOMException('No answer', 'TimeoutError');
  // Each question fails after 3 seconds on the stage's clock, so time.pass decides when the player
  // learns that nobody answers.
  const send = () => new Promise<never>((_, fail) => time.startTimer(3000, () => fail(silence)));
  const host = { ...player.inputs.host, http: { ...player.inputs.host.http, send } };
  player.changeInputs({ ...player.inputs, host });
  await time.pass(8000);
  await stage.fail('OPEN_FAILED', 'Connection timed out');
  // Covers the whole time of the question. A second opening of a.m3u8 during it would stand
  // between the two expected names.
  await time.pass(3000);
  expect(stage.opened).toEqual(['a.m3u8', 'b']);
});

// The kind of network does not settle it alone: a VPN or wifi may be reported while the text says
// that no way or no name is found, and the player has to wait then too.
test.each<[string, PlaybackRequest, string, NetworkKind]>([
  ['a film', requestFor('a'), NO_NETWORK, 'none'],
  ['a film over a VPN', requestFor('a'), NO_NETWORK, 'vpn'],
  ['a channel', channelFor('a'), NO_NAME, 'wifi'],
])(
  '%s that has played waits for the network before another source is tried',
  async (_what, request, reason, network) => {
    const stage = new PlayerStage(request, { onNextCandidate: next('b', 'c') });
    await stage.play({ at: 180 });
    const waitInVain = async (seconds: number) => {
      stage.networks = [network];
      // A failure every 2 seconds, so 24 seconds mean twelve of them, each followed by time for
      // the next opening.
      for (let waited = 0; waited < seconds; waited += 2) {
        await stage.fail('OPEN_FAILED', reason);
        await stage.time.pass(2000);
      }
    };
    for (const place of [180, 190]) {
      await waitInVain(24);
      stage.networks = ['wifi'];
      await stage.play({ at: place });
      // Six seconds of playing end the outage. Without that, the second round of 24 seconds would
      // add to the first and use up the wait.
      await stage.tell({ 'time-pos': place + 6 });
    }
    expect(new Set(stage.opened)).toEqual(new Set(['a']));
    // Even after 26 seconds in one go nothing is shown but an opening; the next failure then moves
    // on to b.
    await waitInVain(26);
    expect(stage.player.view).toMatchObject({ failure: undefined, isOpening: true });
    await stage.fail('OPEN_FAILED', reason);
    expect(stage.opened.at(-1)).toBe('b');
    // The long wait is not granted again to b, which has not played: one failure and 4 seconds
    // lead on to c.
    await stage.fail('OPEN_FAILED', reason);
    await stage.time.pass(4000);
    expect(stage.opened.at(-1)).toBe('c');
  },
);

test.each<NetworkKind>(['wifi', 'none'])(
  'a film whose server alone is lost goes on from another source at once, where the host sees the network %s',
  async (network) => {
    const stage = new PlayerStage(requestFor('a'), { onNextCandidate: next('b') });
    // Set before the film plays, unlike in the test above. A film that played while the host
    // already saw no network shows that this report says nothing about the loss, so the player
    // does not wait.
    stage.networks = [network];
    await stage.play({ at: 180 });
    await stage.fail('OPEN_FAILED', NO_NETWORK);
    expect(stage.opened).toEqual(['a', 'b']);
  },
);

// The clock jumps by an hour while only 2 seconds pass for the timers, as when a device sleeps.
// Counting that hour as waiting would send the film to b at the next failure; instead 24 more
// seconds are still within the new wait.
test('a device that slept while its player waited for the network waits anew', async () => {
  let nowMs = 0;
  const now = () => new Date(nowMs);
  const stage = new PlayerStage(requestFor('a'), { onNextCandidate: next('b'), now });
  await stage.play({ at: 180 });
  stage.networks = ['none'];
  for (const passedMs of [0, 3_600_000, 24_000]) {
    nowMs += passedMs;
    await stage.fail('OPEN_FAILED', NO_NETWORK);
    await stage.time.pass(2000);
  }
  expect(stage.opened).toEqual(['a', 'a', 'a', 'a']);
});

// The toggle falls between a failure and the next opening. The wish therefore has to be carried
// into that opening, first as paused and then as playing, each time at the same place.
test('a film that is paused while the player waits for the network stays paused, until it is to play', async () => {
  const stage = new PlayerStage(requestFor('a'));
  await stage.play({ at: 180 });
  stage.networks = ['none'];
  await stage.fail('BROKEN_OFF', 'End of data');
  for (const paused of [true, false]) {
    await stage.fail('OPEN_FAILED', NO_NETWORK);
    stage.player.transport.togglePlayPause();
    await stage.time.pass(2000);
    expect(stage.openings.at(-1)).toMatchObject({ startMs: 180_000, paused });
  }
});

test('a retry returns to the stream that the player has left by itself, at its place, with its tracks', async () => {
  const stage = new PlayerStage(requestFor('a'), { onNextCandidate: next('b', 'c') });
  await stage.play({ at: 180 });
  stage.player.tracks.selectAudioTrack('2');
  // Fails as often as it takes, because the number of tries before the failure is shown is not the
  // point here.
  while (!stage.player.view.failure) await stage.fail('OPEN_FAILED', 'Connection refused');
  expect(stage.player.view.failure).toBe('unreachable');
  await stage.player.failures.retryAfterFailure();
  expect(stage.opened).toEqual(['a', 'b', 'c', 'a']);
  expect(stage.openings.at(-1)!.startMs).toBe(180_000);
  expect(stage.reports.onRequestChanged.mock.lastCall![0].candidateId).toBe('a');
  await stage.play({ at: 180 });
  // The new opening starts with the first audio track selected. Once the list shows that track 2
  // exists, the player selects it again as the viewer had it.
  await stage.tell({ 'track-list': [1, 2].map((id) => ({ type: 'audio', id, selected: id < 2 })) });
  expect(stage.commands.at(-1)).toBe('set aid 2');
});

// The second source starts at 3 seconds instead of the wished 300. Its position must not replace
// the wish, so the retry goes back to the first address at 300_000.
test('a place that another source has not kept is not lost by a retry', async () => {
  const request = requestFor('a', { resumePosition: 300_000 });
  const stage = new PlayerStage(request, { onNextCandidate: next('b') });
  await stage.fail('OPEN_FAILED', 'Operation timed out');
  await stage.play({ at: 3 });
  while (!stage.player.view.failure) await stage.fail('BROKEN_OFF', 'End of data');
  await stage.player.failures.retryAfterFailure();
  expect(stage.openings.at(-1)).toMatchObject({ url: request.url.toString(), startMs: 300_000 });
});

const lose = (stage: PlayerStage) => stage.fail('OPEN_FAILED', 'Connection refused');

// The first column names the source that a retry opens. It goes back to the first source unless
// that one was refused alone, the second one has really played, or the viewer has chosen for
// himself.
test.each<[string, string, (stage: PlayerStage) => Promise<void>]>([
  ['a', 'nobody has answered for the first one', lose],
  [
    'a',
    'the second one has only sent a notice',
    async (stage) => {
      await stage.play({ at: 180 });
      await lose(stage);
      await stage.play({ duration: 0 });
      // Six seconds would count as having played on, as in a later case, but a stream with a
      // duration of 0 that then ends is no film.
      await stage.tell({ 'time-pos': 6 });
      await stage.tell({ 'eof-reached': true });
    },
  ],
  ['b', 'the first one was refused', (stage) => stage.fail('OPEN_FAILED', 'HTTP error 503')],
  [
    'a',
    'both were refused alike, as by a panel that is busy',
    async (stage) => {
      // Refused alike, neither source is better than the other, so the first one gets the retry.
      for (const _ of ['a', 'b']) await stage.fail('OPEN_FAILED', 'HTTP error 503');
    },
  ],
  [
    'b',
    'the second one has played on',
    async (stage) => {
      await stage.play({ at: 180 });
      await lose(stage);
      await stage.play({ at: 180 });
      await stage.tell({ 'time-pos': 186 });
    },
  ],
  [
    'b',
    'the second one has played on beneath the failure',
    async (stage) => {
      await stage.play({ at: 180 });
      await lose(stage);
      await stage.play({ at: 180 });
      await stage.fail('BROKEN_OFF', 'End of data');
      await stage.play({ at: 181 });
      await stage.fail('BROKEN_OFF', 'End of data');
      expect(stage.player.view.failure).toBe('interrupted');
      // The failure is already on the screen when the stream moves on to 187 and 188. That still
      // counts in favour of b.
      await stage.tell({ 'eof-reached': false });
      for (const seconds of [187, 188]) await stage.tell({ 'time-pos': seconds });
    },
  ],
  [
    'c',
    'the viewer has chosen another one',
    async (stage) => {
      await lose(stage);
      stage.player.sources.tryAnotherSource();
      await stage.settle();
    },
  ],
])('a retry opens %s when %s', async (expected, _when, happen) => {
  const onTryAnotherSource = async () => requestFor('c');
  const answers = { onNextCandidate: next('b'), onTryAnotherSource };
  const stage = new PlayerStage(requestFor('a'), answers);
  await happen(stage);
  // Whatever the case has left open, the player is brought to a shown failure first, since the
  // retry starts from there.
  while (!stage.player.view.failure) await lose(stage);
  await stage.player.failures.retryAfterFailure();
  expect(stage.opened.at(-1)).toBe(expected);
});

// The end was reached before the disk filled up, so there is nothing left to read and a new
// opening would only start the film again.
test('a film that is over is not opened anew when the disk gets full', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  await stage.play({ at: 600 });
  await stage.tell({ 'eof-reached': true });
  await stage.hinder('DISK_FULL');
  expect(stage.openings).toHaveLength(1);
});

// The three ways lead to a new opening by a killed engine, a broken stream and a change of source,
// and each has to take the pause along.
test.each<[string, (stage: PlayerStage) => Promise<void>]>([
  ['whose engine is killed', (stage) => stage.fail('ENGINE_FAILED', 'The process ended')],
  ['that breaks off', (stage) => stage.fail('BROKEN_OFF', 'Stream ends prematurely')],
  ['that goes on from another source', (stage) => stage.fail('OPEN_FAILED', 'HTTP error 404')],
])('a paused film %s stays paused', async (_name, happen) => {
  const stage = new PlayerStage(requestFor('a.mkv'), { onNextCandidate: next('b.mkv') });
  await stage.play({ at: 60 });
  await stage.tell({ pause: true });
  await happen(stage);
  // toMatchObject also compares the length of the array, so there is exactly one new opening.
  expect(stage.openings).toMatchObject([{ paused: false }, { paused: true }]);
});

test.each([
  ['a film', requestFor('a')],
  ['a channel', channelFor('a')],
])('%s that is refused is asked for three times, its other source once', async (_what, request) => {
  const stage = new PlayerStage(request, { onNextCandidate: next('b') });
  const refuse = () => stage.fail('OPEN_FAILED', 'HTTP error 403');
  // The waits grow from 2 to 4 seconds. One millisecond before the end of each there is no new
  // opening yet, and with that millisecond it comes.
  for (const [refusals, delay] of [2000, 4000].entries()) {
    await refuse();
    await stage.time.pass(delay - 1);
    expect(stage.player.view).toMatchObject({ failure: undefined, isOpening: true });
    expect(stage.openings).toHaveLength(refusals + 1);
    await stage.time.pass(1);
  }
  expect(stage.opened).toEqual(['a', 'a', 'a']);
  await refuse();
  expect(stage.opened).toEqual(['a', 'a', 'a', 'b']);
  // The other source gets no such patience: its first refusal is shown at once.
  await refuse();
  expect(stage.player.view.failure).toBe('refused');

  // A retry starts the count over, so a refusal is again followed by a wait of 2 seconds and a new
  // opening.
  await stage.player.failures.retryAfterFailure();
  await refuse();
  await stage.time.pass(2000);
  // The account may have been busy, and a film's other source speaks another language.
  const again = request.isLive ? 'b' : 'a';
  expect(stage.opened).toEqual(['a', 'a', 'a', 'b', again, again]);
});

// Playing on and a choice by the viewer both wipe out earlier refusals.
test.each<[string, (stage: PlayerStage) => Promise<void>]>([
  ['has played on since', (stage) => stage.tell({ 'time-pos': 6 })],
  [
    'was chosen by the viewer',
    async ({ player, settle }) => {
      player.sources.tryAnotherSource();
      await settle();
    },
  ],
])('a stream that %s is asked for three times, whatever was refused before', async (_what, go) => {
  const onTryAnotherSource = async () => requestFor('b');
  const onNextCandidate = next('a');
  const stage = new PlayerStage(requestFor('a'), { onTryAnotherSource, onNextCandidate });
  // Two refusals are one short of giving up. Done twice without a fresh count in between, the
  // third refusal would already ask for another source.
  const refuseTwice = async () => {
    for (const delay of [2000, 4000]) {
      await stage.fail('OPEN_FAILED', 'HTTP error 403');
      await stage.time.pass(delay);
    }
  };
  await refuseTwice();
  await stage.play();
  await go(stage);
  const openings = stage.openings.length;
  await refuseTwice();
  expect(stage.openings).toHaveLength(openings + 2);
  expect(onNextCandidate).not.toHaveBeenCalled();
});

// The checks at 33.9 and 34.1 seconds enclose the limit. The engine reports nothing in that time,
// so the failure comes from the player's own clock, and it does not restart the engine for it.
test('a channel that says nothing fails after 34 seconds, and tells the page why', async () => {
  const stage = new PlayerStage(channelFor('1.ts'));
  await stage.time.pass(33_900);
  expect(stage.player.view).toMatchObject({ failure: undefined, isOpening: true });
  await stage.time.pass(200);
  expect(stage.player.view.failure).toBe('unreachable');
  expect(stage.reports.onFailure).toHaveBeenCalledExactlyOnceWith(
    stage.player.request,
    'unreachable',
  );
  expect(stage.restart).not.toHaveBeenCalled();
});

// The text names no reason, so the player asks the server itself, and its 404 turns the failure
// into gone, in the view and in the report.
test('the server is asked why an address can not be opened', async () => {
  const stage = new PlayerStage(requestFor('a.mkv'));
  stage.httpStatus = 404;
  await stage.fail('OPEN_FAILED', 'Failed to open http://partner.test/a.mkv.');
  expect(stage.player.view.failure).toBe('gone');
  expect(stage.reports.onFailure).toHaveBeenCalledExactlyOnceWith(stage.player.request, 'gone');
});

test('another source is offered to who only waits, and forgets the failures', async () => {
  const onTryAnotherSource = vi.fn<NonNullable<PlayerInputs['onTryAnotherSource']>>(async () =>
    requestFor('b.mkv'),
  );
  const stage = new PlayerStage(requestFor('a.mkv'), { onTryAnotherSource });
  await stage.fail('OPEN_FAILED', 'HTTP error 404');
  expect(stage.player.view).toMatchObject({ failure: 'gone', countdownSeconds: 5 });
  await stage.time.pass(4900);
  // Seconds are rounded up: with 100 ms to go the countdown still reads 1, and the other source is
  // asked for only when they have passed.
  expect(stage.player.view.countdownSeconds).toBe(1);
  await stage.time.pass(100);
  expect(onTryAnotherSource).toHaveBeenCalledOnce();
  expect(stage.opened).toEqual(['a.mkv', 'b.mkv']);
  expect(stage.player.view).toMatchObject({ failure: undefined, countdownSeconds: undefined });
});

test('a playback that is refused elsewhere stops, and a retry asks first', async () => {
  const onTryAnotherSource = async () => requestFor('b.mkv');
  const stage = new PlayerStage(requestFor('a.mkv'), { onTryAnotherSource });
  await stage.play({ at: 60 });
  // The page refuses the change of request once. The player then stops the engine and shows the
  // refusal, although b.mkv has already been opened.
  stage.reports.onRequestChanged.mockRejectedValueOnce(new Error('PLAYBACK_CONFLICT'));
  stage.player.sources.tryAnotherSource();
  await stage.settle();
  expect(stage.player.view.failure).toBe('refused');
  expect(stage.commands).toContain('stop');

  // This time the retry itself is refused. The list of openings stays as it was, so the page is
  // asked before anything is opened.
  stage.reports.onRequestChanged.mockRejectedValueOnce(new Error('PLAYBACK_CONFLICT'));
  await stage.player.failures.retryAfterFailure();
  expect(stage.player.view.failure).toBe('refused');
  expect(stage.opened).toEqual(['a.mkv', 'b.mkv']);
  // The rejection was set for one call only, so now the page agrees and b.mkv is opened again.
  await stage.player.failures.retryAfterFailure();
  expect(stage.opened).toEqual(['a.mkv', 'b.mkv', 'b.mkv']);
});

test('an error of a channel that goes on playing is ignored', async () => {
  const stage = new PlayerStage(channelFor('1.ts'), { decoder: 'software' });
  await stage.play({ at: 10 });
  stage.player.failures.handlePlaybackError('Connection reset');
  await stage.time.pass(2000);
  // The position moves on from 10 to 12 after the error, which proves that the channel still
  // plays, so no failure may follow in the next seconds.
  await stage.tell({ 'time-pos': 12 });
  await stage.time.pass(3000);
  expect(stage.player.view.failure).toBeUndefined();
});

// Settling is enough here: the request is turned down by its address before the engine gets to see
// it.
test('an address that is not of the net is never opened', async () => {
  const url = Address.parse('file:///etc/passwd')!;
  const stage = new PlayerStage(requestFor('a.mkv', { url }));
  await stage.settle();
  expect(stage.openings).toEqual([]);
  expect(stage.player.view.failure).toBe('unsupportedFormat');
});
