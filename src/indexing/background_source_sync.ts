/*
 * Waits until the home is ready, sets off the clearing of unused sources, and then hands the
 * listed sources to the indexing coordinator, again whenever the list changes. All changes wait
 * for the same promise, so none is handled before the clearing was set off.
 */
import { waitUntilHomeReadyProvider } from '../core/environment/wait_until_home_ready.ts';
import { provider } from '../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../sources/store/sources_notifier.ts';
import { clearUnusedSourcesProvider } from './refresh/clear_unused_sources.ts';
import { sourceIndexingCoordinatorProvider } from './source_indexing_coordinator.ts';

/** Brings each source up to date once after the start, or once it is added. */
export const backgroundSourceSyncProvider = provider((ref) => {
  const clearWhenHomeReady = async (): Promise<void> => {
    await ref.read(waitUntilHomeReadyProvider)();
    if (ref.isCurrent) ref.read(clearUnusedSourcesProvider);
  };
  const homeReady = clearWhenHomeReady();
  const syncNewSources = async (): Promise<void> => {
    await homeReady;
    if (!ref.isCurrent) return;
    const coordinator = ref.read(sourceIndexingCoordinatorProvider);
    // Read after the wait, so that sources added meanwhile are included. The whole list goes over
    // each time, with sources the coordinator was given before.
    const sources = ref.read(sourcesNotifierProvider).value ?? [];
    for (const source of sources) coordinator.syncAfterStart(source);
  };
  ref.listen(
    sourcesNotifierProvider,
    ({ value = [] }) => value.length > 0 && void syncNewSources(),
    {
      immediate: true,
    },
  );
});
