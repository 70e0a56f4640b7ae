import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import {
  addZapHistoryEntryProvider,
  saveLastChannelProvider,
} from '../../live/history/live_history_use_cases.ts';
import { recordLiveChannelWatched } from '../../live/history/record_live_channel_watched.ts';
import { currentLiveChannelProvider } from '../../live/providers/current_live_channel.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';

/** What plays a channel, which becomes the current one and is remembered. */
export async function liveChannelRequest(
  providers: Reader,
  channel: LiveChannel,
  channelIds?: readonly string[],
): Promise<PlaybackRequest> {
  const options = await providers.read(sourceRequestOptionsProvider.future);
  providers.read(currentLiveChannelProvider.notifier).select(channel, channelIds);
  const { sourceId, sourceName } = channel;
  void recordLiveChannelWatched(
    { channel, sourceId, sourceName },
    providers.read(saveLastChannelProvider),
    providers.read(addZapHistoryEntryProvider),
  );
  return PlaybackRequest.forLiveChannel(channel, options);
}
