import { cleanChannelName, cleanGroupName } from '../../live/catalog/display_names.ts';
import { epgNowNextForChannelsProvider } from '../../live/epg/epg_now_next_provider.ts';
import { currentLiveChannelProvider } from '../../live/providers/current_live_channel.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import type { LiveChannelOsdInfo } from '../live/live_channel_osd_info.ts';

const HIGHEST_NUMBER = 9999;

/** What is shown of the current channel; without a guide its name and place alone. */
export async function buildLiveChannelOsdInfo(
  providers: Reader,
): Promise<LiveChannelOsdInfo | undefined> {
  const channel = providers.read(currentLiveChannelProvider)?.channel;
  if (!channel) return undefined;
  const { id, channelNumber = 0 } = channel;
  const key = { provider: 'live', mediaType: 'live', contentId: id };
  const [isFavorite, shown] = await Promise.all([
    providers
      .read(favoritesRepositoryProvider)
      .isFavorite(key)
      .catch(() => false),
    providers.read(epgNowNextForChannelsProvider([channel]).future).catch(() => undefined),
  ]);
  const { current, next } = shown?.get(id) ?? {};
  const isNumbered = channelNumber >= 1 && channelNumber <= HIGHEST_NUMBER;
  return {
    channelName: cleanChannelName(channel.name),
    logoUrl: channel.logoUrl?.toString(),
    nowTitle: current?.title,
    nowStart: current?.start,
    nowEnd: current?.end,
    nextTitle: next?.title,
    channelId: id,
    isFavorite,
    channelNumber: isNumbered ? channelNumber : undefined,
    groupTitle: cleanGroupName(channel.groupName),
  };
}
