import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { deleteGuideUseCaseProvider } from '../../live/epg/guide_use_cases.ts';
import { liveHistoryRepositoryProvider } from '../../live/history/live_history_repository.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { sourceIndexingCoordinatorProvider } from '../source_indexing_coordinator.ts';
import { purgeSourceDerivedData } from './purge_source_derived_data.ts';
import { forgetReadCatalog, refreshGuideAlone } from './refresh_source.ts';

/** Switches a source on or off. Off, it keeps its record and nothing that was read from it. */
export async function setSourceActive(
  providers: Reader,
  sourceId: string,
  isActive: boolean,
): Promise<void> {
  const sources = providers.read(sourcesRepositoryProvider);
  await sources.setSourceActive(sourceId, isActive);
  const source = await sources.findById(sourceId);
  const coordinator = providers.read(sourceIndexingCoordinatorProvider);
  const isIndexed = source !== undefined && coordinator.hasIndexAdapter(source);
  // Before the list tells of the source: who hears of a new one asks for a run too, which joins this one.
  if (isActive && isIndexed) coordinator.scheduleSync(sourceId, { force: true });
  await providers.read(sourcesNotifierProvider.notifier).reloadList();
  if (!source) return;
  if (isActive) {
    refreshGuideAlone(providers, sourceId, { force: false });
    return;
  }
  if (isIndexed) unawaited(coordinator.resetSourceIndex(sourceId));
  unawaited(providers.read(deleteGuideUseCaseProvider)(sourceId));
  forgetReadCatalog(providers, sourceId);
}

/** It is gone from every list before anything else happens. */
export async function deleteSource(providers: Reader, sourceId: string): Promise<void> {
  const sources = providers.read(sourcesRepositoryProvider);
  const isKnownElsewhere = await sources.deleteSource(sourceId);
  if (isKnownElsewhere) await sources.queueSourceDelete(sourceId);
  await providers.read(sourcesNotifierProvider.notifier).reloadList();
  void purgeSourceDerivedData(providers, sourceId);
  const history = providers.read(liveHistoryRepositoryProvider);
  if (!isKnownElsewhere) unawaited(history.forgetGuestSource(sourceId));
}

function unawaited(work: Promise<void>): void {
  work.catch((error: unknown) =>
    reportHandledError(error, { message: 'Failed to remove the data of a source' }),
  );
}
