import type { Reader } from '../../platform/providers/providers.ts';
import { parseReleaseYear } from '../../titles/names/release_year.ts';
import type { ContentSnapshot } from '../../watch_state/content_snapshot.ts';
import type { FavoriteRecord } from '../../watch_state/favorite_record.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import type { PlaybackProgressRecord } from '../../watch_state/playback_progress_record.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';
import { hasPlaceholderTitle } from '../../watch_state/snapshot_quality.ts';
import { ownEntryId } from './own_title_id.ts';

/** A title that only a source has, as people keep it. */
export interface KeptTitle {
  /** Of its index entry at that time. */
  readonly entryId: string;
  /** None for what another device brought and nobody has looked up yet. */
  readonly name?: string;
  readonly year?: number;
}

/** All that the profile in use keeps: what was watched, the last first, and what has a star. */
export async function listKeptTitles(providers: Reader): Promise<readonly KeptTitle[]> {
  const watched = await providers.read(playbackProgressRepositoryProvider).listTitles('local');
  const starred = await providers.read(favoritesRepositoryProvider).listFavorites();
  return [...watched.flatMap(watchedTitle), ...starred.flatMap(starredTitle)];
}

/** None for a title of the film database. */
export function watchedTitle(record: PlaybackProgressRecord): KeptTitle[] {
  return keptTitle(record.identity.contentId, record.snapshot, yearWatched(record));
}

export function starredTitle({ contentId, snapshot }: FavoriteRecord): KeptTitle[] {
  return keptTitle(contentId, snapshot, snapshot.year);
}

/** When a watched title came out, as far as that was told. */
export function yearWatched(record: PlaybackProgressRecord): string | undefined {
  const { snapshot, identity, lastVersion } = record;
  const known = snapshot.year ?? lastVersion?.titleYear;
  // Nobody else tells of a source's own film.
  const isOwnFilm = identity.provider === 'local' && identity.mediaType === 'movie';
  return known ?? (isOwnFilm ? parseReleaseYear(lastVersion?.label ?? '')?.toString() : undefined);
}

function keptTitle(contentId: string, snapshot: ContentSnapshot, year?: string): KeptTitle[] {
  const entryId = ownEntryId(contentId);
  if (entryId === undefined) return [];
  const name = hasPlaceholderTitle(snapshot, contentId) ? undefined : snapshot.title;
  return [{ entryId, name, year: Number(year) || undefined }];
}
