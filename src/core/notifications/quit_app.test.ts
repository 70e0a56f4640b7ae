/*
 * Checks with a fake host and a fake clock that quitting asks the host once to close the window,
 * and that a notice follows when the app goes on running.
 */
import { expect, test, vi } from 'vitest';
import type { Host } from '../../platform/host/host.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { hostProvider } from '../environment/host_provider.ts';
import { FakeTime } from '../environment/testing/fake_time.ts';
import { appNotificationsProvider } from './app_notification_queue.ts';
import { quitApp } from './quit_app.ts';

test('whoever quits in a tab, which stays, hears that it can be closed', async () => {
  const time = new FakeTime();
  const close = vi.fn(async () => undefined);
  const host = { window: { close } } as unknown as Host;
  const providers = new ProviderContainer({
    overrides: [...time.overrides, overrideValue(hostProvider, host)],
  });
  const shown = () => providers.read(appNotificationsProvider).map(({ id }) => id);
  await quitApp(providers);
  expect(close).toHaveBeenCalledOnce();
  // The timer of 1000 ms starts once `close` has resolved, so 999 must leave the list empty and
  // one more fills it.
  await time.pass(999);
  expect(shown()).toEqual([]);
  await time.pass(1);
  expect(shown()).toEqual(['quit']);
});
