/*
 * Checks which title the hint picks, what it calls the other device and when it ends. A fake clock
 * and fixed records feed the provider, which stays listened to while time passes. The table covers
 * the naming: known platforms win over the label, otherwise the label without the app's name, then
 * the platform as written, then nothing.
 */
import { expect, test } from 'vitest';
import type { AccountDevice } from '../../../account/sync/account_device.ts';
import { accountDevicesProvider } from '../../../account/sync/account_devices.ts';
import { continueWatchingProvider } from '../../../account/watching/continue_watching.ts';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import {
  AsyncValue,
  overrideValue,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import { progressOf } from '../../../watch_state/testing/records.ts';
import { otherDeviceResumeHintProvider } from './other_device_hint.ts';

test.each<[Partial<AccountDevice>, string | undefined]>([
  [{ platform: ' Android', surface: 'tv', label: 'Salon' }, 'Android TV'],
  [{ platform: 'linux' }, 'Linux'],
  [{ platform: 'webos', label: 'Orvy Salon' }, 'Salon'],
  [{ platform: 'webos ' }, 'webos'],
  [{ label: ' ' }, undefined],
])('what was begun on %o within 6 hours is told to come from %s', async (facts, name) => {
  const time = new FakeTime();
  const device = { deviceId: 'other', lastSeenAt: time.now, online: true, ...facts };
  const begun = (minutesAgo: number, originDevice?: string) =>
    progressOf(`movie:${minutesAgo}`, {
      originDevice,
      updatedAt: new Date(time.now.getTime() - minutesAgo * 60_000),
    });
  // The newest has no origin device and drops out; of the other two, the one of 5 minutes ago
  // wins.
  const entries = [begun(1), begun(20, 'other'), begun(5, 'other')];
  const providers = new ProviderContainer({
    overrides: [
      ...time.overrides,
      overrideValue(continueWatchingProvider, AsyncValue.data(entries)),
      overrideValue(accountDevicesProvider, AsyncValue.data([device])),
    ],
  });
  const hint = () => providers.read(otherDeviceResumeHintProvider);
  providers.listen(otherDeviceResumeHintProvider, () => undefined);
  expect(hint()).toMatchObject({ entry: { contentId: 'movie:5' }, deviceName: name });
  await time.pass(5 * 60_000);
  // The same entry stays, but its reference time has moved with the clock.
  expect(hint()?.now).toEqual(time.now);
  time.standBy(6 * 60 * 60_000);
  await time.pass(1000);
  // By now movie:5 is over 6 hours and 10 minutes old, beyond the limit.
  expect(hint()).toBeUndefined();
});
