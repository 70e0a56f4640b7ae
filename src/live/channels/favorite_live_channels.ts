import { asyncProvider, provider, sameValue } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { FavoriteRecord } from '../../watch_state/favorite_record.ts';
import { favoriteRecordsProvider } from '../../watch_state/favorite_records_provider.ts';
import { hasPlaceholderTitle } from '../../watch_state/snapshot_quality.ts';
import { channelsInOrder, presentChannels } from '../catalog/channels_in_order.ts';
import type { StoredChannel } from '../catalog/find_moved_channels.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../catalog/live_catalog_revision.ts';

const MAX_CHANNELS = 60;

/** Empty while they load, so that no profile sees those of another. */
export const liveFavoritesProvider = provider<readonly FavoriteRecord[]>(
  (ref) => {
    const { isLoading, hasError, value } = ref.watch(favoriteRecordsProvider);
    if (isLoading || hasError) return [];
    return value?.filter(({ mediaType }) => mediaType === 'live') ?? [];
  },
  { equals: sameValue },
);

/** The ids that favourites are stored under, by those that their channels have now. */
export const storedFavoriteIdsProvider = asyncProvider<ReadonlyMap<string, readonly string[]>>(
  async (ref) => {
    ref.watch(liveCatalogRevisionProvider);
    const favorites = ref.watch(liveFavoritesProvider).map(storedChannelOf);
    if (favorites.length === 0) return new Map();
    const present = await presentChannels(ref.watch(liveCatalogDbProvider), favorites);
    const stored = new Map<string, readonly string[]>();
    for (const { id } of favorites) {
      const channelId = present.get(id)?.id ?? id;
      stored.set(channelId, [...(stored.get(channelId) ?? []), id]);
    }
    return stored;
  },
);

/** What has a star. */
export const favoriteChannelIdsProvider = provider<ReadonlySet<string>>((ref) => {
  const stored = new Set(ref.watch(liveFavoritesProvider).map(({ contentId }) => contentId));
  // Of what was looked up before, some may be no favourite any more.
  const present = [...(ref.watch(storedFavoriteIdsProvider).value ?? [])]
    .filter(([, ids]) => ids.some((id) => stored.has(id)))
    .map(([channelId]) => channelId);
  return new Set([...stored, ...present]);
});

/** "My channels": the newest favourites first. */
export const favoriteLiveChannelsProvider = asyncProvider<readonly LiveChannel[]>(
  async (ref) => {
    // Or the start channel would pass over them while they load.
    await ref.read(favoriteRecordsProvider.future).catch(() => undefined);
    ref.watch(liveCatalogRevisionProvider);
    const newestFirst = ref
      .watch(liveFavoritesProvider)
      .toSorted((a, b) => b.updatedAt.getTime() - a.updatedAt.getTime());
    const stored = newestFirst.slice(0, MAX_CHANNELS).map(storedChannelOf);
    return channelsInOrder(ref.watch(liveCatalogDbProvider), stored);
  },
  { auto: true },
);

/** To be found in the catalogue. */
export function storedChannelOf({ contentId, snapshot }: FavoriteRecord): StoredChannel {
  const isNamed = !hasPlaceholderTitle(snapshot, contentId);
  return { id: contentId, name: isNamed ? snapshot.title : undefined };
}
