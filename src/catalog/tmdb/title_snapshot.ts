/*
 * Converts a list item to the snapshot kept with the user's own data, and back. The way back needs
 * the content id, as a snapshot made here holds no key; the original title and the genres are
 * lost, and any media type but "tv" becomes "movie".
 */
import type { ContentSnapshot } from '../../watch_state/content_snapshot.ts';
import type { TmdbListItem } from './tmdb_titles.ts';

/** What favourites and positions keep of a title. */
export function snapshotOfItem(item: TmdbListItem): ContentSnapshot {
  return {
    title: item.title,
    provider: item.provider,
    mediaType: item.mediaType,
    overview: item.overview,
    poster: item.posterUrl,
    backdrop: item.backdropUrl,
    rating: item.rating,
    year: item.year,
  };
}

export function listItemFromSnapshot(snapshot: ContentSnapshot, contentId: string): TmdbListItem {
  return {
    key: contentId,
    title: snapshot.title,
    overview: snapshot.overview ?? '',
    provider: snapshot.provider,
    mediaType: snapshot.mediaType === 'tv' ? 'tv' : 'movie',
    posterUrl: snapshot.poster,
    backdropUrl: snapshot.backdrop,
    rating: snapshot.rating,
    year: snapshot.year,
    genreIds: [],
  };
}
