/*
 * Checks the limit of four notices, their order, and that replacing a notice restarts its time.
 */
import { expect, test } from 'vitest';
import { ProviderContainer } from '../../platform/providers/providers.ts';
import { FakeTime } from '../environment/testing/fake_time.ts';
import { appNotificationsProvider } from './app_notification_queue.ts';

test('the newest four notices are shown, each for its own time', async () => {
  const time = new FakeTime();
  const container = new ProviderContainer({ overrides: time.overrides });
  const queue = container.read(appNotificationsProvider.notifier);
  const shown = () => container.read(appNotificationsProvider).map(({ id }) => id);
  for (const id of ['a', 'b', 'c', 'd', 'e']) queue.show({ id, kind: 'success' });
  // The fifth notice pushes out "a", the oldest.
  expect(shown()).toEqual(['e', 'd', 'c', 'b']);
  await time.pass(3999);
  // Replaces "c" 1 ms before its end: it moves to the front and now lasts until 3999 + 7000 =
  // 10999 ms, while the others go at 4000.
  queue.show({ id: 'c', kind: 'error', durationMs: 7000 });
  expect(shown()).toEqual(['c', 'e', 'd', 'b']);
  await time.pass(6999);
  expect(shown()).toEqual(['c']);
  await time.pass(1);
  expect(shown()).toEqual([]);
});
