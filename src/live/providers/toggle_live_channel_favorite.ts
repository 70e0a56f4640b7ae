/*
 * Translates a live channel into the key and the snapshot that favourites of all kinds use, and
 * leaves the toggling to them.
 */
import type { Reader } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { FavoriteKey } from '../../watch_state/favorite_record.ts';
import { toggleFavorite } from '../../watch_state/toggle_favorite.ts';

/**
 * Shared by key and snapshot, so the two can't differ. The list of live favourites selects its
 * records by this media type.
 */
const LIVE = { provider: 'live', mediaType: 'live' } as const;

export function liveFavoriteKey(channelId: string): FavoriteKey {
  return { ...LIVE, contentId: channelId };
}

/** Adds a channel to "My channels", or takes it out. */
export function toggleLiveChannelFavorite(
  providers: Reader,
  channel: Pick<LiveChannel, 'id' | 'name' | 'logoUrl'>,
): Promise<void> {
  // Title and logo go along with the favourite, the logo as text; without a logo, poster is
  // undefined.
  const snapshot = { ...LIVE, title: channel.name, poster: channel.logoUrl?.toString() };
  return toggleFavorite(providers, liveFavoriteKey(channel.id), snapshot);
}
