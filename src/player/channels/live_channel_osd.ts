import { cleanChannelName, cleanGroupName } from '../../live/catalog/display_names.ts';
import { toEpgChannelRefs } from '../../live/epg/epg_channel_ref.ts';
import type { EpgNowNext } from '../../live/epg/epg_now_next.ts';
import { epgRepositoryProvider } from '../../live/epg/epg_repository.ts';
import { epgGuideTargetsProvider } from '../../live/epg/guides/epg_guides.ts';
import { currentLiveChannelProvider } from '../../live/providers/current_live_channel.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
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
  const favorites = providers.read(favoritesRepositoryProvider);
  const [isFavorite, shown] = await Promise.all([
    favorites.isFavorite({ provider: 'live', mediaType: 'live', contentId: id }).catch(() => false),
    readProgrammes(providers, channel).catch(() => undefined),
  ]);
  const isNumbered = channelNumber >= 1 && channelNumber <= HIGHEST_NUMBER;
  return {
    channelName: cleanChannelName(channel.name),
    logoUrl: channel.logoUrl?.toString(),
    nowTitle: shown?.current?.title,
    nowStart: shown?.current?.start,
    nowEnd: shown?.current?.end,
    nextTitle: shown?.next?.title,
    channelId: id,
    isFavorite,
    channelNumber: isNumbered ? channelNumber : undefined,
    groupTitle: cleanGroupName(channel.groupName),
  };
}

async function readProgrammes(
  providers: Reader,
  channel: LiveChannel,
): Promise<EpgNowNext | undefined> {
  const guides = await providers.read(epgGuideTargetsProvider.future);
  if (guides.length === 0) return undefined;
  const refs = toEpgChannelRefs([channel]);
  const shown = await providers.read(epgRepositoryProvider).nowNextForChannels(refs, guides);
  return shown.get(channel.id);
}
