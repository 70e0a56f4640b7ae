/*
 * Marks a channel as the one being watched and builds its playback request from the source request
 * options. The picker, zapping and the throttled picks from a list all end here.
 */
import { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { watchLiveChannel } from '../../live/channels/watch_live_channel.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';

/** What plays a channel, which becomes the current one and is remembered. */
export async function liveChannelRequest(
  providers: Reader,
  channel: LiveChannel,
  channelIds?: readonly string[],
): Promise<PlaybackRequest> {
  // Awaited before the channel is marked as watched: if the options fail to load, the promise
  // rejects and the watched channel is left as it was.
  const options = await providers.read(sourceRequestOptionsProvider.future);
  const { sourceId, sourceName } = channel;
  watchLiveChannel(providers, { channel, sourceId, sourceName }, channelIds);
  return PlaybackRequest.forLiveChannel(channel, options);
}
