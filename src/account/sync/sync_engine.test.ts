/*
 * Runs the engine with steps that only note their names in `taken`, so the number of names tells
 * how many cycles ran and how far they came. `answer` holds the steps back until a test lets go,
 * and `failing` names those that then throw. Backoff and timer take their time from one
 * `FakeTime`, so a pause ends when a test lets time pass. The last two tests ask the backoff
 * directly, without an engine.
 */
import { beforeEach, expect, test } from 'vitest';
import { clockProvider } from '../../core/environment/clock.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { ProviderContainer } from '../../platform/providers/providers.ts';
import { SyncBackoff, syncBackoffDelay } from './sync_backoff.ts';
import { SyncCycle } from './sync_cycle.ts';
import { SyncEngine } from './sync_engine.ts';
import type { SyncPushResult } from './sync_pusher.ts';

type Step = 'prepare' | 'push' | 'pull' | 'pushLast';

/**
 * Without answers the engine doesn't pull again after `pushLast`, so a cycle in which nothing
 * fails takes exactly four steps.
 */
const NOTHING: SyncPushResult = { changedKinds: new Set(), rejected: [], hasAnswers: false };

let time: FakeTime;
let engine: SyncEngine;
let taken: Step[];
let failing: Step[];
let pushLast: () => SyncPushResult;
let cycle: SyncCycle | undefined;
/** The steps wait for it. */
let answer: Promise<void>;

const unforced = () => engine.run({ force: false });
const forced = () => engine.run({ force: true });

/** Answers what lets the steps go on. */
function hold(): () => void {
  // The promise runs its callback at once, so `release` is already the real one when it is
  // returned.
  let release = (): void => undefined;
  answer = new Promise((resolve) => (release = resolve));
  return release;
}

async function take(step: Step): Promise<void> {
  // Noted before the wait, so a step that is still held counts as taken.
  taken.push(step);
  await answer;
  // Looked up after the wait: a test may still change `failing` while a step is held.
  if (failing.includes(step)) throw new Error(`${step} failed`);
}

beforeEach(() => {
  time = new FakeTime();
  taken = [];
  failing = [];
  answer = Promise.resolve();
  pushLast = () => NOTHING;
  const providers = new ProviderContainer({ overrides: time.overrides });
  const scope = { accountId: 'anna', profileId: 'kids' };
  const queue = { pendingKeys: async () => new Set<string>() };
  engine = new SyncEngine({
    steps: {
      begin: () => (cycle = new SyncCycle(scope, queue, () => true)),
      prepare: () => take('prepare'),
      push: () => take('push').then(() => NOTHING),
      pull: () => take('pull').then(() => ({ changedKinds: new Set(), isUpToDate: true })),
      // `pushLast` is looked up when the step runs, so a test can replace it after the engine was
      // built.
      pushLast: () => take('pushLast').then(pushLast),
    },
    backoff: new SyncBackoff(providers.read(clockProvider), () => 0.99999),
    startTimer: providers.read(timerProvider),
    onFailure: () => undefined,
  });
});

test('requests made while a cycle runs share the next one', async () => {
  const release = hold();
  const first = unforced();
  const joined = unforced();
  // Lets the microtask run that ends the start of the cycle. Without it the ten requests would
  // join the first cycle instead of asking for another.
  await time.pass(0);
  const later = Array.from({ length: 10 }, unforced);
  release();
  await Promise.all([first, joined, ...later]);
  // Two cycles of four steps: one for `first` and `joined`, one for the ten that came later.
  expect(taken).toHaveLength(8);
});

test('after a failure only who insists asks the backend', async () => {
  failing = ['push', 'pull'];
  const release = hold();
  const first = unforced();
  await time.pass(0);
  const later = unforced();
  release();
  await Promise.all([first, later, unforced()]);
  // The failed push and pull count as two failures, so the follow-up finds the backoff waiting and
  // takes no step.
  expect(taken).toEqual(['prepare', 'push', 'pull']);

  await forced();
  expect(taken).toHaveLength(6);
  // Four failures in a row.
  await time.pass(39_000);
  // The ceiling is 5 s after one failure and doubles with each further one: 10, 20, then 40 s.
  // With a draw of 0.99999 the pause is still on after 39 s and over after 41 s.
  await unforced();
  expect(taken).toHaveLength(6);

  failing = ['push'];
  await time.pass(2_000);
  await unforced();
  // The pull succeeds and resets the backoff before the failed push is recorded. So that push
  // counts as the first failure and costs 5 s, not the 80 s of a fifth: 4 s are too few, 6 s are
  // enough.
  expect(taken).toHaveLength(10);
  await time.pass(4_000);
  await unforced();
  expect(taken).toHaveLength(10);
  await time.pass(2_000);
  failing = [];
  await unforced();
  await unforced();
  expect(taken).toHaveLength(18);
});

