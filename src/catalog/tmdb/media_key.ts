import { isTmdbMediaType } from './read_tmdb.ts';
import type { TmdbMediaType } from './tmdb_titles.ts';

const NUMBER_OR_IMDB_ID = /^(?:tt)?\d+$/;
const IMDB_ID = /^tt\d+$/;

export interface MediaKey {
  readonly mediaType: TmdbMediaType;
  /** Its number, or its IMDb id. */
  readonly id: string;
}

/**
 * Reads "movie:603" or a bare id. Any other is none, so that it is never asked for: ids of the user's
 * own titles hold addresses with passwords.
 */
export function parseMediaKey(key: string, hint = ''): MediaKey | undefined {
  const parts = key.split(':');
  const bareType = hint.includes('tv') ? 'tv' : 'movie';
  const mediaType = parts.length > 1 ? parts[0] : bareType;
  const id = parts.at(-1) ?? '';
  return isTmdbMediaType(mediaType) && NUMBER_OR_IMDB_ID.test(id) ? { mediaType, id } : undefined;
}

/** Whether it is the id by which addons know a title, like "tt0133093". */
export function isImdbId(contentId: string): boolean {
  return IMDB_ID.test(contentId);
}

/** The number in "movie:603"; a bare id may be somebody else's. */
export function tmdbIdFromContentId(contentId: string): string | undefined {
  const parts = contentId.split(':');
  const id = parts.at(-1) ?? '';
  return parts.length > 1 && /^\d+$/.test(id) ? id : undefined;
}
