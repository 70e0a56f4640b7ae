import { timerProvider } from '../../core/environment/timer.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { invalidateGuideProviders } from '../../live/epg/epg_now_next_provider.ts';
import { deleteGuideUseCaseProvider } from '../../live/epg/guide_use_cases.ts';
import { guideUrlOfSource } from '../../live/epg/guides/guide_source.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourceLiveCatalogProvider } from '../../sources/adapters/source_live_catalog.ts';
import type { SourceConfig } from '../../sources/records/source_config.ts';
import { sourcesRepositoryProvider } from '../../sources/store/sources_repository.ts';
import { guideRefreshCoordinatorProvider } from '../guides/guide_refresh_coordinator.ts';
import { outdateSourceIndex } from '../source_index_state.ts';
import { sourceIndexingCoordinatorProvider } from '../source_indexing_coordinator.ts';
import { renewPassword } from './renew_password.ts';

export interface SourceRefresh {
  /** Also read the source's guide again. */
  readonly refreshGuide: boolean;
  readonly delayMs?: number;
  /** How it was reached until now. */
  readonly before?: SourceConfig;
}

/** Reads a source anew after a change of how it is reached. Until then people keep what they have of it. */
export async function refreshSource(
  providers: Reader,
  sourceId: string,
  { refreshGuide, delayMs = 0, before }: SourceRefresh,
): Promise<void> {
  const coordinator = providers.read(sourceIndexingCoordinatorProvider);
  const source = await providers.read(sourcesRepositoryProvider).findById(sourceId);
  const used = source?.isActive ? source : undefined;
  if (!used || !guideUrlOfSource(used)) {
    await providers.read(deleteGuideUseCaseProvider)(sourceId);
  }
  forgetReadCatalog(providers, sourceId);
  if (used) await outdateSourceIndex(providers, sourceId);
  else await coordinator.resetSourceIndex(sourceId);
  if (used && before) {
    // Before it is read: until that ends, nobody looks for the streams of a title again.
    await renewPassword(providers, sourceId, before).catch((error: unknown) =>
      reportHandledError(error, { message: "Failed to renew a source's password" }),
    );
  }
  coordinator.scheduleSync(sourceId, { force: true, delayMs });
  if (!refreshGuide) return;
  const refresh = (): void => refreshGuideAlone(providers, sourceId, { force: true });
  if (delayMs > 0) providers.read(timerProvider)(delayMs, refresh);
  else refresh();
}

/** What was read from the source itself, and what its channels show now and next. */
export function forgetReadCatalog(providers: Reader, sourceId: string): void {
  providers.invalidate(sourceLiveCatalogProvider(sourceId));
  invalidateGuideProviders(providers, sourceId);
}

/** Nobody waits for it. */
export function refreshGuideAlone(
  providers: Reader,
  sourceId: string,
  options: { readonly force: boolean },
): void {
  const refresh = providers.read(guideRefreshCoordinatorProvider).refreshGuide(sourceId, options);
  refresh.catch((error: unknown) =>
    reportHandledError(error, { message: "Failed to refresh a source's guide" }),
  );
}
