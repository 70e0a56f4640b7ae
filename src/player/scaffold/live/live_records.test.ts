/*
 * Checks three small records of a live channel by handing them the time as a number, so that no
 * timer takes part and limits can be met to the millisecond.
 */
import { expect, test } from 'vitest';
import { LiveBufferingTally } from './live_buffering_tally.ts';
import { LiveRestartBudget } from './live_restart_budget.ts';
import { LiveRewindDetector } from './live_rewind_detector.ts';

test('a channel is opened again three times, and after a quiet time three times more', () => {
  const budget = new LiveRestartBudget();
  // The third restart is granted at 5000, and 120 s later the count begins anew; the refusals in
  // between do not put that off.
  const delays = [0, 1000, 5000, 10_000, 124_999, 125_000, 125_001].map((now) =>
    budget.nextDelay(now),
  );
  expect(delays).toEqual([250, 2000, 4000, undefined, undefined, 250, 2000]);
});

test('short stalls add up', () => {
  const tally = new LiveBufferingTally();
  tally.stallStarted(0);
  // Changes nothing, as the stall runs since 0: it counts 10 s, and 5 of the 15 are left.
  tally.stallStarted(4000);
  tally.stallEnded(10_000);
  tally.stallStarted(60_000);
  expect(tally.untilBehind(60_000)).toBe(5000);
  expect(tally.isBehind(64_999)).toBe(false);
  expect(tally.isBehind(65_000)).toBe(true);
});

test.each([
  ['0.9 s', 900, false],
  ['1 s', 1000, true],
  ['90 s', 90_000, true],
  ['91 s', 91_000, false],
])('a jump back by %s is a repetition: %s', (_name, jump, isFound) => {
  const detector = new LiveRewindDetector();
  detector.reset(0);
  detector.observe(100_000, 4000);
  expect(detector.observe(100_000 - jump, 5000)).toBe(isFound ? jump : undefined);
});

test('jumps right after an opening or another jump are ignored', () => {
  const detector = new LiveRewindDetector();
  detector.reset(0);
  const jumpAt = (now: number) => {
    detector.observe(50_000, now);
    return detector.observe(40_000, now);
  };
  // 12,000 is too soon after the jump found at 5000, and 13,000 is not; the ignored jump begins no
  // new wait.
  expect([4900, 5000, 12_000, 13_000].map(jumpAt)).toEqual([undefined, 10_000, undefined, 10_000]);
});
