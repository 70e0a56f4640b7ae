/*
 * Turns channels into the rows that the native player lists. channelEntries() joins each channel
 * with its display name, its favourite mark and whether it is the present one;
 * channelEntriesWithProgrammes() runs it beside the guide lookup and then merges both by channel
 * id. Rows keep the order of the channels given.
 */
import { clockProvider } from '../../core/environment/clock.ts';
import { appLocaleProvider } from '../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../core/texts/orvy_l10n.ts';
import { liveGroupLabel, shownChannelNumber } from '../../live/catalog/channel_labels.ts';
import { liveChannelDisplayNames } from '../../live/catalog/display_names.ts';
import { favoriteLiveChannelsProvider } from '../../live/channels/favorite_live_channels.ts';
import { presentLiveChannelProvider } from '../../live/channels/present_live_channel.ts';
import { epgNowNextForChannelsProvider } from '../../live/epg/epg_now_next_provider.ts';
import { programmeProgress } from '../../live/epg/programme_progress.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { NativeChannelEntry } from '../protocol/native_player_callbacks.ts';

/** The rows of a list of channels. */
export async function channelEntries(
  providers: Reader,
  channels: readonly LiveChannel[],
): Promise<readonly NativeChannelEntry[]> {
  if (channels.length === 0) return [];
  // Favourites that can't be read leave every row unmarked, whereas a failing read of the present
  // channel rejects the whole list.
  const favorites = await providers.read(favoriteLiveChannelsProvider.future).catch(() => []);
  const favoriteIds = new Set(favorites.map(({ id }) => id));
  const current = await providers.read(presentLiveChannelProvider.future);
  // The names are made from the whole list at once and matched by index, so both must keep the
  // same order.
  const names = liveChannelDisplayNames(channels);
  const texts = lookupOrvyL10n(providers.read(appLocaleProvider));
  return channels.map((channel, index) => ({
    id: channel.id,
    name: names[index] ?? channel.name,
    number: shownChannelNumber(channel),
    logoUrl: channel.logoUrl?.toString(),
    groupTitle: liveGroupLabel(texts, channel.groupName),
    isCurrent: channel.id === current?.id,
    isFavorite: favoriteIds.has(channel.id),
  }));
}

/** The same with what the channels show; without a guide nothing is missing but that. */
export async function channelEntriesWithProgrammes(
  providers: Reader,
  channels: readonly LiveChannel[],
): Promise<readonly NativeChannelEntry[]> {
  const [entries, shown] = await Promise.all([
    channelEntries(providers, channels),
    providers.read(epgNowNextForChannelsProvider(channels).future).catch(() => undefined),
  ]);
  // Read once, so that the progress of all rows is measured at the same moment.
  const now = providers.read(clockProvider)();
  return entries.map((entry) => {
    // Without a guide, or for a channel it doesn't know, both programmes are undefined and the row
    // keeps its other fields.
    const { current, next } = shown?.get(entry.id) ?? {};
    return {
      ...entry,
      nowTitle: current?.title,
      nextTitle: next?.title,
      nowProgress0to1: programmeProgress(current?.start, current?.end, now),
    };
  });
}
