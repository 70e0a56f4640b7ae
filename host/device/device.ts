import type { HostDevice } from '../../src/platform/host/device.ts';
import type { DeviceKind } from '../../src/platform/host/device.ts';
import type { HostEventHub } from '../events.ts';
import type { Running } from '../service.ts';
export async function createDevice(
  _events: HostEventHub,
  _kind: DeviceKind,
): Promise<Running<HostDevice>> {
  throw new Error('not built yet');
}
