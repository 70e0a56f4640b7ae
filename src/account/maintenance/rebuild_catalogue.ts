import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { guideRefreshCoordinatorProvider } from '../../indexing/guides/guide_refresh_coordinator.ts';
import { saveNeverIndexed } from '../../indexing/source_index_state.ts';
import { sourceIndexingCoordinatorProvider } from '../../indexing/source_indexing_coordinator.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { deleteCataloguesAndGuides } from './delete_catalogues_and_guides.ts';

/** Begins the catalogues and the guides anew, and ends when all sources have been read, also where that fails. */
export async function rebuildCatalogue(providers: Reader): Promise<void> {
  const coordinator = providers.read(sourceIndexingCoordinatorProvider);
  const deletion = coordinator.changeCatalogues(async () => {
    // First, or what is gone after a failure or a kill would never come back.
    for (const { id } of await providers.read(sourcesRepositoryProvider).listSources()) {
      coordinator.clearRetryState(id);
      await saveNeverIndexed(providers, id);
    }
    await deleteCataloguesAndGuides(providers);
  });
  await Promise.allSettled([deletion]);
  await indexSources(providers);
  await deletion;
}

/** A source that fails says so itself. The guides, which are gone too, come meanwhile. */
export async function indexSources(providers: Reader): Promise<void> {
  const guides = providers.read(guideRefreshCoordinatorProvider).refreshAll();
  reportFailureUnawaited(guides, 'epg_refresh');
  const coordinator = providers.read(sourceIndexingCoordinatorProvider);
  const sources = await providers.read(sourcesRepositoryProvider).listSources();
  const due = sources.filter(
    (source) =>
      source.isActive &&
      coordinator.hasIndexAdapter(source) &&
      coordinator.needsIndexingNow(source),
  );
  const request = { force: true, once: true };
  await Promise.allSettled(due.map(({ id }) => coordinator.syncNow(id, request)));
  providers.invalidate(sourcesNotifierProvider);
}
