import { hostProvider } from '../core/environment/host_provider.ts';
import type { ChannelHost } from '../platform/channels/native_calls.ts';
import { provider } from '../platform/providers/providers.ts';

/** Where a playback may be handed to, the preferred player first: that of the TV system, if it has one. */
export const nativePlayersProvider = provider<readonly ChannelHost[]>((ref) => [
  ref.watch(hostProvider),
]);
