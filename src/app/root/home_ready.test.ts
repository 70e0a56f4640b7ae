import { expect, test } from 'vitest';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { homeBusyProvider, waitUntilHomeReady } from './home_ready.ts';

test.each([
  [false, 2000],
  [true, 15_000],
])('when the home is busy (%s), background work waits %i ms', async (isBusy, waitMs) => {
  const time = new FakeTime();
  const container = new ProviderContainer({
    overrides: [...time.overrides, overrideValue(homeBusyProvider, isBusy)],
  });
  let isReady = false;
  const ready = waitUntilHomeReady(container).then(() => (isReady = true));
  await time.pass(waitMs - 1);
  expect(isReady).toBe(false);
  await time.pass(1);
  await ready;
});
