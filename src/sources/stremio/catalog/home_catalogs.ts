import {
  asyncProvider,
  family,
  provider,
  watchPart,
} from '../../../platform/providers/providers.ts';
import { adapterHostProvider } from '../../adapters/source_adapters.ts';
import { sourceRequestOptionsProvider } from '../../adapters/source_request_options_provider.ts';
import { SourceKind } from '../../records/source_kind.ts';
import { reachableSourcesProvider } from '../../store/active_sources.ts';
import { sourcesNotifierProvider } from '../../store/sources_notifier.ts';
import { StremioAddonClient } from '../client/stremio_addon_client.ts';
import type { StremioCatalogDescriptor } from '../client/stremio_manifest.ts';
import type { StremioMetaPreview } from '../client/stremio_meta_preview.ts';

/** One row of the home screen. */
export interface StremioHomeCatalog {
  readonly sourceId: string;
  readonly sourceName: string;
  readonly catalog: StremioCatalogDescriptor;
}

export interface StremioCatalogItemsKey {
  readonly sourceId: string;
  readonly catalogType: string;
  readonly catalogId: string;
}

export function itemsKeyOf({ sourceId, catalog }: StremioHomeCatalog): StremioCatalogItemsKey {
  return { sourceId, catalogType: catalog.type, catalogId: catalog.id };
}

/** What each addon answered last, by its address. */
const lastCatalogsProvider = provider(() => new Map<string, readonly StremioCatalogDescriptor[]>());

/** The catalogues of all active addons. One that falls silent keeps them, one that never answered has none. */
export const stremioHomeCatalogsProvider = asyncProvider<readonly StremioHomeCatalog[]>(
  async (ref) => {
    const sources = await ref.watch(reachableSourcesProvider.future);
    const addons = sources.filter(({ type }) => type === SourceKind.stremio);
    if (addons.length === 0) return [];
    const options = await ref.watch(sourceRequestOptionsProvider.future);
    const host = ref.watch(adapterHostProvider);
    const last = ref.read(lastCatalogsProvider);
    const rows = addons.map(async ({ id, name, configValues }) => {
      const address = configValues['baseUrl'] ?? '';
      try {
        const client = StremioAddonClient.fromConfig(configValues, options, host);
        last.set(address, (await client.manifest()).catalogs);
      } catch {
        // The home screen shows what there is; the source list tells what is wrong.
      }
      const catalogs = last.get(address) ?? [];
      return catalogs.map((catalog) => ({ sourceId: id, sourceName: name, catalog }));
    });
    return (await Promise.all(rows)).flat();
  },
);

export const stremioCatalogItemsProvider = family((key: StremioCatalogItemsKey) =>
  asyncProvider<readonly StremioMetaPreview[]>(async (ref) => {
    const config = await watchPart(
      ref,
      sourcesNotifierProvider,
      (sources) => sources.find(({ id }) => id === key.sourceId)?.configValues,
    );
    if (!config) return [];
    const options = await ref.watch(sourceRequestOptionsProvider.future);
    const client = StremioAddonClient.fromConfig(config, options, ref.watch(adapterHostProvider));
    return client.catalog(key.catalogType, key.catalogId);
  }),
);
