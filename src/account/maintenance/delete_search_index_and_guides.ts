import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { epgRepositoryProvider } from '../../live/epg/epg_repository.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { catalogRevisionProvider } from '../../sources/progress/catalog_revision.ts';

/** Deletes the search index and all guides. To be called while no source is being read. */
export async function deleteSearchIndexAndGuides(providers: Reader): Promise<void> {
  await providers.read(searchIndexRepositoryProvider).deleteFile();
  providers.read(catalogRevisionProvider.notifier).increment();
  await providers.read(epgRepositoryProvider).reset();
}
