/*
 * Supplies provider overrides with which the picker runs on given data instead of a catalogue,
 * stored favourites and a programme guide. One set is fixed and takes its groups, channels and
 * favourites from its arguments. The other begins without favourites and changes when a channel
 * gets its star: it keeps the new list, then signals its provider to read it. Both override the
 * provider of favourite channels.
 */
import {
  asyncProvider,
  override,
  overrideFamily,
  overrideValue,
} from '../../../platform/providers/providers.ts';
import { Broadcast } from '../../../platform/streams/broadcast.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { groupOf } from '../../catalog/testing/channels.ts';
import {
  favoriteChannelIdsProvider,
  favoriteLiveChannelsProvider,
} from '../../channels/favorite_live_channels.ts';
import { liveGroupChannelsProvider } from '../../channels/live_group_channels.ts';
import { liveStartGroupsProvider } from '../../channels/live_start_groups.ts';
import type { EpgNowNext } from '../../epg/epg_now_next.ts';
import { epgNowNextForChannelsProvider } from '../../epg/epg_now_next_provider.ts';
import type { LiveIndexGroup } from '../../groups/live_catalog_index.ts';
import { liveCatalogIndexProvider } from '../../groups/live_catalog_index_provider.ts';

/** "My channels" without any until one gets its star. */
export function firstStar() {
  const stars = new Broadcast();
  // Kept outside the provider, so it outlasts an invalidation and is what the next read returns.
  let favorites: readonly LiveChannel[] = [];
  return {
    override: override(
      favoriteLiveChannelsProvider,
      asyncProvider((ref) => {
        // Each run of the provider listens for itself and stops when it's disposed of. Otherwise
        // old listeners would pile up, and one star would invalidate several times.
        ref.onDispose(stars.listen(() => ref.invalidateSelf()));
        return favorites;
      }),
    ),
    star(channel: LiveChannel): void {
      // Set before the signal, because the signal makes the provider read it again. A second call
      // replaces the channel instead of adding another.
      favorites = [channel];
      stars.send();
    },
  };
}

/** A group "News" with these channels, one called "Empty", other groups, and favourites; no programmes. */
export function pickerOverrides(
  news: readonly LiveChannel[],
  favorites: readonly LiveChannel[] = [],
  otherGroups: readonly LiveIndexGroup[] = [],
) {
  // The count of "News" follows its channels. It stands first, which also makes it the one start
  // group below.
  const groups = [groupOf('News', { channelCount: news.length }), groupOf('Empty'), ...otherGroups];
  // Only the key "News" leads to channels, so groups passed in are listed with their own counts
  // but read as empty. The favourites' ids and channels are separate overrides fed from one
  // argument, which keeps the stars and "My channels" in agreement.
  return [
    override(
      liveCatalogIndexProvider,
      asyncProvider(() => ({
        hasChannels: true,
        hiddenAdultGroupCount: 0,
        channelCount: news.length,
        groups,
        groupSources: new Map(),
      })),
    ),
    override(
      liveStartGroupsProvider,
      asyncProvider(() => groups.slice(0, 1)),
    ),
    overrideFamily(liveGroupChannelsProvider, (key) =>
      asyncProvider(() => (key === 'News' ? news : [])),
    ),
    override(
      favoriteLiveChannelsProvider,
      asyncProvider(() => favorites),
    ),
    overrideValue(favoriteChannelIdsProvider, new Set(favorites.map(({ id }) => id))),
    overrideFamily(epgNowNextForChannelsProvider, () =>
      asyncProvider<ReadonlyMap<string, EpgNowNext>>(() => new Map()),
    ),
  ];
}
