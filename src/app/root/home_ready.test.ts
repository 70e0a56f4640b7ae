import { expect, test } from 'vitest';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import {
  Notifier,
  notifierProvider,
  override,
  provider,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { homeListsLoadingProvider } from '../../screens/home/data/home_lists.ts';
import { waitUntilHomeReady } from './home_ready.ts';

class Busy extends Notifier<boolean> {
  build(): boolean {
    return true;
  }
  end(): void {
    this.state = false;
  }
}

// The wait lasts as long as the home is busy, but at least 2000 and at most 15,000 ms: 1000 is
// raised to 2000, 7000 stays, and 20,000 is cut to 15,000.
test.each([
  [1000, 2000],
  [7000, 7000],
  [20_000, 15_000],
])('when the home is busy for %i ms, background work waits %i ms', async (busyMs, waitMs) => {
  const time = new FakeTime();
  const busyProvider = notifierProvider(Busy);
  const container = new ProviderContainer({
    overrides: [
      ...time.overrides,
      override(
        homeListsLoadingProvider,
        provider((ref) => ref.watch(busyProvider)),
      ),
    ],
  });
  time.startTimer(busyMs, () => container.read(busyProvider.notifier).end());
  let isReady = false;
  const ready = waitUntilHomeReady(container).then(() => (isReady = true));
  // One millisecond early it must still wait; the next one ends it.
  await time.pass(waitMs - 1);
  expect(isReady).toBe(false);
  await time.pass(1);
  await ready;
});
