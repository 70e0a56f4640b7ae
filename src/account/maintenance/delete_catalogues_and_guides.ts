import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../../live/catalog/live_catalog_revision.ts';
import { epgRepositoryProvider } from '../../live/epg/epg_repository.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { catalogRevisionProvider } from '../../sources/progress/catalog_revision.ts';
import { runEachStep } from './run_each_step.ts';

/**
 * Deletes all that was read of sources and guides. Whole files, since that needs no room on the disk. To be
 * called while no source is being read.
 */
export async function deleteCataloguesAndGuides(providers: Reader): Promise<void> {
  await runEachStep([
    // It waits for the job that matches channels with guides: Windows deletes no catalogue that is open.
    () => providers.read(epgRepositoryProvider).reset(),
    async () => {
      await providers.read(liveCatalogDbProvider).deleteFile();
      providers.read(liveCatalogRevisionProvider.notifier).increment();
    },
    async () => {
      await providers.read(searchIndexRepositoryProvider).deleteFile();
      providers.read(catalogRevisionProvider.notifier).increment();
    },
  ]);
}
