/*
 * Keeps the app's background work going: it listens to the window's lifecycle, the detected
 * surface and the locale, and repeats the sync and the update check on timers. start registers
 * everything and collects the functions that end it; dispose calls them. The update watch joins
 * later, once a surface is known, since applySurface starts it. Coming back to the app triggers
 * the same sync and update check at once, outside of their timers.
 */
import { accountBootstrapProvider } from '../../account/auth/account_bootstrap.ts';
import { currentAccountUserProvider } from '../../account/auth/current_account_user.ts';
import { syncRunnerProvider } from '../../account/sync/sync_runner.ts';
import { AppRuntimeInfo, buildUserAgent } from '../../core/environment/app_runtime_info.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { repeatEvery } from '../../core/environment/repeat_every.ts';
import {
  fallbackSurfaceProvider,
  surfaceDetectionProvider,
} from '../../core/environment/surface_detection.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { setCrashReportSurface } from '../../core/reporting/crash_reports.ts';
import { uiLocaleProvider } from '../../core/texts/app_locale.ts';
import type { LifecycleState } from '../../platform/host/window.ts';
import type { ProviderContainer } from '../../platform/providers/providers.ts';
import { appUpdateControllerProvider } from '../../updates/app_update_controller.ts';
import { runningTasksProvider } from './running_tasks.ts';

const SYNC_INTERVAL_MS = 60_000;
const UPDATE_CHECK_INTERVAL_MS = 15 * 60_000;

/** What goes on for as long as the app lives, whatever it shows. */
export class AppRootState {
  /**
   * Whatever is started puts its undo function here, also what starts after start has returned, so
   * dispose has a single list to go through.
   */
  private readonly ends: (() => void)[] = [];
  private watchesUpdates = false;

  constructor(private readonly providers: ProviderContainer) {}

  start(): void {
    const { providers } = this;
    // The arguments run before the push itself. If a surface is already known, startUpdateWatch
    // therefore adds its own ends first; the order doesn't matter, as both land in the same list.
    this.ends.push(
      providers
        .read(hostProvider)
        .listen('lifecycle', (state) => void this.onLifecycleChanged(state)),
      providers.listenTo(
        surfaceDetectionProvider,
        // Each detection counts, also one that finds the same.
        ({ isLoading, value }) => (isLoading ? undefined : value),
        (surface) => surface && this.applySurface(surface),
        { immediate: true },
      ),
      providers.listen(
        uiLocaleProvider,
        (locale) => {
          AppRuntimeInfo.apiLanguage = locale;
        },
        { immediate: true },
      ),
      providers.listen(runningTasksProvider('always'), () => undefined),
      this.every(SYNC_INTERVAL_MS, () => void this.runSyncNow({ force: false })),
    );
  }

  dispose(): void {
    // splice empties the list while handing it over, so a second dispose finds nothing left to
    // end.
    for (const end of this.ends.splice(0)) end();
  }

  /** With force also while the sync engine waits after a failure. */
  runSyncNow(options: { readonly force: boolean }): Promise<void> {
    return this.providers.read(syncRunnerProvider.notifier).runNow(options);
  }

  /**
   * Neither the update check nor the sync is awaited: the promise returned here settles without
   * telling how they went.
   */
  async onLifecycleChanged(state: LifecycleState): Promise<void> {
    if (state !== 'resumed') return;
    const { providers } = this;
    // Without a known surface no update check is made; applySurface begins the watch when the
    // surface arrives.
    if (providers.read(surfaceDetectionProvider).hasValue) void this.checkForUpdates();
    void this.runSyncNow({ force: true });
    const user = providers.read(currentAccountUserProvider);
    // Perhaps it was verified meanwhile, outside of the app.
    if (user && !user.emailVerified) providers.invalidate(accountBootstrapProvider);
  }

  /**
   * Called for each finished detection that has a value, so everything in it must bear being
   * repeated.
   */
  private applySurface(surface: AppSurface): void {
    this.providers.read(fallbackSurfaceProvider.notifier).set(surface);
    void setCrashReportSurface(surface);
    this.startUpdateWatch();
    AppRuntimeInfo.surface = surface;
    buildUserAgent();
  }

  private startUpdateWatch(): void {
    // A repeated detection would otherwise add a second listener and a second timer, and the
    // checks would come twice as often.
    if (this.watchesUpdates) return;
    this.watchesUpdates = true;
    this.ends.push(
      this.providers.listen(appUpdateControllerProvider, () => undefined),
      this.every(UPDATE_CHECK_INTERVAL_MS, () => void this.checkForUpdates()),
    );
  }

  private checkForUpdates(): Promise<void> {
    return this.providers.read(appUpdateControllerProvider.notifier).checkNow();
  }

  private every(intervalMs: number, work: () => void): () => void {
    return repeatEvery(this.providers.read(timerProvider), intervalMs, work);
  }
}
