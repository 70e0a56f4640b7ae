/*
 * Gathers what identifies this installation from the device, the package and the build settings.
 * The service passes it on with its question, and the policy then holds the answer against it.
 */
import { buildSettings } from '../core/environment/build_settings.ts';
import { loadPackageIdentity } from '../core/environment/package_identity.ts';
import type { HostDevice } from '../platform/host/device.ts';
import { AppUpdateDistribution, AppUpdatePlatform } from './app_update_manifest.ts';

/** Which Orvy runs here, and how it came. */
export interface InstallContext {
  readonly platform: AppUpdatePlatform | undefined;
  readonly distribution: AppUpdateDistribution;
  readonly channel: string;
  readonly version: string;
  readonly build: number;
}

/**
 * A build number of '12' becomes 12. Text that is no number becomes NaN, and since no build is
 * greater than NaN, no update is then offered.
 */
export async function loadInstallContext(device: HostDevice): Promise<InstallContext> {
  const { version, buildNumber } = await loadPackageIdentity(device);
  return {
    platform: AppUpdatePlatform.fromText(await device.operatingSystem()),
    distribution: AppUpdateDistribution.fromText(buildSettings.distribution, 'private'),
    channel: buildSettings.releaseChannel,
    version,
    build: Number(buildNumber),
  };
}
