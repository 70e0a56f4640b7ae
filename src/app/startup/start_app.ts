/*
 * Brings the app up in two stages. First the user's consent and the configuration of crash reports
 * are settled side by side; then the screen is shown while the identity of package and device is
 * still being loaded. That identity goes into AppRuntimeInfo, which the whole app shares, so code
 * that runs early may find its fields not yet set.
 */
import { AppRuntimeInfo, buildUserAgent } from '../../core/environment/app_runtime_info.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { loadDeviceId } from '../../core/environment/device_id.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { loadPackageIdentity } from '../../core/environment/package_identity.ts';
import { loadCrashReportConfig } from '../../core/reporting/crash_report_config.ts';
import {
  applyCrashReportsSetting,
  configureCrashReports,
} from '../../core/reporting/crash_reports.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import type { ProviderContainer } from '../../platform/providers/providers.ts';
import { isCrashReportingAllowed } from './crash_reporting_allowed.ts';
import { purgeLegacyImageCache } from './purge_legacy_image_cache.ts';

const PURGE_DELAY_MS = 30_000;

/** Decides on crash reports before anything can fail on the screen, then shows the app. */
export async function startApp(providers: ProviderContainer, showApp: () => void): Promise<void> {
  // Both handle failures of their own loading, as a "no" or as a line in the console, so these
  // don't keep the app from showing. Reports are configured before they may be switched on below.
  const [allowed] = await Promise.all([
    isCrashReportingAllowed(providers.read(keyValueStoreProvider)),
    prepareCrashReports(providers),
  ]);
  // Loading the client takes a while; what is reported meanwhile waits for it.
  if (allowed) void applyCrashReportsSetting(true);
  runApplication(providers, showApp);
}

/**
 * Runs without knowing the user's answer: it only configures reports, and startApp decides whether
 * to switch them on.
 */
async function prepareCrashReports(providers: ProviderContainer): Promise<void> {
  const { device, http } = providers.read(hostProvider);
  try {
    configureCrashReports(await loadCrashReportConfig(device), http);
  } catch (error) {
    // The app is worth more than its reports.
    console.error('[Orvy] No crash reports in this run:', error);
  }
}

/** The first pictures don't wait for the identity of the process. */
function runApplication(providers: ProviderContainer, showApp: () => void): void {
  // Each runs up to its first await before showApp is called, and finishes later.
  void identifyPackage(providers);
  void identifyDevice(providers);
  showApp();
  setTimeout(() => {
    void purgeLegacyImageCache(providers.read(hostProvider).files);
  }, PURGE_DELAY_MS);
}

async function identifyPackage(providers: ProviderContainer): Promise<void> {
  const { device } = providers.read(hostProvider);
  const { version, versionAndBuild } = await loadPackageIdentity(device);
  AppRuntimeInfo.platformName = await device.operatingSystem();
  AppRuntimeInfo.version = version;
  AppRuntimeInfo.versionAndBuild = versionAndBuild;
  // Comes last, because the user agent is built from the fields set above.
  buildUserAgent();
}

/**
 * A later start on the same storage gets the same id again.
 */
async function identifyDevice(providers: ProviderContainer): Promise<void> {
  const now = providers.read(clockProvider)();
  AppRuntimeInfo.deviceId = await loadDeviceId(providers.read(keyValueStoreProvider), now);
}
