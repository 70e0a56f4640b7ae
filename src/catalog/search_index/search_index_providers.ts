import { hostProvider } from '../../core/environment/host_provider.ts';
import { applicationSupportPathProvider } from '../../core/storage/application_support_path.ts';
import { asyncProvider, family, provider } from '../../platform/providers/providers.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';
import { settledCatalogRevisionProvider } from '../../sources/progress/settled_catalog_revision.ts';
import {
  type IndexPart,
  type SearchIndexCounts,
  SearchIndexRepository,
} from './search_index_repository.ts';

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

export interface SpokenPart {
  readonly sourceId: string;
  readonly part: IndexPart;
  readonly language: string;
}

/** Whether a source has anything in a language. In a large one it takes a while to find nothing. */
export const isSpokenProvider = family(({ sourceId, part, language }: SpokenPart) =>
  asyncProvider<boolean>((ref) => {
    ref.watch(settledCatalogRevisionProvider);
    return ref.watch(searchIndexRepositoryProvider).hasLanguage(sourceId, part, language);
  }),
);
