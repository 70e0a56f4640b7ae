import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';

export interface CurrentLiveChannel {
  readonly channel: LiveChannel;
  /** The list it was picked from: channel up and down stay inside it. */
  readonly channelIds?: readonly string[];
}

/** The live channel that is watched, or was picked last. */
export class CurrentLiveChannelNotifier extends Notifier<CurrentLiveChannel | undefined> {
  build(): CurrentLiveChannel | undefined {
    return undefined;
  }

  /** Without a list, the present one stays if the channel is in it. */
  select(channel: LiveChannel, channelIds?: readonly string[]): void {
    const present = this.state?.channelIds;
    const kept = present?.includes(channel.id) ? present : undefined;
    this.state = { channel, channelIds: channelIds ?? kept };
  }

  clear(): void {
    this.state = undefined;
  }
}

export const currentLiveChannelProvider = notifierProvider<
  CurrentLiveChannel | undefined,
  CurrentLiveChannelNotifier
>(CurrentLiveChannelNotifier);
