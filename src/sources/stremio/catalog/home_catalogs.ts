/*
 * Provides the catalogue rows of the home screen and the titles in each row. The rows watch the
 * active sources and, for each addon among them, the catalogues at its address, so a retry that
 * succeeds there updates the rows too. Titles are looked up separately, by a key made from a row.
 * Both kinds of request run through `toldByAddon`, which answers a failure with the last known
 * list and plans another try.
 */
import { Retries } from '../../../core/environment/retries.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import {
  family,
  type Ref,
  streamProvider,
  watchPart,
} from '../../../platform/providers/providers.ts';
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

/**
 * The type belongs to the key, so a movie and a series catalogue with the same id stay apart.
 */
export function itemsKeyOf({ sourceId, catalog }: StremioHomeCatalog): StremioCatalogItemsKey {
  return { sourceId, catalogType: catalog.type, catalogId: catalog.id };
}

/**
 * How long the first rows wait for a late addon before the others are shown without it.
 */
const PATIENCE_MS = 3000;
const LONGEST_PAUSE_MS = 4 * 60_000;

/** The catalogues of the addon at an address. One that is switched off and on is asked anew. */
export const addonCatalogsProvider = family((baseUrl: string) =>
  toldByAddon(
    async (ref) => {
      const client = await watchClient(ref, { baseUrl });
      return (await client.manifest()).catalogs;
    },
    { auto: true },
  ),
);

/** The catalogues of all active addons. Where there are none yet, one that is late keeps nobody from the others'. */
export const stremioHomeCatalogsProvider = streamProvider<readonly StremioHomeCatalog[]>(
  async (ref, emit, last) => {
    const sources = await ref.watch(reachableSourcesProvider.future);
    const addons = sources.filter(({ type }) => type === SourceKind.stremio);
    // One place for each addon, so the rows keep the order of the sources whoever answers first.
    // If only the second of two has answered, `[[], [a]]` flattens to `[a]`.
    const rows: (readonly StremioHomeCatalog[])[] = addons.map(() => []);
    let isLate = false;
    const tellSome = (): void => {
      // Tells a partial list only when no rows were known before. Otherwise the rows of a late
      // addon would vanish from the screen and come back.
      if (isLate && !last?.length && rows.some(({ length }) => length > 0)) emit(rows.flat());
    };
    const cancel = ref.read(timerProvider)(PATIENCE_MS, () => {
      isLate = true;
      tellSome();
    });
    ref.onDispose(cancel);
    const answers = addons.map(async ({ id, name, configValues }, place) => {
      const told = addonCatalogsProvider(configValues['baseUrl'] ?? '');
      const catalogs = await watchPart(ref, told, (all) => all);
      rows[place] = catalogs.map((catalog) => ({ sourceId: id, sourceName: name, catalog }));
      tellSome();
    });
    // An addon that fails does not reject here, because `toldByAddon` emits a list in that case
    // too. One that stays silent does hold this up, hence the timer.
    await Promise.all(answers);
    // Without this the timer could still fire after the final list and emit it a second time.
    cancel();
    emit(rows.flat());
  },
);

export const stremioCatalogItemsProvider = family((key: StremioCatalogItemsKey) =>
  toldByAddon<StremioMetaPreview>(async (ref) => {
    // Picks out just the settings of this source, so that other changes to the list, such as index
    // counts, are no reason to ask for the titles again.
    const config = await watchPart(
      ref,
      sourcesNotifierProvider,
      (sources) => sources.find(({ id }) => id === key.sourceId)?.configValues,
    );
    if (!config) return [];
    const client = await watchClient(ref, config);
    return client.catalog(key.catalogType, key.catalogId);
  }),
);

/**
 * A list of an addon. While it fails, what it told last stays; the home shows what there is, and the list of
 * sources tells what is wrong.
 */
function toldByAddon<Item>(
  ask: (ref: Ref) => Promise<readonly Item[]>,
  options?: { readonly auto: boolean },
) {
  // Lives outside the stream function so that the count of failures outlasts a single run; created
  // inside, each retry would begin with the shortest pause.
  const retries = new Retries(LONGEST_PAUSE_MS);
  return streamProvider<readonly Item[]>(async (ref, emit, last = []) => {
    try {
      emit(await ask(ref));
      retries.reset();
    } catch {
      // Emits even when nothing was ever told: `last` is then the empty list, and those who wait
      // for a first value can go on.
      emit(last);
      retries.planNext(ref);
    }
  }, options);
}

async function watchClient(ref: Ref, config: SourceConfig): Promise<StremioAddonClient> {
  const options = await ref.watch(sourceRequestOptionsProvider.future);
  return StremioAddonClient.fromConfig(config, options, ref.watch(adapterHostProvider));
}
