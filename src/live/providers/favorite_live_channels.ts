/*
 * Derives the live favourites from the favourite records in stages: the records of live channels,
 * the set of their ids, and the channels themselves. A change of the records passes through all of
 * them. The ids cover each live favourite, while the list of channels ends at a limit and leaves
 * out those that the catalogue doesn't have.
 */
import { asyncProvider, provider, sameValue } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { FavoriteRecord } from '../../watch_state/favorite_record.ts';
import { favoriteRecordsProvider } from '../../watch_state/favorite_records_provider.ts';
import { liveCatalogDbProvider } from '../catalog/live_catalog_db_provider.ts';
import { channelsInOrder } from './channels_in_order.ts';

const MAX_CHANNELS = 60;

/** Empty while they load, so that no profile sees those of another. */
export const liveFavoritesProvider = provider<readonly FavoriteRecord[]>(
  (ref) => {
    const { isLoading, hasError, value } = ref.watch(favoriteRecordsProvider);
    // This holds whatever value contains, so a list from before a reload or an error isn't shown
    // either.
    if (isLoading || hasError) return [];
    return value?.filter(({ mediaType }) => mediaType === 'live') ?? [];
  },
  { equals: sameValue },
);

export const favoriteChannelIdsProvider = provider<ReadonlySet<string>>(
  (ref) => new Set(ref.watch(liveFavoritesProvider).map(({ contentId }) => contentId)),
);

/** "My channels": the newest favourites first. */
export const favoriteLiveChannelsProvider = asyncProvider<readonly LiveChannel[]>(
  async (ref) => {
    // Or the start channel would pass over them while they load.
    await ref.read(favoriteRecordsProvider.future).catch(() => undefined);
    // The read above only waits; it's this watch that runs the list again after a change. The sort
    // makes a new array, as the watched one is shared with other readers.
    const newestFirst = ref
      .watch(liveFavoritesProvider)
      .toSorted((a, b) => b.updatedAt.getTime() - a.updatedAt.getTime());
    // Cut before the lookup, so at most 60 ids are asked for. If some of them have left the
    // catalogue, the list is shorter and older favourites don't fill the gaps.
    const ids = newestFirst.slice(0, MAX_CHANNELS).map(({ contentId }) => contentId);
    return channelsInOrder(ref.watch(liveCatalogDbProvider), ids);
  },
  { auto: true },
);
