import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import {
  liveFavoriteKey,
  toggleLiveChannelFavorite,
} from '../../live/channels/toggle_live_channel_favorite.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';

/** Answers whether it is a favourite now; a guest has none. */
export async function toggleLiveChannelFavoriteForNative(
  providers: Reader,
  id: string,
): Promise<boolean> {
  if (!providers.read(isSignedInProvider)) return false;
  // One that its source has dropped can still be taken out.
  const [channel = { id, name: id }] = await providers
    .read(liveCatalogDbProvider)
    .channelsByIds([id]);
  await toggleLiveChannelFavorite(providers, channel);
  return providers.read(favoritesRepositoryProvider).isFavorite(liveFavoriteKey(id));
}
