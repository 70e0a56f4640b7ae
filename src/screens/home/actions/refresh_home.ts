import { playHaptic } from '../../../platform/haptics/play_haptic.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import {
  addonCatalogsProvider,
  stremioCatalogItemsProvider,
} from '../../../sources/stremio/catalog/home_catalogs.ts';
import { homeCatalogProvider } from '../data/home_catalog.ts';
import { localSourceRowsProvider } from '../data/local_source_rows.ts';
import { tmdbHomeCatalogProvider } from '../data/tmdb_home_catalog.ts';

/** Asks for everything anew; meanwhile all stays as it is. */
export function reloadHome(providers: Reader): void {
  providers.invalidate(tmdbHomeCatalogProvider);
  providers.invalidate(localSourceRowsProvider);
  providers.invalidate(homeCatalogProvider);
  providers.invalidate(addonCatalogsProvider);
  providers.invalidate(stremioCatalogItemsProvider);
}

/** For whoever pulls the page down. Ends when there is something new to show. */
export async function refreshHome(providers: Reader): Promise<void> {
  playHaptic('mediumImpact');
  reloadHome(providers);
  await providers.read(homeCatalogProvider.future);
}
