import type { KeyValueStore } from '../storage/key_value_store.ts';
import { AppRuntimeInfo } from './app_runtime_info.ts';

const DEVICE_ID_KEY = 'account.device_id.v1';

/** The id of this installation, made at its first start. */
export async function loadDeviceId(store: KeyValueStore, now: Date): Promise<string> {
  const stored = (await store.readStoredString(DEVICE_ID_KEY))?.trim();
  if (stored) return stored;
  const id = `orvy-${now.getTime() * 1000}`;
  await store.changeWhetherStoredOrNot([[DEVICE_ID_KEY, id]]);
  return id;
}

/** None until the start-up has loaded it. */
export function readCachedDeviceId(): string | undefined {
  return AppRuntimeInfo.deviceId;
}
