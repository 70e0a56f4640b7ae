import { asyncProvider } from '../../platform/providers/providers.ts';
import { isIndexedKind } from '../../sources/records/source_kind.ts';
import { activeSourcesProvider } from '../../sources/store/active_sources.ts';

/** The active sources that have live channels, in the user's order. */
export const liveSourceIdsProvider = asyncProvider<readonly string[]>(async (ref) => {
  const sources = await ref.watch(activeSourcesProvider.future);
  return sources.filter(({ type }) => isIndexedKind(type)).map(({ id }) => id);
});
