import type { OperatingSystem } from '../../platform/host/device.ts';
import type { AppSurface } from './app_surface.ts';

interface Labels {
  readonly tv: string;
  readonly others: string;
}

const LABELS: Readonly<Record<OperatingSystem, Labels>> = {
  android: { tv: 'Android TV', others: 'Android' },
  ios: { tv: 'Apple TV', others: 'iOS' },
  macos: { tv: 'Mac', others: 'Mac' },
  windows: { tv: 'Windows', others: 'Windows' },
  // Every device that Orvy makes of a computer would be "Linux".
  linux: { tv: 'TV', others: 'Linux' },
  unknown: { tv: 'TV', others: 'Appareil' },
};

/** What kind of device it is, the same in both languages. */
export function deviceLabel(surface: AppSurface | undefined, platformName: string): string {
  const labels = Object.hasOwn(LABELS, platformName)
    ? LABELS[platformName as OperatingSystem]
    : LABELS.unknown;
  return surface === 'tv' ? labels.tv : labels.others;
}
