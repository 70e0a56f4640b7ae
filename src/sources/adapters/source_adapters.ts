import { httpClientProvider } from '../../core/backend/http_client.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { provider } from '../../platform/providers/providers.ts';
import { M3uSourceAdapter } from '../m3u/m3u_source_adapter.ts';
import type { SourceKind } from '../records/source_kind.ts';
import { StremioSourceAdapter } from '../stremio/stremio_source_adapter.ts';
import { XtreamSourceAdapter } from '../xtream/xtream_source_adapter.ts';
import type { AdapterHost, SourceAdapter } from './source_adapter.ts';

/** What the adapters of the app itself work with: its requests leave traces for crash reports. */
export const adapterHostProvider = provider<AdapterHost>((ref) => ({
  http: ref.watch(httpClientProvider),
  jobs: ref.watch(hostProvider).jobs,
}));

/** One for each kind, made with the host above. */
export const sourceAdapterListProvider = provider<readonly SourceAdapter[]>((ref) => {
  const host = ref.watch(adapterHostProvider);
  return [
    new XtreamSourceAdapter(host),
    new M3uSourceAdapter(host),
    new StremioSourceAdapter(host),
  ];
});

/** How each kind of source is read. A kind that isn't here can't be. */
export const sourceAdaptersProvider = provider<ReadonlyMap<SourceKind, SourceAdapter>>(
  (ref) =>
    new Map(
      ref
        .watch(sourceAdapterListProvider)
        .map((adapter) => [adapter.descriptor.kind, adapter] as const),
    ),
);
