/*
 * Checks when the pill shows, hides and changes phase, on a clock that the tests move by hand.
 * Activities are started and ended through the real list notifier, and seen() condenses the
 * resulting pill into one string to compare. Each test gets a fresh container and clock, so known
 * ids and timers don't carry over.
 */
import { beforeEach, expect, test } from 'vitest';
import { ProviderContainer } from '../../platform/providers/providers.ts';
import { FakeTime } from '../environment/testing/fake_time.ts';
import { activityIndicatorHoldProvider } from './activity_indicator_hold.ts';
import { activityPillProvider } from './activity_pill_state.ts';
import { type AppActivityCategory, appActivitiesProvider } from './app_activities.ts';

let time: FakeTime;
let container: ProviderContainer;

beforeEach(() => {
  time = new FakeTime();
  container = new ProviderContainer({ overrides: time.overrides });
  container.listen(activityPillProvider, () => undefined);
});

const start = (id: string, category: AppActivityCategory = 'sync') =>
  container.read(appActivitiesProvider.notifier).upsert({ id, label: id, category });
const end = (id: string) => container.read(appActivitiesProvider.notifier).remove(id);
const seen = () => {
  const { phase, isVisible, categories } = container.read(activityPillProvider);
  // Categories are left out while the pill is hidden, so the tests say nothing of them then.
  return isVisible ? [phase, ...categories].join(' ') : `hidden, ${phase}`;
};

test('new work is told for 4 s, and its end once all of it is done', async () => {
  start('one');
  expect(seen()).toBe('running sync');
  await time.pass(3999);
  // With 1 ms left of the first 4000, a second activity starts the time anew; the pill hides 4000
  // ms after this one.
  start('two', 'epg');
  expect(seen()).toBe('running sync epg');
  await time.pass(4000);
  expect(seen()).toBe('hidden, running');
  end('one');
  expect(seen()).toBe('hidden, running');
  end('two');
  // Both categories are still named though the list is empty by now: the pill keeps them from the
  // running phase.
  expect(seen()).toBe('done sync epg');
  await time.pass(4000);
  expect(seen()).toBe('hidden, idle');
  start('three', 'epg');
  expect(seen()).toBe('running epg');
});

test('a screen that must not be disturbed hides it, and what began meanwhile is not told later', () => {
  const hold = container.read(activityIndicatorHoldProvider.notifier);
  start('one');
  hold.acquire();
  expect(seen()).toBe('hidden, idle');
  start('two');
  hold.release();
  // "two" became known during the hold, so the release finds nothing new to tell.
  expect(seen()).toBe('hidden, idle');
  start('three');
  expect(seen()).toBe('running sync');
});
