import { asyncProvider, family, watchPart } from '../../../platform/providers/providers.ts';
import { adapterHostProvider } from '../../adapters/source_adapters.ts';
import { sourceRequestOptionsProvider } from '../../adapters/source_request_options_provider.ts';
import type { SourceConfig } from '../../records/source_config.ts';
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

/** What an addon offers. When it doesn't answer any more, that stays. */
export const addonCatalogsProvider = family((config: SourceConfig) =>
  asyncProvider<readonly StremioCatalogDescriptor[]>(
    async (ref) => {
      const options = await ref.watch(sourceRequestOptionsProvider.future);
      const host = ref.watch(adapterHostProvider);
      const { catalogs } = await StremioAddonClient.fromConfig(config, options, host).manifest();
      return catalogs;
    },
    { auto: true },
  ),
);

/** The catalogues of all active addons. One that never answered has none. */
export const stremioHomeCatalogsProvider = asyncProvider<readonly StremioHomeCatalog[]>(
  async (ref) => {
    const sources = await ref.watch(reachableSourcesProvider.future);
    const addons = sources.filter(({ type }) => type === SourceKind.stremio);
    const rows = addons.map(async ({ id, name, configValues }) => {
      const catalogs = addonCatalogsProvider(configValues);
      // The home screen shows what there is; the source list tells what is wrong.
      await ref.watch(catalogs.future).catch(() => undefined);
      const { value = [] } = ref.read(catalogs);
      return value.map((catalog) => ({ sourceId: id, sourceName: name, catalog }));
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
