import { listKeptTitles } from '../../catalog/own_titles/kept_titles.ts';
import { formerFilmId } from '../../catalog/own_titles/moved_film.ts';
import { ownEntryId } from '../../catalog/own_titles/own_title_id.ts';
import { formerIdOf } from '../../catalog/own_titles/renamed_series.ts';
import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import type { TmdbListItem } from '../../catalog/tmdb/tmdb_titles.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';

/**
 * A title of a playlist under the id that its star and its places are kept under: that of a series is another since its
 * name is read better, that of a film since its address has changed.
 */
export async function underKeptId(
  providers: Reader,
  title: TmdbListItem,
  entry: SearchIndexEntry | undefined,
): Promise<TmdbListItem> {
  // What was opened from there has it already.
  if (!entry || entry.id !== ownEntryId(title.key)) return title;
  const index = providers.read(searchIndexRepositoryProvider);
  const kept = await listKeptTitles(providers);
  const findId = entry.mediaKind === 'series' ? formerIdOf : formerFilmId;
  const id = await findId(index, entry, kept);
  return id === undefined ? title : { ...title, key: `local:${id}` };
}
