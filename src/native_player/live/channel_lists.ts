/*
 * Answers what the native player asks about live channels: the groups, the channels of one, a
 * search and the history. Group ids decide where channels come from: two ids stand for the
 * viewer's own lists, others for groups of the catalogue. Group lists and search results are cut
 * before their rows are built, so that the guide is asked about a bounded number of channels.
 */
import type { OrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { shownGroups } from '../../live/catalog/channel_labels.ts';
import { currentLiveChannelProvider } from '../../live/channels/current_live_channel.ts';
import { favoriteLiveChannelsProvider } from '../../live/channels/favorite_live_channels.ts';
import { liveChannelSearchProvider } from '../../live/channels/live_channel_search.ts';
import { liveGroupChannelsProvider } from '../../live/channels/live_group_channels.ts';
import { presentLiveChannelProvider } from '../../live/channels/present_live_channel.ts';
import { recentLiveChannelsProvider } from '../../live/channels/recent_live_channels.ts';
import { groupOfChannel } from '../../live/groups/live_catalog_index.ts';
import { liveCatalogIndexProvider } from '../../live/groups/live_catalog_index_provider.ts';
import { MY_CHANNELS_GROUP, RECENT_CHANNELS_GROUP } from '../../live/groups/own_groups.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { zappingList } from '../../player/channels/other_live_channel.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type {
  NativeChannelEntry,
  NativeChannelGroup,
  NativeChannelGroups,
} from '../protocol/native_player_callbacks.ts';
import { channelEntries, channelEntriesWithProgrammes } from './channel_entries.ts';

/**
 * Even, as half of it is used as an offset into the list.
 */
const MAX_LISTED = 300;
const MAX_FOUND = 50;

export async function listLiveChannelGroupsForNative(
  providers: Reader,
  texts: OrvyL10n,
): Promise<NativeChannelGroups> {
  const { nativePlayer, channels } = texts;
  const [favorites, recents, index] = await Promise.all([
    providers.read(favoriteLiveChannelsProvider.future),
    providers.read(recentLiveChannelsProvider.future),
    providers.read(liveCatalogIndexProvider.future),
  ]);
  const groupOf = (id: string, title: string, channelCount: number): NativeChannelGroup => ({
    id,
    title,
    channelCount,
    channelCountLabel: channels.count(channelCount),
    isFavorites: id === MY_CHANNELS_GROUP,
    isRecents: id === RECENT_CHANNELS_GROUP,
  });
  // Own lists without channels are dropped here, so own[0] below is the favourites if there are
  // some, otherwise the recents, otherwise undefined.
  const own = [
    groupOf(MY_CHANNELS_GROUP, channels.myChannels, favorites.length),
    groupOf(RECENT_CHANNELS_GROUP, nativePlayer.liveRecentChannels, recents.length),
  ].filter(({ channelCount }) => channelCount > 0);
  // If the present choice carries channelIds, the first own group is given as the active one;
  // without them it is the catalogue group of the channel. With nothing chosen the id stays
  // undefined.
  const current = providers.read(currentLiveChannelProvider);
  return {
    groups: [
      ...own,
      ...shownGroups(texts, index.groups).map(({ group: { key, channelCount }, name }) =>
        groupOf(key, name, channelCount),
      ),
    ],
    activeGroupId: current?.channelIds?.length
      ? own[0]?.id
      : current && groupOfChannel(index, current.channel)?.key,
  };
}

/** Without a group the list that is being watched. */
export async function listLiveChannelsForNative(
  providers: Reader,
  groupId?: string,
): Promise<readonly NativeChannelEntry[]> {
  const channels = await (groupId === undefined
    ? watchedChannels(providers)
    : channelsOfGroup(providers, groupId));
  const present = await providers.read(presentLiveChannelProvider.future);
  // With 1000 channels, place 500 starts the list at 350; place 950 would start it at 800 and is
  // held to 700 so that 300 remain. A channel that isn't found has place -1 and gives the first
  // 300.
  const place = channels.findIndex(({ id }) => id === present?.id);
  // The first ones, or those around the channel that plays.
  const start =
    place < MAX_LISTED ? 0 : Math.min(place - MAX_LISTED / 2, channels.length - MAX_LISTED);
  return channelEntriesWithProgrammes(providers, channels.slice(start, start + MAX_LISTED));
}

export async function searchLiveChannelsForNative(
  providers: Reader,
  query: string,
): Promise<readonly NativeChannelEntry[]> {
  // Makes ' News ' and 'news' the same query for the provider.
  const text = query.trim().toLowerCase();
  const found = await providers.read(liveChannelSearchProvider(text).future);
  return channelEntriesWithProgrammes(providers, found.slice(0, MAX_FOUND));
}

export async function readZapHistoryForNative(
  providers: Reader,
): Promise<readonly NativeChannelEntry[]> {
  // Rows without programmes, so the guide isn't read for the history.
  return channelEntries(providers, await providers.read(recentLiveChannelsProvider.future));
}

export function channelsOfGroup(
  providers: Reader,
  groupId: string,
): Promise<readonly LiveChannel[]> {
  if (groupId === MY_CHANNELS_GROUP) return providers.read(favoriteLiveChannelsProvider.future);
  if (groupId === RECENT_CHANNELS_GROUP) return providers.read(recentLiveChannelsProvider.future);
  return providers.read(liveGroupChannelsProvider(groupId).future);
}

async function watchedChannels(providers: Reader): Promise<readonly LiveChannel[]> {
  const current = providers.read(currentLiveChannelProvider);
  // With nothing chosen there is no list to zap through, and the answer is empty rather than a
  // failure.
  return current ? zappingList(providers, current) : [];
}
