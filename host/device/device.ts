/*
 * Answers the app's questions about its device from the given options, the Node process and the
 * package file, and leaves the clipboard and outside addresses to their own modules. Watching the
 * networks begins with the creation and lasts until close.
 */
import { randomBytes } from 'node:crypto';
import packageJson from '../../package.json' with { type: 'json' };
import type { DeviceKind, HostDevice, OperatingSystem } from '../../src/platform/host/device.ts';
import type { HostEventHub } from '../host_event_hub.ts';
import type { Running } from '../service.ts';
import type { BrowserWindow } from '../window/browser_window.ts';
import { readClipboard, writeClipboard } from './clipboard.ts';
import { readNetworks, watchNetworks } from './networks.ts';
import { openOutside } from './open_outside.ts';

/**
 * A platform that isn't listed, such as freebsd, is reported as "unknown".
 */
const SYSTEMS: Partial<Record<NodeJS.Platform, OperatingSystem>> = {
  android: 'android',
  darwin: 'macos',
  linux: 'linux',
  win32: 'windows',
};

interface DeviceOptions {
  readonly kind: DeviceKind;
  readonly backend?: string;
  /**
   * Without it, both clipboard calls fail with NOT_SUPPORTED.
   */
  readonly browser?: BrowserWindow;
}

export async function createDevice(
  events: HostEventHub,
  { kind, backend, browser }: DeviceOptions,
): Promise<Running<HostDevice>> {
  const stopWatching = watchNetworks((networks) => events.emit('networks', networks));
  return {
    kind: async () => kind,
    operatingSystem: async () => SYSTEMS[process.platform] ?? 'unknown',
    packageInformation: async () => ({
      version: packageJson.version,
      buildNumber: packageJson.config.buildNumber,
    }),
    backend: async () => backend,
    networks: async () => readNetworks(),
    // Node returns a Buffer; the copy gives the caller a plain Uint8Array.
    randomBytes: async (count) => new Uint8Array(randomBytes(count)),
    openOutside,
    writeClipboard: (text) => writeClipboard(browser, text),
    readClipboard: () => readClipboard(browser),
    close: async () => stopWatching(),
  };
}
