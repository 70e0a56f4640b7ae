import type { Reader, Ref } from '../../platform/providers/providers.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { settledCatalogRevisionProvider } from '../../sources/progress/settled_catalog_revision.ts';
import { isIndexedKind } from '../../sources/records/source_kind.ts';
import {
  type ReachableSource,
  reachableSourcesProvider,
} from '../../sources/store/active_sources.ts';
import { searchIndexRepositoryProvider } from '../search_index/search_index_providers.ts';
import {
  type SearchIndexRepository,
  TMDB_ID_CLAUSE,
} from '../search_index/search_index_repository.ts';
import {
  type StreamSearchContext,
  streamSearchContextProvider,
} from '../search_index/stream_search_context.ts';
import { tmdbIdFromContentId } from '../tmdb/media_key.ts';
import { listKeptTitles } from './kept_titles.ts';
import { findMovedFilm } from './moved_film.ts';
import { isOwnTitle, ownEntryId } from './own_title_id.ts';
import { findRenamedSeries } from './renamed_series.ts';

/** What the sources have of one title. */
export interface OwnEntries {
  readonly entries: readonly SearchIndexEntry[];
  readonly sources: readonly ReachableSource[];
  readonly context: StreamSearchContext;
}

/** The entry of a title that only a source has; none for other titles, nor when it is gone. */
export async function findOwnEntry(
  providers: Reader,
  contentId: string,
): Promise<SearchIndexEntry | undefined> {
  const entryId = ownEntryId(contentId);
  if (entryId === undefined) return undefined;
  const index = providers.read(searchIndexRepositoryProvider);
  const known = await findKnownEntry(index, entryId);
  if (known) return known;
  // Without its name it may still be found by its number.
  const kept = await listKeptTitles(providers).catch(() => []);
  const film = kept.find((one) => one.entryId === entryId && one.name !== undefined);
  return findMovedFilm(index, film ?? { entryId });
}

/** The same of an index entry, unless its address has changed. */
export async function findKnownEntry(
  index: SearchIndexRepository,
  entryId: string,
): Promise<SearchIndexEntry | undefined> {
  return (await index.entryById(entryId)) ?? findRenamedSeries(index, entryId);
}

/** By the entry that the id names, else by the number that the sources give the title. */
export async function watchOwnEntries(
  ref: Ref,
  kind: 'movie' | 'series',
  contentId: string,
): Promise<OwnEntries> {
  ref.watch(settledCatalogRevisionProvider);
  const context = ref.watch(streamSearchContextProvider);
  const reachable = await ref.watch(reachableSourcesProvider.future);
  const sources = reachable.filter(({ type }) => isIndexedKind(type));
  const sourceIds = sources.map(({ id }) => id);
  if (isOwnTitle(contentId)) {
    const entry = await findOwnEntry(ref, contentId);
    return {
      context,
      sources,
      entries: entry && sourceIds.includes(entry.sourceId) ? [entry] : [],
    };
  }
  const entries = await findNumberedEntries(context.index, kind, contentId, sourceIds);
  return { context, sources, entries };
}

/** What these sources have under the title's number in the film database, which may not know it any more. */
export async function findNumberedEntries(
  index: SearchIndexRepository,
  kind: 'movie' | 'series',
  contentId: string,
  sourceIds: readonly string[],
): Promise<readonly SearchIndexEntry[]> {
  const number = tmdbIdFromContentId(contentId);
  return number ? index.titlesById(kind, TMDB_ID_CLAUSE, number, sourceIds) : [];
}
