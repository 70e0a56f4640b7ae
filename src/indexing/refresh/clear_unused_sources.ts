import { searchIndexRepositoryProvider } from '../../catalog/search_index/search_index_providers.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { discardStagedRows } from '../../core/storage/source_database/source_rows.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { liveHistoryRepositoryProvider } from '../../live/history/live_history_repository.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { sourceStorageProvider } from '../../sources/store/source_storage.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { saveNeverIndexed } from '../source_index_state.ts';
import { sourceIndexingCoordinatorProvider } from '../source_indexing_coordinator.ts';
import { purgeSourceDerivedData } from './purge_source_derived_data.ts';

/**
 * What was read of a source goes when it is switched off or deleted, but there may have been no room for
 * that, or no time. Then it goes here, once in a run of the app.
 */
export const clearUnusedSourcesProvider = provider<void>((ref) => {
  const coordinator = ref.read(sourceIndexingCoordinatorProvider);
  // What is being read by then, such as somebody's first source, isn't begun anew for that.
  const cleared = coordinator
    .idle()
    .then(() => coordinator.changeCatalogues(() => clearUnusedSources(ref)));
  reportFailureUnawaited(cleared, 'unused_sources');
  reportFailureUnawaited(forgetGuestDeletions(ref), 'guest_deletions');
});

async function forgetGuestDeletions(providers: Reader): Promise<void> {
  const deleted = await providers.read(sourceStorageProvider).forgetGuestDeletions();
  const history = providers.read(liveHistoryRepositoryProvider);
  for (const { id } of deleted) await history.forgetGuestSource(id);
}

async function clearUnusedSources(providers: Reader): Promise<void> {
  const files = [
    providers.read(searchIndexRepositoryProvider),
    providers.read(liveCatalogDbProvider),
  ];
  const lists = await providers.read(sourceStorageProvider).readAll();
  const held = lists.filter(({ isActive, syncState }) => isActive && syncState !== 'pendingDelete');
  const inUse = new Set(held.map(({ id }) => id));
  // Whether another list has it switched on doesn't matter then.
  const own = await providers.read(sourcesRepositoryProvider).listSources();
  const off = own.filter(({ isActive }) => !isActive);
  for (const { id } of off) inUse.delete(id);

  const left = off.filter(({ lastIndexedAt }) => lastIndexedAt !== undefined).map(({ id }) => id);
  const stored = await Promise.all(files.map((file) => file.sourceIds()));
  for (const id of new Set([...left, ...stored.flat()])) {
    if (inUse.has(id)) continue;
    await purgeSourceDerivedData(providers, id);
    await saveNeverIndexed(providers, id);
  }
  for (const file of files) await discardStagedRows(file);
}