test('what was changed is told although the reading that follows fails', async () => {
  pushLast = () => {
    // Set only now, so the first pull succeeds and the one after `pushLast` fails.
    failing = ['pull'];
    return { ...NOTHING, changedKinds: new Set(['source']), hasAnswers: true };
  };
  const told: string[] = [];
  engine.changedKinds.listen((kinds) => told.push(...kinds));
  await forced();
  expect(taken).toEqual(['prepare', 'push', 'pull', 'pushLast', 'pull']);
  expect(told).toEqual(['source']);
});

test('a follow-up runs in spite of a failure when one of its callers insists', async () => {
  failing = ['pull'];
  const release = hold();
  const first = unforced();
  await time.pass(0);
  const later = [unforced(), forced(), unforced()];
  release();
  await Promise.all([first, ...later]);
  // Both cycles stop after the failed pull, at three steps each. One forced caller among the three
  // is enough to get the shared follow-up past the backoff.
  expect(taken).toHaveLength(6);
});

test('nothing is sent or read while the backend serves another profile', async () => {
  failing = ['prepare'];
  await forced();
  expect(taken).toEqual(['prepare']);
});

test('a profile comes into use when the cycle before has ended, or after five seconds', async () => {
  const release = hold();
  void forced();
  await time.pass(0);
  let opened = 0;
  const opening = engine.runPaused(async () => {
    opened++;
    // Returns at once, since the engine takes no requests during the pause. Nothing here waits for
    // a cycle.
    await forced();
  });
  // The cycle loses its right to go on as soon as the pause begins, while its signal stays
  // untouched until the patience of 5 s runs out.
  expect(() => cycle?.requireCurrent()).toThrow('profile switched');
  await time.pass(4_999);
  expect([opened, cycle?.signal.aborted]).toEqual([0, false]);
  await time.pass(1);
  await opening;
  expect([opened, cycle?.signal.aborted]).toEqual([1, true]);
  release();
  await time.pass(0);
  // The held `prepare` succeeds late, but the ended cycle refuses to begin push or pull. These
  // refusals aren't recorded as failures, which is why the unforced run below needn't wait.
  expect(taken).toEqual(['prepare']);

  // The pause must also end when its work fails, or the engine would ignore all later requests.
  await expect(engine.runPaused(() => Promise.reject(new Error('wrong PIN')))).rejects.toThrow();
  taken = [];
  await unforced();
  expect(taken).toEqual(['prepare', 'push', 'pull', 'pushLast']);
});

test('a clock that is set back makes no hours of a pause', () => {
  let now = new Date('2026-12-24T20:00:00Z');
  const backoff = new SyncBackoff(
    () => now,
    () => 0.99999,
  );
  backoff.recordFailure();
  expect(backoff.isWaiting).toBe(true);
  now = new Date('2026-12-24T18:00:00Z');
  // Two hours before the failure the pause of about 5 s no longer holds. Counted up to its planned
  // end, it would last over two hours.
  expect(backoff.isWaiting).toBe(false);
});

// The ceiling is 5 s times two to the power of count minus one: 8 gives 5 s × 128 = 640 s, while 9
// would give 1,280 s and is cut to 900 s. A count of 2,000 exceeds what a number can hold and must
// still end at the cap.
test.each([
  [0, 0],
  [1, 5_000],
  [2, 10_000],
  [8, 640_000],
  [9, 900_000],
  [2_000, 900_000],
])('after %d failures it waits up to %d ms', (count, ceilingMs) => {
  expect(syncBackoffDelay(count, () => 1 - Number.EPSILON)).toBe(ceilingMs);
  expect(syncBackoffDelay(count, () => 0)).toBe(0);
});
