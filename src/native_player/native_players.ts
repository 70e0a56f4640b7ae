import { hostProvider } from '../core/environment/host_provider.ts';
import type { ChannelHost } from '../platform/channels/native_calls.ts';
import { provider } from '../platform/providers/providers.ts';
import { tvPlayerProvider } from './tv_player/tv_player.ts';

/** Where a playback may be handed to: the TV system's own player, if it has one, else ours. */
export const nativePlayersProvider = provider<readonly ChannelHost[]>((ref) => [
  ref.watch(hostProvider),
  ref.watch(tvPlayerProvider).channels,
]);
