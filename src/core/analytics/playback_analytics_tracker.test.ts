/*
 * Drives a PlaybackAnalyticsTracker through whole runs and compares the one list where its stop
 * events and the start or switch callbacks land, in order of arrival. Fake timers replace Date as
 * well as setTimeout, so `pass` moves the heartbeat and cap timers together with the clock that
 * the tracker reads.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { AnalyticsEvent } from './analytics_event.ts';
import { PlaybackAnalyticsTracker } from './playback_analytics_tracker.ts';

const MINUTE_MS = 60_000;

const heartbeat = vi.fn();
let events: string[];
let tracker: PlaybackAnalyticsTracker;

beforeEach(() => {
  vi.useFakeTimers();
  heartbeat.mockClear();
  events = [];
  const trackEvent = ({ action, name, value }: AnalyticsEvent) =>
    void events.push(`${action} ${name} ${value}`);
  tracker = new PlaybackAnalyticsTracker({ heartbeat, trackEvent }, () => new Date());
});

afterEach(() => {
  vi.useRealTimers();
});

function pass(minutes: number): void {
  vi.advanceTimersByTime(minutes * MINUTE_MS);
}

/** As the app does it: the first content of a run is a start, all others are switches. */
function content(key: string) {
  const onFirstPlay = () =>
    void events.push(`${tracker.startCallbackFired ? 'switch' : 'start'} ${key}`);
  return { label: key, key, onFirstPlay };
}

// Half of the minutes plays before a pause and half after it; the idle stretches must not count.
// 0.99 minutes are 59.4 seconds, under the one-minute minimum, so nothing is sent. 1.5 minutes
// round up to 2, and 2.49 round down. Of 600, the first 300 run into the 240-minute cap, which a
// pause does not lift.
test.each([
  [0.99, []],
  [1, ['stop film 1']],
  [1.5, ['stop film 2']],
  [2.49, ['stop film 2']],
  [600, ['stop film 240']],
])('%d watched minutes give %j', (minutes, expected) => {
  tracker.start({ label: 'film' });
  pass(10);
  tracker.setPlaying(true);
  pass(minutes / 2);
  tracker.setPlaying(false);
  pass(10);
  tracker.setPlaying(true);
  pass(minutes / 2);
  tracker.end();
  tracker.end();
  expect(events).toEqual(expected);
  expect(vi.getTimerCount()).toBe(0);
});

test('what never played is neither started nor stopped', () => {
  tracker.start(content('film'));
  pass(10);
  tracker.end();
  expect(events).toEqual([]);
});

test('zapping goes on with the same run', () => {
  tracker.beginOrSwitch(content('news'));
  tracker.setPlaying(true);
  pass(2);
  tracker.pause({ exceptKey: 'news' });
  tracker.beginOrSwitch(content('news'));
  pass(2);
  tracker.pause({ exceptKey: 'sports' });
  tracker.beginOrSwitch(content('sports'));
  pass(2);
  // The pause cleared hasStartedPlaying, so the callback for sports waits until it plays.
  expect(events).toEqual(['start news']);
  tracker.setPlaying(true);
  pass(2);
  tracker.end();
  // Four minutes of news and two of sports, reported under the label that played last.
  expect(events).toEqual(['start news', 'switch sports', 'stop sports 6']);
});

test('leaving the app tells the time so far, and coming back counts anew', () => {
  tracker.start({ label: 'film' });
  tracker.setPlaying(true);
  pass(3);
  tracker.setForeground(false);
  expect(events).toEqual(['stop film 3']);
  pass(60);
  tracker.setForeground(true);
  pass(2);
  tracker.end();
  expect(events).toEqual(['stop film 3', 'stop film 2']);
});

test('heartbeats come every five minutes for four hours, until somebody is there again', () => {
  tracker.start({ label: 'film' });
  tracker.setPlaying(true);
  pass(4);
  tracker.setPlaying(false);
  pass(2);
  expect(heartbeat).not.toHaveBeenCalled();
  // Six minutes after the start the five-minute interval is overdue, so the heartbeat comes with
  // no delay.
  tracker.setPlaying(true);
  pass(0);
  expect(heartbeat).toHaveBeenCalledTimes(1);
  pass(300);
  // Four minutes are used up, which leaves 236 before the cap: 47 full intervals after the first
  // heartbeat, 48 in total.
  const duringFourHours = 1 + Math.floor((240 - 4) / 5);
  expect(heartbeat).toHaveBeenCalledTimes(duringFourHours);
  tracker.resetCap();
  pass(6);
  expect(heartbeat.mock.calls.length).toBeGreaterThan(duringFourHours);
  tracker.end();
  // Watched were 4 + 236 + 6 = 246 minutes; the event reports 240 at most.
  expect(events).toEqual(['stop film 240']);
});

test('a disposed tracker is silent', () => {
  tracker.start({ label: 'film' });
  tracker.setPlaying(true);
  pass(3);
  tracker.dispose();
  expect(vi.getTimerCount()).toBe(0);
  tracker.end();
  expect(events).toEqual([]);
});
