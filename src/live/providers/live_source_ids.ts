/*
 * Gives the ids of the active sources whose adapter can be indexed, in the order in which the
 * sources arrive.
 */
import { asyncProvider } from '../../platform/providers/providers.ts';
import { IndexableSourceAdapter } from '../../sources/adapters/source_adapter.ts';
import { sourceAdaptersProvider } from '../../sources/adapters/source_adapters.ts';
import { activeSourcesProvider } from '../../sources/store/active_sources.ts';

/** The active sources that have live channels, in the user's order. */
export const liveSourceIdsProvider = asyncProvider<readonly string[]>(async (ref) => {
  const adapters = ref.watch(sourceAdaptersProvider);
  const sources = await ref.watch(activeSourcesProvider.future);
  // An undefined adapter is no instance of the class either, so a type for which none is found is
  // left out.
  return sources
    .filter(({ type }) => adapters.get(type) instanceof IndexableSourceAdapter)
    .map(({ id }) => id);
});
