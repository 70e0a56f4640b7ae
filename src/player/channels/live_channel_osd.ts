/*
 * Gathers what the overlay shows of the channel that is playing. It waits for the present channel
 * first, because both the favourite mark and the guide are looked up by it, and gives undefined
 * when there is none. Names, number and group label then pass through the shared label helpers.
 */
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { liveGroupLabel, shownChannelNumber } from '../../live/catalog/channel_labels.ts';
import { cleanChannelName } from '../../live/catalog/display_names.ts';
import { presentLiveChannelProvider } from '../../live/channels/present_live_channel.ts';
import { isLiveFavorite } from '../../live/channels/toggle_live_channel_favorite.ts';
import { epgNowNextForChannelsProvider } from '../../live/epg/epg_now_next_provider.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { LiveChannelOsdInfo } from '../scaffold/live/live_channel_osd_info.ts';

/** What is shown of the current channel; without a guide its name and place alone. */
export async function buildLiveChannelOsdInfo(
  providers: Reader,
): Promise<LiveChannelOsdInfo | undefined> {
  const channel = await providers.read(presentLiveChannelProvider.future);
  if (!channel) return undefined;
  const { id } = channel;
  // Both are asked for at the same time. Only a failure of the guide is caught; one of the
  // favourites fails the whole call.
  const [isFavorite, shown] = await Promise.all([
    isLiveFavorite(providers, id),
    providers.read(epgNowNextForChannelsProvider([channel]).future).catch(() => undefined),
  ]);
  // Without a guide, or an entry for this channel, both are undefined, and so are the titles and
  // times below.
  const { current, next } = shown?.get(id) ?? {};
  const texts = lookupOrvyL10n(providers.read(appLocaleProvider));
  return {
    channelName: cleanChannelName(channel.name),
    logoUrl: channel.logoUrl?.toString(),
    nowTitle: current?.title,
    nowStart: current?.start,
    nowEnd: current?.end,
    nextTitle: next?.title,
    channelId: id,
    isFavorite,
    channelNumber: shownChannelNumber(channel),
    groupTitle: liveGroupLabel(texts, channel.groupName),
  };
}
