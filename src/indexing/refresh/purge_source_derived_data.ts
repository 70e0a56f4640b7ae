/*
 * Deletes what was stored of one source, step by step: its guide, the cached readings, the search
 * entries and last the live channels. The deletions run one after another through a guard that
 * reports an error and lets the next one start, so a failed deletion does not reject the returned
 * promise.
 */
import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../../live/catalog/live_catalog_revision.ts';
import { deleteGuideUseCaseProvider } from '../../live/epg/guide_use_cases.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { catalogRevisionProvider } from '../../sources/progress/catalog_revision.ts';
import { forgetReadCatalog } from './refresh_source.ts';

/** Removes all that was made of a deleted source. One failure keeps nothing else. */
export async function purgeSourceDerivedData(providers: Reader, sourceId: string): Promise<void> {
  await guard(() => providers.read(deleteGuideUseCaseProvider)(sourceId));
  forgetReadCatalog(providers, sourceId);
  await guard(() => providers.read(searchIndexRepositoryProvider).deleteSourceEntries(sourceId));
  // The deletion is awaited first, so whoever reads again on the new revision no longer finds the
  // removed rows. It rises after a failed deletion too.
  providers.read(catalogRevisionProvider.notifier).increment();
  await guard(() => providers.read(liveCatalogDbProvider).deleteSourceChannels(sourceId));
  providers.read(liveCatalogRevisionProvider.notifier).increment();
}

async function guard(step: () => Promise<void>): Promise<void> {
  try {
    await step();
  } catch (error) {
    reportHandledError(error, { message: 'Failed to purge derived data for a source' });
  }
}
