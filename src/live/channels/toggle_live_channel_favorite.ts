/*
 * Adds and removes live favourites by their stored ids, which may differ from the id a channel has
 * now. Both the toggle and the question whether a channel is a favourite go through one map, from
 * a channel's present id to the ids it was stored under.
 */
import type { Reader } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { FavoriteKey } from '../../watch_state/favorite_record.ts';
import { favoriteRecordsProvider } from '../../watch_state/favorite_records_provider.ts';
import { toggleFavorite } from '../../watch_state/toggle_favorite.ts';
import { storedFavoriteIdsProvider } from './favorite_live_channels.ts';

const LIVE = { provider: 'live', mediaType: 'live' } as const;

export function liveFavoriteKey(channelId: string): FavoriteKey {
  return { ...LIVE, contentId: channelId };
}

/** Adds a channel to "My channels", or takes it out, whatever its id was when it came in. */
export async function toggleLiveChannelFavorite(
  providers: Reader,
  channel: Pick<LiveChannel, 'id' | 'name' | 'logoUrl'>,
): Promise<void> {
  const snapshot = { ...LIVE, title: channel.name, poster: channel.logoUrl?.toString() };
  const stored = await storedFavoriteIds(providers);
  // Where 'b' was stored as 'a', the map has 'b' → ['a'], and toggling 'b' takes out 'a' instead
  // of adding a second entry. A channel that isn't in the map goes in under its own id.
  for (const id of stored.get(channel.id) ?? [channel.id]) {
    await toggleFavorite(providers, liveFavoriteKey(id), snapshot);
  }
}

export async function isLiveFavorite(providers: Reader, channelId: string): Promise<boolean> {
  return (await storedFavoriteIds(providers)).has(channelId);
}

async function storedFavoriteIds(
  providers: Reader,
): Promise<ReadonlyMap<string, readonly string[]>> {
  // Only the waiting matters here. If either read fails the toggle still works, with the channel's
  // present id.
  await providers.read(favoriteRecordsProvider.future).catch(() => undefined);
  return providers.read(storedFavoriteIdsProvider.future).catch(() => new Map());
}
