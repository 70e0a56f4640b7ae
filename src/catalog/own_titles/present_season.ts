import { cacheProviderFor } from '../../core/environment/cache_provider_for.ts';
import { asyncProvider, family } from '../../platform/providers/providers.ts';
import { settledCatalogRevisionProvider } from '../../sources/progress/settled_catalog_revision.ts';
import { findOwnEntry } from './own_entries.ts';

/** Whoever goes on to another episode asks several times. */
const KEPT_MS = 60_000;

/**
 * Of which season all episodes of a series are, whatever their places are kept under; none for most series.
 * "Lupin Saison 2" was one of its own for earlier versions, and had a first season.
 */
export const presentSeasonProvider = family((contentId: string) =>
  asyncProvider<number | undefined>(
    async (ref) => {
      cacheProviderFor(ref, KEPT_MS);
      ref.watch(settledCatalogRevisionProvider);
      return (await findOwnEntry(ref, contentId))?.seasonNumber;
    },
    { auto: true },
  ),
);
