import { clockProvider } from '../core/environment/clock.ts';
import { family, provider, type Reader } from '../platform/providers/providers.ts';
import type { ContentSnapshot } from './content_snapshot.ts';
import type { FavoriteKey } from './favorite_record.ts';
import { favoriteRecordsProvider } from './favorite_records_provider.ts';
import { favoritesStoreProvider } from './favorites_store.ts';

/** Keeps a title or live channel at hand, or no longer. A guest has no favourites. */
export async function toggleFavorite(
  providers: Reader,
  { provider: by, mediaType, contentId }: FavoriteKey,
  snapshot: ContentSnapshot,
): Promise<void> {
  await providers.read(favoritesStoreProvider).toggle({
    provider: by,
    mediaType,
    contentId,
    snapshot,
    updatedAt: providers.read(clockProvider)(),
    syncState: 'pendingUpsert',
  });
}

/** Also when another device changes it. Unknown while the favourites load: whoever would change it must wait. */
export const isFavoriteProvider = family(({ provider: by, mediaType, contentId }: FavoriteKey) =>
  provider(
    (ref) =>
      ref.watch(favoriteRecordsProvider, ({ isLoading, value = [] }) =>
        // Meanwhile they may be those of the profile before.
        isLoading
          ? undefined
          : value.some(
              (favorite) =>
                favorite.contentId === contentId &&
                favorite.mediaType === mediaType &&
                favorite.provider === by,
            ),
      ),
    { auto: true },
  ),
);
