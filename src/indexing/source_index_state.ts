import { searchIndexRepositoryProvider } from '../catalog/search_index/search_index_providers.ts';
import { liveCatalogDbProvider } from '../live/catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../live/catalog/live_catalog_revision.ts';
import type { Reader } from '../platform/providers/providers.ts';
import { catalogRevisionProvider } from '../sources/progress/catalog_revision.ts';
import { SourceRecord } from '../sources/records/source_record.ts';
import { sourcesNotifierProvider } from '../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../sources/store/sources_repository.ts';

/** Changes what indexing knows of a source, and shows it. Answers none for a source that is gone. */
export async function saveSourceState(
  providers: Reader,
  sourceId: string,
  edit: (record: SourceRecord) => SourceRecord,
): Promise<SourceRecord | undefined> {
  const saved = await providers.read(sourcesRepositoryProvider).updateRuntimeState(sourceId, edit);
  providers.invalidate(sourcesNotifierProvider);
  return saved;
}

/** Has everybody look again at what is indexed. */
export function tellIndexChanged(providers: Reader): void {
  providers.read(catalogRevisionProvider.notifier).increment();
  providers.read(liveCatalogRevisionProvider.notifier).increment();
}

/** Has a source read again, also when the app ends before. What was indexed of it stays until then. */
export async function outdateSourceIndex(providers: Reader, sourceId: string): Promise<void> {
  await saveSourceState(providers, sourceId, (record) =>
    SourceRecord.copyWith(record, {}, ['indexVersion']),
  );
}

/** Deletes what was indexed of a source. If its record is still there, the source was never indexed. */
export async function forgetSourceIndex(providers: Reader, sourceId: string): Promise<void> {
  await providers.read(searchIndexRepositoryProvider).deleteSourceEntries(sourceId);
  providers.read(catalogRevisionProvider.notifier).increment();
  await providers.read(liveCatalogDbProvider).deleteSourceChannels(sourceId);
  providers.read(liveCatalogRevisionProvider.notifier).increment();
  await saveNeverIndexed(providers, sourceId);
}

/** For a source of which nothing is left. */
export async function saveNeverIndexed(providers: Reader, sourceId: string): Promise<void> {
  await saveSourceState(providers, sourceId, (record) => SourceRecord.neverIndexed(record));
}
