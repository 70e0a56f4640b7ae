export type DeviceKind = 'tv' | 'mobile' | 'desktop';
export type OperatingSystem = 'android' | 'ios' | 'macos' | 'windows' | 'linux' | 'unknown';
export type NetworkKind = 'wifi' | 'ethernet' | 'mobile' | 'vpn' | 'other' | 'none';

export interface PackageInformation {
  readonly version: string;
  readonly buildNumber: string;
}

export interface HostDevice {
  kind(): Promise<DeviceKind>;
  operatingSystem(): Promise<OperatingSystem>;
  packageInformation(): Promise<PackageInformation>;
  /** The backend that the start command names, without a slash at its end. */
  backend(): Promise<string | undefined>;
  networks(): Promise<readonly NetworkKind[]>;
  /** Fit for keys and ids that nobody may guess. */
  randomBytes(count: number): Promise<Uint8Array>;
  /** Opens an address in the system's own program for it; http and https only. */
  openOutside(url: string): Promise<void>;
  writeClipboard(text: string): Promise<void>;
  readClipboard(): Promise<string>;
}
