import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { toggleFavorite } from '../../watch_state/toggle_favorite.ts';

/** Answers whether it is a favourite now; a guest has none. */
export async function toggleLiveChannelFavoriteForNative(
  providers: Reader,
  channelId: string,
): Promise<boolean> {
  if (!providers.read(isSignedInProvider)) return false;
  const [channel] = await providers.read(liveCatalogDbProvider).channelsByIds([channelId]);
  const live = { provider: 'live', mediaType: 'live' };
  const key = { ...live, contentId: channelId };
  await toggleFavorite(providers, key, {
    ...live,
    title: channel?.name ?? channelId,
    poster: channel?.logoUrl?.toString(),
  });
  return providers.read(favoritesRepositoryProvider).isFavorite(key);
}
