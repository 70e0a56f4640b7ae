import { timerProvider } from '../../core/environment/timer.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { deleteGuideUseCaseProvider } from '../../live/epg/guide_use_cases.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourceLiveCatalogProvider } from '../../sources/adapters/source_live_catalog.ts';
import { sourceIndexingCoordinatorProvider } from '../source_indexing_coordinator.ts';
import { sourceGuidesProvider } from './source_guides.ts';

export interface SourceRefresh {
  /** Also read the source's guide again. */
  readonly refreshGuide: boolean;
  readonly delayMs?: number;
}

/** Reads a source anew after a change of how it is reached: what was known of it may be another's. */
export async function refreshSource(
  providers: Reader,
  sourceId: string,
  { refreshGuide, delayMs = 0 }: SourceRefresh,
): Promise<void> {
  const coordinator = providers.read(sourceIndexingCoordinatorProvider);
  await providers.read(deleteGuideUseCaseProvider)(sourceId);
  forgetReadCatalog(providers, sourceId);
  await coordinator.resetSourceIndex(sourceId);
  coordinator.scheduleSync(sourceId, { force: true, delayMs });
  if (!refreshGuide) return;
  const refresh = (): void => refreshGuideAlone(providers, sourceId, { force: true });
  if (delayMs > 0) providers.read(timerProvider)(delayMs, refresh);
  else refresh();
}

/** What was read from the source itself, and what its channels show now and next. */
export function forgetReadCatalog(providers: Reader, sourceId: string): void {
  providers.invalidate(sourceLiveCatalogProvider(sourceId));
  providers.read(sourceGuidesProvider).invalidateGuideProviders(sourceId);
}

/** Nobody waits for it. */
export function refreshGuideAlone(
  providers: Reader,
  sourceId: string,
  options: { readonly force: boolean },
): void {
  const refresh = providers.read(sourceGuidesProvider).refreshGuide(sourceId, options);
  refresh.catch((error: unknown) =>
    reportHandledError(error, { message: "Failed to refresh a source's guide" }),
  );
}
