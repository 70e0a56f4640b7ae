/*
 * Picks the title that was played last on another device, if it is unfinished and at most six
 * hours old, and finds a name for that device. The candidates are the home's continue entries, so
 * what is missing there gives no hint. The device list adds only the name: without it the hint
 * still appears, unnamed.
 */
import type { AccountDevice } from '../../../account/sync/account_device.ts';
import { accountDevicesProvider } from '../../../account/sync/account_devices.ts';
import { AppSurface } from '../../../core/environment/app_surface.ts';
import { clockProvider } from '../../../core/environment/clock.ts';
import { readCachedDeviceId } from '../../../core/environment/device_id.ts';
import { deviceLabel } from '../../../core/environment/device_label.ts';
import { minuteClockProvider } from '../../../core/environment/minute_clock.ts';
import { provider, sameValue } from '../../../platform/providers/providers.ts';
import { type ContinueWatchingEntry, homeContinueEntriesProvider } from './home_lists.ts';

const RECENT_MS = 6 * 60 * 60 * 1000;
const KNOWN_PLATFORMS = new Set(['android', 'ios', 'macos', 'windows', 'linux']);
const OWN_NAME = 'Orvy ';

/** Somebody began a title elsewhere and may want to go on here. */
export interface OtherDeviceResumeHint {
  readonly entry: ContinueWatchingEntry;
  /** None when nobody knows what device it was. */
  readonly deviceName: string | undefined;
  /** To tell how long ago it was played there. */
  readonly now: Date;
}

export const otherDeviceResumeHintProvider = provider<OtherDeviceResumeHint | undefined>(
  (ref) => {
    // Read and not watched; the limit moves on when the provider runs again, as with a tick of the
    // minute clock below.
    const since = ref.read(clockProvider)().getTime() - RECENT_MS;
    const playedAt = ({ progress }: ContinueWatchingEntry): number => progress.updatedAt.getTime();
    const [entry] = ref
      .watch(homeContinueEntriesProvider)
      .filter((candidate) => isFromElsewhere(candidate) && playedAt(candidate) >= since)
      .toSorted((a, b) => playedAt(b) - playedAt(a));
    if (!entry) return undefined;
    // Watched only once there is an entry, so a home without a hint isn't rebuilt by the clock.
    // Until its first tick the current time stands in.
    const { value: now = ref.read(clockProvider)() } = ref.watch(minuteClockProvider);
    const devices = ref.watch(accountDevicesProvider).value ?? [];
    const device = devices.find(({ deviceId }) => deviceId === entry.progress.originDevice);
    return { entry, deviceName: device && accountDeviceName(device), now };
  },
  { auto: true, equals: sameValue },
);

function isFromElsewhere({ progress }: ContinueWatchingEntry): boolean {
  const { originDevice, completed } = progress;
  // A record without an origin can't be placed elsewhere, so it gives no hint.
  return Boolean(originDevice) && originDevice !== readCachedDeviceId() && !completed;
}

/** "Android TV"; for other platforms the name that the device goes by. */
export function accountDeviceName({ platform, surface, label }: AccountDevice): string | undefined {
  const platformName = platform?.trim().toLowerCase() ?? '';
  if (KNOWN_PLATFORMS.has(platformName)) {
    // A surface that isn't among the values becomes undefined, and the platform alone goes with it
    // into the label.
    const known = AppSurface.values.find((one) => one === surface?.trim().toLowerCase());
    return deviceLabel(known, platformName);
  }
  const name = label?.trim() || platform?.trim() || '';
  // "Orvy Salon" becomes "Salon". The space in the prefix spares names that merely begin with the
  // same letters, and an empty result becomes undefined.
  return (name.startsWith(OWN_NAME) ? name.slice(OWN_NAME.length).trim() : name) || undefined;
}
