import { cleanChannelName, cleanGroupName } from '../../live/catalog/display_names.ts';
import type { EpgProgramme } from '../../live/epg/epg_programme.ts';
import { currentLiveChannelProvider } from '../../live/providers/current_live_channel.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import type { LiveChannelOsdInfo } from '../live/live_channel_osd_info.ts';

const HIGHEST_NUMBER = 9999;

interface NowNext {
  readonly now?: EpgProgramme;
  readonly next?: EpgProgramme;
}

/** What runs on a channel, from whoever reads the guides; nothing by itself. */
export const channelNowNextProvider = provider<
  (channel: LiveChannel) => Promise<NowNext | undefined>
>(() => async () => undefined);

/** What is shown of the current channel; without a guide its name and place alone. */
export async function buildLiveChannelOsdInfo(
  providers: Reader,
): Promise<LiveChannelOsdInfo | undefined> {
  const channel = providers.read(currentLiveChannelProvider)?.channel;
  if (!channel) return undefined;
  const { id, channelNumber = 0 } = channel;
  const key = { provider: 'live', mediaType: 'live', contentId: id };
  const [isFavorite, programmes] = await Promise.all([
    providers
      .read(favoritesRepositoryProvider)
      .isFavorite(key)
      .catch(() => false),
    providers
      .read(channelNowNextProvider)(channel)
      .catch(() => undefined),
  ]);
  const isNumbered = channelNumber >= 1 && channelNumber <= HIGHEST_NUMBER;
  return {
    channelName: cleanChannelName(channel.name),
    logoUrl: channel.logoUrl?.toString(),
    nowTitle: programmes?.now?.title,
    nowStart: programmes?.now?.start,
    nowEnd: programmes?.now?.end,
    nextTitle: programmes?.next?.title,
    channelId: id,
    isFavorite,
    channelNumber: isNumbered ? channelNumber : undefined,
    groupTitle: cleanGroupName(channel.groupName),
  };
}
