/*
 * Resolves a source id to a record, the record's type to an adapter, and asks that adapter for the
 * live channels. The request options are completed with the source's id and name on the way. An
 * unknown source or an adapter without a live catalogue rejects with a code as the message.
 */
import { asyncProvider, family } from '../../platform/providers/providers.ts';
import type { SourceRecord } from '../records/source_record.ts';
import { demoSourceProvider } from '../store/demo_source.ts';
import { sourcesRepositoryProvider } from '../store/sources_repository.ts';
import { IndexableSourceAdapter, type SourceLiveCatalog } from './source_adapter.ts';
import { sourceAdaptersProvider } from './source_adapters.ts';
import { SourceRequestOptions } from './source_request_options.ts';
import { sourceRequestOptionsProvider } from './source_request_options_provider.ts';

/** The live channels of one source, read from the source itself. */
export const sourceLiveCatalogProvider = family((sourceId: string) =>
  asyncProvider<SourceLiveCatalog>(async (ref) => {
    const demo = ref.watch(demoSourceProvider);
    const adapters = ref.watch(sourceAdaptersProvider);
    // The demo source is matched by id first, which spares the lookup in the repository.
    const source: SourceRecord | undefined =
      demo?.id === sourceId ? demo : await ref.watch(sourcesRepositoryProvider).findById(sourceId);
    if (!source) throw new Error('SOURCE_NOT_FOUND');
    const adapter = adapters.get(source.type);
    if (!(adapter instanceof IndexableSourceAdapter)) throw new Error('SOURCE_TYPE_UNSUPPORTED');
    // Read and not watched, unlike the providers above: new options are meant for the next fetch,
    // not to start one.
    const options = await ref.read(sourceRequestOptionsProvider.future);
    return adapter.fetchLiveCatalog(
      source.configValues,
      SourceRequestOptions.forSource(options, source.id, source.name),
    );
  }),
);
