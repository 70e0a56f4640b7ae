/*
 * Builds the id and the readable name that a device sends along when it signs in. The id is loaded
 * through the key-value store with the current time, the name is put together from the detected
 * surface and the platform.
 */
import { AppRuntimeInfo } from '../../core/environment/app_runtime_info.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { loadDeviceId } from '../../core/environment/device_id.ts';
import { deviceLabel } from '../../core/environment/device_label.ts';
import { appSurfaceOf } from '../../core/environment/surface_detection.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import type { Reader } from '../../platform/providers/providers.ts';

/** How this device calls itself when it signs in. */
export async function readDeviceIdentity(providers: Reader): Promise<JsonObject> {
  const now = providers.read(clockProvider)();
  return {
    device_id: await loadDeviceId(providers.read(keyValueStoreProvider), now),
    device_name: deviceDisplayName(providers),
  };
}

function deviceDisplayName(providers: Reader): string {
  // The default applies only where no platform name is set.
  const { platformName = 'unknown' } = AppRuntimeInfo;
  return `Orvy ${deviceLabel(appSurfaceOf(providers), platformName)}`;
}
