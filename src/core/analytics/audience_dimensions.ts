import { provider } from '../../platform/providers/providers.ts';
import { AppRuntimeInfo } from '../environment/app_runtime_info.ts';
import { deviceLabel } from '../environment/device_label.ts';
import { signedInSessionProvider } from '../session/account_session.ts';

const DEVICE = 2;
const APP_VERSION = 4;
const ACCOUNT_DEVICES = 6;

const GUEST = 'invité';

/** How many devices use an account, too coarse to single anybody out. */
export type DevicesBucket = '1' | '2' | '3+';

export interface AccountDevicesBucket {
  readonly accountId: string;
  readonly bucket: DevicesBucket | undefined;
}

/** Unknown by itself: the app hands in what the account knows. */
export const audienceDevicesProvider = provider<AccountDevicesBucket | undefined>(() => undefined);

/** "invité" for a guest, else how many devices use the account, as far as that is known. */
export const accountDimensionProvider = provider<string | undefined>((ref) => {
  const { hasValue, value: session } = ref.watch(signedInSessionProvider);
  if (!hasValue) return undefined;
  if (!session) return GUEST;
  if (session.offline) return undefined;
  const devices = ref.watch(audienceDevicesProvider);
  return devices?.accountId === session.user.id ? devices.bucket : undefined;
});

/** What every hit says besides the event, by the numbers that the measurement server gave. */
export function audienceDimensions(accountDimension?: string): ReadonlyMap<number, string> {
  const { version, platformName, surface } = AppRuntimeInfo;
  if (version === undefined) return new Map();
  return new Map([
    [DEVICE, deviceLabel(surface, platformName ?? 'unknown')],
    [APP_VERSION, version],
    [ACCOUNT_DEVICES, accountDimension ?? ''],
  ]);
}
