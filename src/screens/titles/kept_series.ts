import { ownEntryId } from '../../catalog/own_titles/own_entries.ts';
import { formerIdOf } from '../../catalog/own_titles/renamed_series.ts';
import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { favoritesRepositoryProvider } from '../../watch_state/favorites_repository.ts';
import { playbackProgressRepositoryProvider } from '../../watch_state/playback_progress_repository.ts';

/**
 * A title under the id that its star and its places are kept under: that of a playlist's series is another since
 * its name is read better.
 */
export async function keptSeries(
  providers: Reader,
  title: TmdbListItem,
  entry: SearchIndexEntry,
): Promise<TmdbListItem> {
  if (entry.mediaKind !== 'series') return title;
  const favorites = await providers.read(favoritesRepositoryProvider).listFavorites();
  const kept = [
    ...favorites.map(({ contentId }) => contentId),
    ...(await providers.read(playbackProgressRepositoryProvider).titlesWatched('local')),
  ];
  const ids = kept.flatMap((contentId) => ownEntryId(contentId) ?? []);
  const id = await formerIdOf(providers.read(searchIndexRepositoryProvider), entry, ids);
  return id === undefined ? title : { ...title, key: `local:${id}` };
}
