/*
 * Joins the version and build number that the device reports.
 */
import type { HostDevice } from '../../platform/host/device.ts';

export interface PackageIdentity {
  readonly version: string;
  readonly buildNumber: string;
  readonly versionAndBuild: string;
}

export async function loadPackageIdentity(device: HostDevice): Promise<PackageIdentity> {
  const information = await device.packageInformation();
  // Blank parts get defaults, so "1.2.0" and " " give "1.2.0+0" and neither side of the plus is
  // empty.
  const version = information.version.trim() || '0.0.0';
  const buildNumber = information.buildNumber.trim() || '0';
  return { version, buildNumber, versionAndBuild: `${version}+${buildNumber}` };
}
