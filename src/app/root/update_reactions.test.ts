/*
 * Runs the update reactions together with the real update controller and notice queue, while the
 * service, the installer and the store are reduced to the methods needed here. Time is fake and
 * moves only when the test passes it, which makes the life of a notice exact. The steps build on
 * each other: the later checks count on the installs made before them.
 */
import { expect, test, vi } from 'vitest';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { appNotificationsProvider } from '../../core/notifications/app_notification_queue.ts';
import {
  asyncProvider,
  override,
  overrideValue,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { appUpdateControllerProvider } from '../../updates/app_update_controller.ts';
import type { AppUpdateInstaller } from '../../updates/app_update_installer.ts';
import type { AppUpdateManifest } from '../../updates/app_update_manifest.ts';
import {
  appUpdateInstallerProvider,
  appUpdateServiceProvider,
  appUpdateStateStoreProvider,
  hearsOfUpdatesProvider,
} from '../../updates/app_update_providers.ts';
import type { AppUpdateService } from '../../updates/app_update_service.ts';
import type { AppUpdateStateStore } from '../../updates/app_update_state_store.ts';
import { updateReactionsProvider } from './update_reactions.ts';

test('an update without a choice starts once for each build, and a failure is told for 8 s', async () => {
  vi.spyOn(console, 'log').mockReturnValue();
  const time = new FakeTime();
  // `check` reads this at each call, so raising it makes the next check find another build.
  let build = 2;
  // Fails each time, which brings about the notice and shows that a failure alone leads to no
  // second try.
  const install = vi.fn(async () => Promise.reject(new Error('The disk is full')));
  const check = async () => ({
    availability: 'required' as const,
    manifest: { build } as AppUpdateManifest,
  });
  const app = new ProviderContainer({
    overrides: [
      ...time.overrides,
      override(
        hearsOfUpdatesProvider,
        asyncProvider(() => true),
      ),
      overrideValue(appUpdateStateStoreProvider, {
        wasRequired: async () => false,
      } as unknown as AppUpdateStateStore),
      overrideValue(appUpdateServiceProvider, { check } as unknown as AppUpdateService),
      overrideValue(appUpdateInstallerProvider, { install } as unknown as AppUpdateInstaller),
    ],
  });
  app.listen(updateReactionsProvider, () => undefined);
  const notices = () => app.read(appNotificationsProvider).map(({ id }) => id);
  const endOfCheck = async () => {
    await time.pass(0);
    await time.pass(450);
  };
  const checkAgain = async () => {
    // Not awaited, because the time that the check may need passes only in `endOfCheck`.
    void app.read(appUpdateControllerProvider.notifier).checkNow();
    await endOfCheck();
  };
  await endOfCheck();
  expect(install).toHaveBeenCalledTimes(1);
  // These 7900 ms and the 100 ms after them make up the 8000 ms of the notice: it is still there
  // before the last step and gone after it.
  await time.pass(7900);
  expect(notices()).toEqual(['app-update-failed']);
  await time.pass(100);
  expect(notices()).toEqual([]);

  // Finds build 2 again, so the count of installs has to stay at 1; build 3 then raises it to 2.
  await checkAgain();
  expect(install).toHaveBeenCalledTimes(1);
  build = 3;
  await checkAgain();
  expect(install).toHaveBeenCalledTimes(2);
  vi.restoreAllMocks();
});
