import type { HomeCatalog } from '../../../catalog/tmdb/tmdb_titles.ts';
import { cacheProviderFor } from '../../../core/environment/cache_provider_for.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import { liveCatalogIndexProvider } from '../../../live/groups/live_catalog_index_provider.ts';
import { asyncProvider, provider, type Ref } from '../../../platform/providers/providers.ts';
import {
  itemsKeyOf,
  stremioCatalogItemsProvider,
  stremioHomeCatalogsProvider,
} from '../../../sources/stremio/catalog/home_catalogs.ts';
import { addonRow } from './addon_row.ts';
import { homeContinueEntriesProvider, homeFavoritesProvider, isFirstLoad } from './home_lists.ts';
import { sendHomeLoadEvent } from './home_load_event.ts';
import { homeLocalFallbackProvider, homeOnlineSessionProvider } from './home_state.ts';
import { localSourceRowsProvider } from './local_source_rows.ts';
import {
  HOME_KEPT_MS,
  homeCatalogSlowProvider,
  tmdbHomeCatalogProvider,
} from './tmdb_home_catalog.ts';

const ADDON_PATIENCE_MS = 3000;

interface WholeCatalog extends HomeCatalog {
  /** The film database may still answer in time. */
  readonly isWaiting: boolean;
}

/** The rows of the film database, then those of the user's own sources. Without the former it never fails. */
export const homeCatalogProvider = asyncProvider<WholeCatalog>(
  async (ref) => {
    cacheProviderFor(ref, HOME_KEPT_MS);
    const known = await findKnownCatalog(ref);
    const local = ref.watch(localSourceRowsProvider);
    // An empty page would flash by.
    const rows = known?.rows.length || hasOwnLists(ref) ? local.value : await local.future;
    const catalog = {
      heroItem: known?.heroItem,
      rows: [...(known?.rows ?? []), ...(rows ?? [])],
      isWaiting: !known && !ref.read(homeLocalFallbackProvider),
    };
    if (known && !local.isLoading && ref.isCurrent) void sendHomeLoadEvent(ref, catalog);
    return catalog;
  },
  { auto: true },
);

/** Part of the catalogue, so that what stands in for the titles of the day goes as they come. */
export const homeCatalogLoadingProvider = provider(
  (ref) => ref.watch(homeCatalogProvider, ({ value }) => value?.isWaiting ?? true),
  { auto: true },
);

/** So far there is no title at all, neither of others nor of the user's own. */
export const homeEmptyProvider = provider(
  (ref) => {
    const hasRows = ref.watch(homeCatalogProvider, ({ value }) => value?.rows.length !== 0);
    return !hasRows && !hasOwnLists(ref) && ref.watch(hasAddonTitlesProvider) !== true;
  },
  { auto: true },
);

/** Whether an addon has titles for the home; undefined while one may bring the first. */
const hasAddonTitlesProvider = provider(
  (ref) => {
    const catalogs = ref.watch(stremioHomeCatalogsProvider);
    const rows = (catalogs.value ?? []).map((homeCatalog) => {
      const titles = ref.watch(stremioCatalogItemsProvider(itemsKeyOf(homeCatalog)));
      const hasTitles = addonRow(homeCatalog, titles.value ?? []).items.length > 0;
      return hasTitles || (isFirstLoad(titles) ? undefined : false);
    });
    if (rows.includes(true)) return true;
    return isFirstLoad(catalogs) || rows.includes(undefined) ? undefined : false;
  },
  { auto: true },
);

/**
 * Whether a home without titles leads to the channels. Undefined while nobody knows, and for a moment while an
 * addon may bring the first title: one that is silent keeps nobody from their channels.
 */
export const emptyHomeHasChannelsProvider = provider(
  (ref) => {
    if (!ref.watch(homeEmptyProvider)) return undefined;
    const hasChannels = ref.watch(
      liveCatalogIndexProvider,
      ({ value, isLoading }) => value?.hasChannels || (isLoading ? undefined : false),
    );
    if (ref.watch(hasAddonTitlesProvider) !== undefined) return hasChannels;
    return (hasChannels && ref.watch(areAddonsLateProvider).value) || undefined;
  },
  { auto: true },
);

const areAddonsLateProvider = asyncProvider(
  (ref) =>
    new Promise<true>((resolve) => {
      ref.onDispose(ref.read(timerProvider)(ADDON_PATIENCE_MS, () => resolve(true)));
    }),
  { auto: true },
);

/** Waits for the film database as long as there is nothing better to show. */
async function findKnownCatalog(ref: Ref): Promise<HomeCatalog | undefined> {
  const isKnown = ref.watch(tmdbHomeCatalogProvider, ({ hasValue }) => hasValue);
  if (!isKnown && (ref.watch(homeLocalFallbackProvider) || hasInstantContent(ref)))
    return undefined;
  await ref.watch(tmdbHomeCatalogProvider.future).catch(() => undefined);
  // A reload that fails takes nothing away.
  return ref.read(tmdbHomeCatalogProvider).value;
}

function hasInstantContent(ref: Ref): boolean {
  if (hasOwnLists(ref)) return true;
  const isOverdue = ref.watch(homeCatalogSlowProvider) && ref.watch(homeOnlineSessionProvider);
  return isOverdue && ref.watch(localSourceRowsProvider, ({ value }) => (value?.length ?? 0) > 0);
}

/** Watched for that alone: a position is saved every few seconds. */
function hasOwnLists(ref: Ref): boolean {
  const isWatching = ref.watch(homeContinueEntriesProvider, ({ length }) => length > 0);
  return isWatching || ref.watch(homeFavoritesProvider, ({ length }) => length > 0);
}
