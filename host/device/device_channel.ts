/*
 * Registers the handler of one channel: "isAndroidTv" depends on the device kind alone, not on the
 * operating system, and any other method is rejected with NoChannelHandlerError.
 */
import type { DeviceKind } from '../../src/platform/host/device.ts';
import { NoChannelHandlerError } from '../../src/platform/host/errors.ts';
import type { NativeChannels } from '../channels/native_channels.ts';

/** Answers the app's question whether this device is a television. */
export function serveDeviceChannel(channels: NativeChannels, kind: DeviceKind): void {
  channels.handleMethods('app.orvy/device', async (method) => {
    if (method === 'isAndroidTv') return kind === 'tv';
    throw new NoChannelHandlerError(`The device channel has no method "${method}"`);
  });
}
