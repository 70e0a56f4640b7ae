import { provider } from '../../platform/providers/providers.ts';
import { pendingSyncsProvider } from '../../sources/progress/pending_syncs.ts';
import { activeSourcesProvider } from '../../sources/store/active_sources.ts';
import { liveCatalogRevisionProvider } from '../catalog/live_catalog_revision.ts';
import { liveCatalogIndexProvider } from '../groups/live_catalog_index_provider.ts';

/** Has the groups ready when the live screen opens, but lets running jobs finish first. */
export const liveCatalogWarmupProvider = provider<void>((ref) => {
  const warmUp = (): void => {
    const sources = ref.read(activeSourcesProvider).value ?? [];
    const pendingSyncs = ref.read(pendingSyncsProvider);
    if (sources.length === 0 || sources.some(({ id }) => pendingSyncs.has(id))) return;
    ref.read(liveCatalogIndexProvider.future).catch((error: unknown) => {
      console.warn('[Orvy] Live catalog warmup failed for active sources:', error);
    });
  };
  ref.listen(activeSourcesProvider, warmUp, { immediate: true });
  ref.listen(liveCatalogRevisionProvider, warmUp);
  // The revision rises while its job still counts as running.
  ref.listen(pendingSyncsProvider, warmUp);
});
