import { hostProvider } from '../../core/environment/host_provider.ts';
import { applicationSupportPathProvider } from '../../core/storage/application_support_path.ts';
import { asyncProvider, family, provider } from '../../platform/providers/providers.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { type SearchIndexCounts, SearchIndexRepository } from './search_index_repository.ts';

/** The app's own handle; jobs open the file themselves. */
export const searchIndexRepositoryProvider = provider(
  (ref) =>
    new SearchIndexRepository({
      host: ref.watch(hostProvider),
      supportPath: ref.watch(applicationSupportPathProvider),
    }),
);

/** Finds an entry by its id. A failure finds none. */
export type SearchIndexLookup = (entryId: string) => Promise<SearchIndexEntry | undefined>;

export const searchIndexLookupProvider = provider<SearchIndexLookup>((ref) => {
  const repository = ref.watch(searchIndexRepositoryProvider);
  return async (entryId) => {
    if (entryId === '') return undefined;
    return repository.entryById(entryId).catch(() => undefined);
  };
});

export const searchIndexCountsProvider = family((sourceId: string) =>
  asyncProvider<SearchIndexCounts>((ref) =>
    ref.watch(searchIndexRepositoryProvider).countsForSource(sourceId),
  ),
);
