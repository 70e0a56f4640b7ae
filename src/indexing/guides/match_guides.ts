/*
 * Keeps the match between live channels and guides up to date. A change of the catalogue revision
 * marks the match as due; a change of the pending syncs only looks whether a due match can run by
 * now. Both go through one work queue and share the isDue flag, which outlives a run that had to
 * wait. A match reads the guide targets and the source ids, has the repository do the matching and
 * then drops the coverage that was computed before.
 */
import { errorText } from '../../core/errors/error_text.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import { liveCatalogDbProvider } from '../../live/catalog/live_catalog_db_provider.ts';
import { liveCatalogRevisionProvider } from '../../live/catalog/live_catalog_revision.ts';
import { liveSourceIdsProvider } from '../../live/catalog/live_source_ids.ts';
import { epgRepositoryProvider } from '../../live/epg/epg_repository.ts';
import { epgCoverageProvider } from '../../live/epg/guide_providers.ts';
import { readGuideTargets } from '../../live/epg/guides/epg_guides.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { pendingSyncsProvider } from '../../sources/progress/pending_syncs.ts';

/**
 * Matches all live channels with the guides after either changed. While more changes are coming it waits,
 * or it would all be done again.
 */
export class GuideMatchRuns {
  private isDue = false;
  private readonly runInTurn = createWorkQueue();

  constructor(
    private readonly providers: Reader,
    private readonly areGuidesComing: () => boolean,
  ) {
    providers.listen(liveCatalogRevisionProvider, () => void this.request());
    providers.listen(pendingSyncsProvider, () => void this.runIfDue());
  }

  /** Many requests during one run bring one more. */
  request(): Promise<void> {
    this.isDue = true;
    return this.runIfDue();
  }

  runIfDue(): Promise<void> {
    return this.runInTurn(async () => {
      const areChannelsComing = this.providers.read(pendingSyncsProvider).size > 0;
      // An early return leaves isDue set, so the next change of the pending syncs or the next
      // caller takes the match up again.
      if (!this.isDue || areChannelsComing || this.areGuidesComing()) return;
      // Cleared before the work: a request that comes during the match sets it again and is not
      // lost.
      this.isDue = false;
      try {
        await this.match();
      } catch (error) {
        console.log(`[Orvy] EPG coverage recompute failed: ${errorText(error)}`);
      }
    });
  }

  private async match(): Promise<void> {
    const targets = await readGuideTargets(this.providers);
    const sourceIds = await this.providers.read(liveSourceIdsProvider.future);
    const hasChannels = await this.providers.read(liveCatalogDbProvider).hasChannels(sourceIds);
    // With no guides or no channels nothing is written, so the coverage stays as it is.
    if (targets.length === 0 || !hasChannels) return;
    await this.providers.read(epgRepositoryProvider).matchChannels(targets, sourceIds);
    this.providers.invalidate(epgCoverageProvider);
  }
}
