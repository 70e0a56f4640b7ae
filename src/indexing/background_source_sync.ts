import { waitUntilHomeReadyProvider } from '../core/environment/wait_until_home_ready.ts';
import { reportFailureUnawaited } from '../core/reporting/report_failure_unawaited.ts';
import { provider, type Reader } from '../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../sources/store/sources_notifier.ts';
import { refreshSource } from './refresh/refresh_source.ts';
import { sourceIndexingCoordinatorProvider } from './source_indexing_coordinator.ts';

/** Brings each source up to date once after the start, or once it is added. */
export const backgroundSourceSyncProvider = provider((ref) => {
  reportFailureUnawaited(forgetSwitchedOff(ref), 'switched_off_sources');
  let homeReady: Promise<void> | undefined;
  const syncNewSources = async (): Promise<void> => {
    homeReady ??= ref.read(waitUntilHomeReadyProvider)();
    await homeReady;
    if (!ref.isCurrent) return;
    const coordinator = ref.read(sourceIndexingCoordinatorProvider);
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

/** What was read of a source goes when it is switched off, but the app may have ended before. */
async function forgetSwitchedOff(providers: Reader): Promise<void> {
  const sources = await providers.read(sourcesNotifierProvider.future);
  for (const { id, isActive, lastIndexedAt } of sources) {
    if (!isActive && lastIndexedAt !== undefined) {
      await refreshSource(providers, id, { refreshGuide: false });
    }
  }
}
