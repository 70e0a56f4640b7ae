import type { NetworkKind } from '../../platform/host/device.ts';
import { streamProvider } from '../../platform/providers/providers.ts';
import { hostProvider } from './host_provider.ts';

/** The kinds of network that the device is connected to, whenever they change. */
export const connectivityProvider = streamProvider<readonly NetworkKind[]>(async (ref, emit) => {
  const host = ref.watch(hostProvider);
  let hasChanged = false;
  const stop = host.listen('networks', (networks) => {
    hasChanged = true;
    emit(networks);
  });
  ref.onDispose(stop);
  const networks = await host.device.networks();
  if (!hasChanged) emit(networks);
});
