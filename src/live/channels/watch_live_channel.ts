/*
 * Makes a channel the current one at once, then has it written to the history in the background.
 */
import type { Reader } from '../../platform/providers/providers.ts';
import {
  addZapHistoryEntryProvider,
  saveLastChannelProvider,
} from '../history/live_history_use_cases.ts';
import {
  recordLiveChannelWatched,
  type WatchedChannel,
} from '../history/record_live_channel_watched.ts';
import { currentLiveChannelProvider } from './current_live_channel.ts';

/** From here on the channel is the current one, and remembered. */
export function watchLiveChannel(
  providers: Reader,
  watched: WatchedChannel,
  channelIds?: readonly string[],
): void {
  providers.read(currentLiveChannelProvider.notifier).select(watched.channel, channelIds);
  // Nobody waits for this, so the history may lag behind the current channel for a moment; lists
  // made from it have to listen for its changes.
  void recordLiveChannelWatched(
    watched,
    providers.read(saveLastChannelProvider),
    providers.read(addZapHistoryEntryProvider),
  );
}
