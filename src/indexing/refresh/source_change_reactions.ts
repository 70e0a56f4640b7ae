/*
 * Turns each change that the sources repository announces into work on the data read from that
 * source. A deletion purges that data, an update goes through refreshSource, and a newly created
 * source that is switched on gets a sync and a guide refresh after the same delay. One that is
 * created switched off needs nothing.
 */
import { timerProvider } from '../../core/environment/timer.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import type { SourceChange } from '../../sources/store/source_change.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceIndexingCoordinatorProvider } from '../source_indexing_coordinator.ts';
import { purgeSourceDerivedData } from './purge_source_derived_data.ts';
import { refreshGuideAlone, refreshSource } from './refresh_source.ts';

/** Follows what other devices of the account do to its sources. */
export const sourceChangeReactionsProvider = provider<void>((ref) => {
  const sources = ref.watch(sourcesRepositoryProvider);
  // Disposing ends the subscription, so a provider built anew for another repository doesn't leave
  // a second listener behind.
  ref.onDispose(sources.changes.listen((change) => void react(ref, change)));
});

async function react(providers: Reader, change: SourceChange): Promise<void> {
  const { sourceId } = change;
  if (change.type === 'deleted') {
    await purgeSourceDerivedData(providers, sourceId);
    return;
  }
  const coordinator = providers.read(sourceIndexingCoordinatorProvider);
  // Later than the device that made the change: panels allow few connections.
  const delayMs = coordinator.remoteChangeDelay(change.changedAt);
  if (change.type === 'updated') {
    const { isActive: refreshGuide, before } = change;
    // With isActive false no guide is fetched, and refreshSource removes the stored one instead.
    const refresh = refreshSource(providers, sourceId, { refreshGuide, delayMs, before });
    reportFailureUnawaited(refresh, 'remote_source_change');
  } else if (change.isActive) {
    coordinator.scheduleSync(sourceId, { force: true, delayMs });
    providers.read(timerProvider)(delayMs, () =>
      refreshGuideAlone(providers, sourceId, { force: true }),
    );
  }
}
