/*
 * Runs the tracker on fake timers, so that its clock and its timeout move together, and counts the
 * heartbeats that a pattern of interactions causes. The playback flag is shared by the tests and
 * reset before each one.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import { ActivityTracker } from './activity_tracker.ts';

const MINUTE_MS = 60_000;

let isPlaybackTracked: boolean;
const heartbeat = vi.fn();

beforeEach(() => {
  vi.useFakeTimers();
  heartbeat.mockClear();
  isPlaybackTracked = false;
});

afterEach(() => {
  vi.useRealTimers();
});

function startTracker(): ActivityTracker {
  return new ActivityTracker({
    analytics: { heartbeat },
    isPlaybackTracked: () => isPlaybackTracked,
    clock: () => new Date(),
  });
}

/** Somebody touches something at each of these minutes; then half an hour passes. */
function use(tracker: ActivityTracker, minutes: readonly number[]): void {
  const start = Date.now();
  for (const minute of minutes) {
    // The minutes count from the start, so only the difference is advanced: 0, 4, 9, 14 means
    // steps of 0, 4, 5 and 5 minutes.
    vi.advanceTimersByTime(start + minute * MINUTE_MS - Date.now());
    tracker.markInteraction();
  }
  vi.advanceTimersByTime(30 * MINUTE_MS);
}

// With 0, 4, 9, 14 the timer fires at 5, 10 and 15, each time one minute after a touch, and at 20
// it finds six idle minutes: three heartbeats.
test.each([
  [[0], 0],
  [[0, 1], 1],
  [[0, 4, 9, 14], 3],
  [[0, 20, 21], 1],
])('interactions at minutes %j give %i heartbeats', (minutes, heartbeats) => {
  use(startTracker(), minutes);
  expect(heartbeat).toHaveBeenCalledTimes(heartbeats);
});

test('nothing beats during a playback or while the app is not seen', () => {
  const tracker = startTracker();
  isPlaybackTracked = true;
  use(tracker, [0, 1]);
  isPlaybackTracked = false;
  tracker.setActive(false);
  use(tracker, [0, 1]);
  expect(heartbeat).not.toHaveBeenCalled();

  tracker.setActive(true);
  tracker.markInteraction();
  tracker.setActive(false);
  // Hiding the app must remove the pending timer at once, not let it run out.
  expect(vi.getTimerCount()).toBe(0);
  tracker.setActive(true);
  use(tracker, [0, 1]);
  expect(heartbeat).toHaveBeenCalledTimes(1);
});
