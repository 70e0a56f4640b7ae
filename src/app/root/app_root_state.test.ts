/*
 * Runs AppRootState against a real host in a temporary folder, with the time, the sync engine, the
 * session and the account bootstrap replaced. startRoot builds and starts it all and hands back
 * the recorders the tests read. Each test disposes the root itself, and the shared hook closes the
 * host afterwards.
 */
import { afterEach, expect, test, vi } from 'vitest';
import { createHost, type RunningHost } from '../../../host/create_host.ts';
import { temporaryFolder } from '../../../test/temporary_folder.ts';
import { accountBootstrapProvider } from '../../account/auth/account_bootstrap.ts';
import type { SyncRunOptions } from '../../account/sync/sync_engine.ts';
import { syncEngineRunProvider } from '../../account/sync/sync_runner.ts';
import { AppRuntimeInfo } from '../../core/environment/app_runtime_info.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import {
  appSurfaceOf,
  surfaceDetectionProvider,
} from '../../core/environment/surface_detection.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { signedInSessionProvider } from '../../core/session/account_session.ts';
import { sessionOf } from '../../core/session/testing/session_of.ts';
import type { AppSettings } from '../../core/settings/app_settings.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import {
  asyncProvider,
  type Override,
  override,
  overrideValue,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { AppRootState } from './app_root_state.ts';

/**
 * Set by startRoot and closed after each test, so a test that doesn't call startRoot would close
 * the host of an earlier one, or none.
 */
let host: RunningHost;

afterEach(async () => {
  vi.restoreAllMocks();
  await host.close();
});

/**
 * The session belongs to a signed-in user whose address is verified or not as isVerified says;
 * others adds overrides for a single test.
 */
async function startRoot(surface: AppSurface, isVerified = true, others: Override[] = []) {
  host = await createHost({ dataFolder: await temporaryFolder(), surface });
  const time = new FakeTime();
  // The replaced engine only notes the options of each run, so the tests can tell forced runs from
  // regular ones.
  const runs: SyncRunOptions[] = [];
  const loadBootstrap = vi.fn<() => undefined>();
  const session = sessionOf('anna');
  const container = new ProviderContainer({
    overrides: [
      ...time.overrides,
      overrideValue(hostProvider, host),
      overrideValue(syncEngineRunProvider, async (options) => void runs.push(options)),
      override(
        signedInSessionProvider,
        asyncProvider(() => ({ ...session, user: { ...session.user, emailVerified: isVerified } })),
      ),
      override(accountBootstrapProvider, asyncProvider(loadBootstrap)),
      ...others,
    ],
  });
  // The listener keeps the bootstrap in use: it causes the first load, and it makes an
  // invalidation lead to a second one.
  container.listen(accountBootstrapProvider, () => undefined);
  const root = new AppRootState(container);
  root.start();
  return { container, root, time, runs, loadBootstrap };
}

test.each<AppSurface>(['mobile', 'desktop', 'tv'])('a %s is known as one', async (surface) => {
  const log = vi.spyOn(console, 'log').mockReturnValue();
  const { container, root } = await startRoot(surface);
  // Until the detection has answered, 'mobile' is the fallback, whichever surface the host was
  // given.
  expect(appSurfaceOf(container)).toBe('mobile');
  await container.read(surfaceDetectionProvider).future;
  expect(appSurfaceOf(container)).toBe(surface);
  expect(AppRuntimeInfo).toMatchObject({ surface, isTvSurface: surface === 'tv' });
  expect(log).toHaveBeenCalledWith(
    `[Orvy] Surface resolved: AppSurface.${surface} (auto-detected)`,
  );
  root.dispose();
});

test('a TV is one even if its settings cannot be loaded', async () => {
  // Rejects at once, as a disk that can't be read would, while the host still knows it is a TV.
  const settings = asyncProvider<AppSettings>(() => Promise.reject(new Error('disk')));
  const { container, root } = await startRoot('tv', true, [
    override(appSettingsProvider, settings),
  ]);
  expect(await container.read(surfaceDetectionProvider).future).toBe('tv');
  root.dispose();
});

test('data are brought up to date every minute, and at once when the app is seen again', async () => {
  const { root, time, runs } = await startRoot('desktop');
  // Two minutes hold two intervals of 60,000 ms, hence two runs without force; start itself adds
  // none.
  await time.pass(120_000);
  expect(runs).toEqual([{ force: false }, { force: false }]);
  // 'hidden' is ignored, so of these two calls only 'resumed' adds a run: the third, after the two
  // that slice skips.
  await root.onLifecycleChanged('hidden');
  await root.onLifecycleChanged('resumed');
  expect(runs.slice(2)).toEqual([{ force: true }]);
  root.dispose();
  // Another two intervals would bring the count to five if dispose had left the timer running.
  await time.pass(120_000);
  expect(runs).toHaveLength(3);
});

test.each([
  [true, 1],
  [false, 2],
])(
  'back in the app, the account is loaded anew unless its address is verified (%s)',
  async (isVerified, loads) => {
    const { root, loadBootstrap } = await startRoot('mobile', isVerified);
    await root.onLifecycleChanged('resumed');
    // One load comes from the listener in startRoot; the second one, for an unverified address,
    // follows the invalidation and may come a little later, hence the wait.
    await vi.waitFor(() => expect(loadBootstrap).toHaveBeenCalledTimes(loads));
    root.dispose();
  },
);
