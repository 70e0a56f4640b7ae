/*
 * Runs the steps of a start against a temporary host that is made anew for each test: consent to
 * crash reports, the start itself, the configuration of reports and the removal of old pictures.
 * Preferences and files go through that host. AppRuntimeInfo, however, is shared by the whole
 * module and outlives both host and container, so the test of the start has to clear what it wants
 * to see filled again.
 */
import { afterEach, beforeEach, expect, test, vi } from 'vitest';
import type { RunningHost } from '../../../host/create_host.ts';
import { startTemporaryHost } from '../../../test/temporary_host.ts';
import { AppRuntimeInfo, buildUserAgent } from '../../core/environment/app_runtime_info.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { loadCrashReportConfig } from '../../core/reporting/crash_report_config.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import type { PreferenceValue } from '../../platform/host/preferences.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { isCrashReportingAllowed } from './crash_reporting_allowed.ts';
import { purgeLegacyImageCache } from './purge_legacy_image_cache.ts';
import { startApp } from './start_app.ts';

let host: RunningHost;
let endHost: () => Promise<void>;

beforeEach(async () => {
  ({ host, end: endHost } = await startTemporaryHost());
});

afterEach(() => endHost());

/**
 * Each call gives a fresh container over the same host, which is how a test plays a second start
 * of the app.
 */
function newContainer(): ProviderContainer {
  return new ProviderContainer({ overrides: [overrideValue(hostProvider, host)] });
}

// In order: nothing accepted; other terms accepted, which outweighs the consent to reports;
// present terms without a choice, which counts as yes; reports declined; and a choice that isn't a
// boolean, which counts as no. The version in the last three must equal LEGAL_VERSION and has to
// change with it, or the third case fails.
test.each<[boolean, Record<string, PreferenceValue>]>([
  [false, {}],
  [
    false,
    { 'settings.legal.acceptedVersion': '2026-09-29', 'settings.privacy.crashReports': true },
  ],
  [true, { 'settings.legal.acceptedVersion': '2026-09-30' }],
  [
    false,
    { 'settings.legal.acceptedVersion': '2026-09-30', 'settings.privacy.crashReports': false },
  ],
  [false, { 'settings.legal.acceptedVersion': '2026-09-30', 'settings.privacy.crashReports': 'x' }],
])('crash reports are allowed (%s) with the preferences %o', async (allowed, preferences) => {
  for (const [key, value] of Object.entries(preferences)) await host.preferences.write(key, value);
  const store = newContainer().read(keyValueStoreProvider);
  expect(await isCrashReportingAllowed(store)).toBe(allowed);
});

test('a start shows the app, names the device once and tells who asks', async () => {
  const showApp = vi.fn<() => void>();
  await startApp(newContainer(), showApp);
  expect(showApp).toHaveBeenCalledOnce();
  // startApp doesn't wait for the identity of device and package, so both are polled for.
  await vi.waitFor(() => expect(AppRuntimeInfo.deviceId).toMatch(/^orvy-\d{16}$/));
  await vi.waitFor(() => expect(AppRuntimeInfo.userAgent).toMatch(/^Orvy\/[\d.]+\+\d+ \(linux\)$/));

  const { deviceId } = AppRuntimeInfo;
  // Without this, the id of the first start would still be there and the check below would prove
  // nothing. The same id must come back from storage.
  delete AppRuntimeInfo.deviceId;
  await startApp(newContainer(), showApp);
  await vi.waitFor(() => expect(AppRuntimeInfo.deviceId).toBe(deviceId));

  // The user agent doesn't follow the surface by itself; it has to be built again.
  AppRuntimeInfo.surface = 'tv';
  buildUserAgent();
  expect(AppRuntimeInfo.userAgent).toMatch(/\(linuxtv\)$/);
});

test('the build decides where reports go and how they are filed', async () => {
  const device = {
    ...host.device,
    operatingSystem: async () => 'macos' as const,
    packageInformation: async () => ({ version: ' ', buildNumber: '' }),
  };
  const settings = {
    crashReportEndpoint: ' https://key@ingest.partner.test/1 ',
    distribution: '',
    releaseChannel: ' Stable ',
    tracesSampleRate: '2',
  };
  // The endpoint loses its spaces, "Stable" becomes production, the blank version and build become
  // 0.0.0+0, the empty distribution becomes "direct" after the system's name, and the rate of 2 is
  // cut to 1.
  expect(await loadCrashReportConfig(device, settings)).toMatchObject({
    enabled: true,
    dsn: 'https://key@ingest.partner.test/1',
    environment: 'production',
    release: 'orvy_app@0.0.0+0',
    dist: 'macos-direct',
    tracesSampleRate: 1,
  });
  // Rates that are no finite number fall back to 0.1. The empty one needs care, as Number('') is
  // 0, and Infinity isn't cut to 1 as 2 is.
  for (const rate of ['often', '', 'Infinity']) {
    const odd = { ...settings, releaseChannel: 'nightly', tracesSampleRate: rate };
    const config = await loadCrashReportConfig(device, odd);
    expect(config).toMatchObject({ environment: 'beta', tracesSampleRate: 0.1 });
  }
});

test('pictures kept by earlier versions go, and all else stays', async () => {
  const { support, temporary } = await host.files.folders();
  // Of the index files only the .json exists. It is deleted last, so it goes only if the missing
  // .db and .db-journal don't end the purge early.
  const old = [`${temporary}/libCachedImageData/a/b.png`, `${support}/libCachedImageData.json`];
  await host.files.createFolder(`${temporary}/libCachedImageData/a`);
  for (const path of [...old, `${support}/kept.db`]) await host.files.write(path, 'x');
  await purgeLegacyImageCache(host.files);
  expect(await Promise.all(old.map((path) => host.files.exists(path)))).toEqual([false, false]);
  expect(await host.files.exists(`${support}/kept.db`)).toBe(true);
});
