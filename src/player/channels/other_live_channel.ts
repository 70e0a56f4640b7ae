/*
 * Finds a channel to play without the picker: the neighbour of the current one, the one with a
 * given number, or the current one again. Stepping first gathers the list with `zappingList` and
 * then chooses from it with `adjacentChannel`. What is found goes through `liveChannelRequest`,
 * which also marks it as watched; undefined means there is nothing to play.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { channelsInOrder } from '../../live/catalog/channels_in_order.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import {
  type CurrentLiveChannel,
  currentLiveChannelProvider,
} from '../../live/channels/current_live_channel.ts';
import {
  liveFavoritesProvider,
  storedChannelOf as storedFavoriteOf,
} from '../../live/channels/favorite_live_channels.ts';
import { liveChannelByNumber } from '../../live/channels/live_channel_by_number.ts';
import { liveGroupChannelsProvider } from '../../live/channels/live_group_channels.ts';
import { presentLiveChannelProvider } from '../../live/channels/present_live_channel.ts';
import { groupOfChannel } from '../../live/groups/live_catalog_index.ts';
import { liveCatalogIndexProvider } from '../../live/groups/live_catalog_index_provider.ts';
import { zapHistoryUseCaseProvider } from '../../live/history/live_history_use_cases.ts';
import { storedChannelOf } from '../../live/history/watched_channel.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { isHeading } from '../../sources/offer/channel_name.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import { liveChannelRequest } from './live_channel_request.ts';

/** The next or previous channel of the list that is being watched. */
export async function adjacentLiveChannelRequest(
  providers: Reader,
  direction: 1 | -1,
): Promise<PlaybackRequest | undefined> {
  // Both are needed: this one carries the list being watched, the present one the id to look for
  // in that list.
  const current = providers.read(currentLiveChannelProvider);
  const present = await providers.read(presentLiveChannelProvider.future);
  if (!current || !present) return undefined;
  const list = await zappingList(providers, current);
  const found = adjacentChannel(list, present.id, direction);
  // The ids go along, so the next step stays within the same list.
  return found && liveChannelRequest(providers, found, current.channelIds);
}

/**
 * Ends with undefined when no channel is found, and also when the number is that of the present
 * channel, which would otherwise start again. The request is made without channel ids, so an own
 * list that was being watched isn't passed on.
 */
export async function liveChannelByNumberRequest(
  providers: Reader,
  number: number,
): Promise<PlaybackRequest | undefined> {
  const current = await providers.read(presentLiveChannelProvider.future);
  const found = current && (await liveChannelByNumber(providers, number, current));
  return found && found.id !== current.id ? liveChannelRequest(providers, found) : undefined;
}

/** The channel that is watched, from wherever its source offers it now. */
export async function presentLiveChannelRequest(
  providers: Reader,
): Promise<PlaybackRequest | undefined> {
  const current = providers.read(currentLiveChannelProvider);
  if (!current) return undefined;
  // Looks up just the stored channel and takes the first result. An empty result leaves `found`
  // undefined, and no request is made.
  const [found] = await channelsInOrder(providers.read(liveCatalogDbProvider), [current.channel]);
  return found && liveChannelRequest(providers, found, current.channelIds);
}

/** Goes round at the ends, and past the entries that only divide the list. */
export function adjacentChannel(
  list: readonly LiveChannel[],
  currentId: string,
  direction: 1 | -1,
): LiveChannel | undefined {
  // Is -1 when the current channel isn't in the list, which the next lines treat apart.
  const position = list.findIndex(({ id }) => id === currentId);
  // Turns the list so that it begins after the current channel, and leaves that one out. With A,
  // B, C, D and C as the current one this gives D, A, B: the next channel is the first of them, D,
  // and the previous one the last, B.
  const others = position < 0 ? list : [...list.slice(position + 1), ...list.slice(0, position)];
  // Headings go only now, because the position counts in the full list. If nothing but headings is
  // left, the result is undefined.
  const channels = others.filter((channel) => !isHeading(channel));
  // From a channel that isn't in the list, both directions lead to the list's first real channel.
  return position < 0 || direction > 0 ? channels[0] : channels.at(-1);
}

/** What channel up and down lead through. */
export async function zappingList(
  providers: Reader,
  { channel, channelIds = [] }: CurrentLiveChannel,
): Promise<readonly LiveChannel[]> {
  // Missing ids were defaulted to an empty list, so both cases go on to the channel's group.
  if (channelIds.length > 0) {
    // An own list is one of favourites or of recent channels, which know the names.
    const named = [
      channel,
      ...providers.read(liveFavoritesProvider).map(storedFavoriteOf),
      ...(await providers.read(zapHistoryUseCaseProvider).recent()).map(storedChannelOf),
    ];
    // Keeps the order of the ids. Where several entries share an id the first one wins: the
    // current channel, then the favourites, then the recent ones. An id that none of them knows is
    // still looked up, by the id alone.
    const stored = channelIds.map((id) => named.find((known) => known.id === id) ?? { id });
    return channelsInOrder(providers.read(liveCatalogDbProvider), stored);
  }
  // A channel without a group gives an empty list, in which `adjacentChannel` finds nothing to go
  // to.
  const group = groupOfChannel(await providers.read(liveCatalogIndexProvider.future), channel);
  return group ? providers.read(liveGroupChannelsProvider(group.key).future) : [];
}
