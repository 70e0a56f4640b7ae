import type { ContentSnapshot } from './content_snapshot.ts';
import type { FavoriteRecord } from './favorite_record.ts';
import type { PlaybackProgressRecord } from './playback_progress_record.ts';

/** The backend names titles by their ids alone. */
export function hasPlaceholderTitle({ title }: ContentSnapshot, contentId: string): boolean {
  return title.trim() === '' || title.trim() === contentId;
}

export function hasArtwork({ poster, backdrop }: ContentSnapshot): boolean {
  return !!poster?.trim() || !!backdrop?.trim();
}

/** Whether the film database is to be asked how the title looks. */
export function needsProgressEnrichment({ snapshot, identity }: PlaybackProgressRecord): boolean {
  if (hasPlaceholderTitle(snapshot, identity.contentId.trim())) return true;
  return !hasArtwork(snapshot) && !snapshot.overview?.trim();
}

/** No film database knows live channels. */
export function needsFavoriteEnrichment(favorite: FavoriteRecord): boolean {
  const { snapshot, contentId } = favorite;
  if (favorite.provider === 'live') return false;
  return hasPlaceholderTitle(snapshot, contentId.trim()) || !hasArtwork(snapshot);
}
