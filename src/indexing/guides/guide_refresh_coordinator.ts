import { clockProvider } from '../../core/environment/clock.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import { epgRepositoryProvider } from '../../live/epg/epg_repository.ts';
import type { EpgGuideTarget } from '../../live/epg/guides/epg_guide_target.ts';
import { readGuideTargets } from '../../live/epg/guides/epg_guides.ts';
import { readGuidesInUse } from '../../live/epg/guides/guides_in_use.ts';
import { Address } from '../../platform/address/address.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import type { SourceRecord } from '../../sources/records/source_record.ts';
import { getSourceProvider } from '../../sources/store/get_source.ts';
import { panelAccountOf } from '../../sources/xtream/client/panel_account.ts';
import { sourceIndexingCoordinatorProvider } from '../source_indexing_coordinator.ts';
import { downloadGuide } from './download_guide.ts';
import { guideRefreshStatesProvider } from './guide_refresh_states.ts';
import { GuideMatchRuns } from './match_guides.ts';

const BLOCKED_MS = 12 * 60 * 60 * 1000;

interface RefreshRequest {
  /** Also when the stored guide is fresh, or its server has refused for good. */
  readonly force?: boolean;
}

/** A refresh of one guide: queued, or running until nothing of it is left to do. */
interface GuideRefresh {
  isForced: boolean;
  /** Then whoever asks is served by it. */
  isDownloading: boolean;
  ended: Promise<void>;
}

/** Decides when which guide is downloaded: one at a time, and never against the viewer. */
export class GuideRefreshCoordinator {
  private readonly refreshes = new Map<string, GuideRefresh>();
  private readonly runInTurn = createWorkQueue();
  private readonly matchRuns: GuideMatchRuns;

  constructor(private readonly providers: Reader) {
    this.matchRuns = new GuideMatchRuns(providers, () => this.refreshes.size > 0);
  }

  /** Ends when the guide is as fresh as it gets. That its download failed is told by `guideRefreshStatesProvider`. */
  refreshGuide(guideId: string, { force = false }: RefreshRequest = {}): Promise<void> {
    const running = this.refreshes.get(guideId);
    const refresh = running ?? { isForced: false, isDownloading: false, ended: Promise.resolve() };
    if (force) {
      this.providers.read(guideRefreshStatesProvider.notifier).clear(guideId);
      refresh.isForced ||= !refresh.isDownloading;
    }
    if (!running) {
      this.refreshes.set(guideId, refresh);
      refresh.ended = this.runInTurn(() => this.run(guideId, refresh));
    }
    return refresh.ended;
  }

  /** Refreshes the guides of the profile that are old. Only if one of them has come, the channels are matched anew. */
  async refreshDue(): Promise<void> {
    const targets = await readGuideTargets(this.providers);
    await Promise.all(targets.map(({ id }) => this.refreshGuide(id)));
  }

  /** Refreshes all guides of the profile, deletes those that nobody uses, and matches the channels anew. */
  async refreshAll(request: RefreshRequest = {}): Promise<void> {
    const targets = await readGuideTargets(this.providers);
    const guides = await readGuidesInUse(this.providers);
    const repository = this.providers.read(epgRepositoryProvider);
    repository.cancelRefreshesExcept(guides);
    if (targets.length === 0) return;
    await repository.deleteGuidesExcept(new Set(guides.map(({ id }) => id)));
    const refreshes = targets.map(({ id }) => this.refreshGuide(id, request));
    // One that can't even begin keeps no other from its turn.
    await Promise.allSettled(refreshes);
    await Promise.all(refreshes);
    await this.matchRuns.request();
  }

  private async run(guideId: string, refresh: GuideRefresh): Promise<void> {
    try {
      let askedAddress: string | undefined;
      let isServed = false;
      for (;;) {
        const target = await this.findTarget(guideId);
        const address = String(target?.url);
        // Then what has come is another's.
        const isMoved = askedAddress !== undefined && askedAddress !== address;
        if (!target || (isServed && !isMoved && !refresh.isForced)) return;
        const force = refresh.isForced || isMoved;
        refresh.isForced = false;
        isServed = await this.refreshTarget(target, force, refresh);
        askedAddress = address;
      }
    } finally {
      // In the same turn as the last look at what is asked for, so that no request gets lost.
      this.refreshes.delete(guideId);
      void this.matchRuns.runIfDue();
    }
  }

  /** Answers false when the guide was deleted or moved meanwhile: then it may be wanted again. */
  private async refreshTarget(
    target: EpgGuideTarget,
    force: boolean,
    refresh: GuideRefresh,
  ): Promise<boolean> {
    if (!force && !(await this.isDue(target))) return true;
    if (await this.mustWait(target, force)) return true;
    refresh.isDownloading = true;
    const outcome = await downloadGuide(this.providers, target);
    refresh.isDownloading = false;
    if (outcome === 'stored') void this.matchRuns.request();
    return outcome !== 'deleted';
  }

  private async isDue(target: EpgGuideTarget): Promise<boolean> {
    const isBlocked = this.providers.read(guideRefreshStatesProvider).get(target.id)?.blocked;
    const [status] = await this.providers.read(epgRepositoryProvider).guideStatuses([target]);
    if (!isBlocked) return status?.state !== 'ready';
    // An app that is never left would else be the only one that doesn't ask again.
    const now = this.providers.read(clockProvider)();
    const { triedAt = now } = status ?? {};
    return Math.abs(now.getTime() - triedAt.getTime()) > BLOCKED_MS;
  }

  /** A panel counts who asks for its guide among those who watch. */
  private async mustWait({ id, url, sourceId }: EpgGuideTarget, force: boolean): Promise<boolean> {
    if (sourceId === undefined) return false;
    const indexing = this.providers.read(sourceIndexingCoordinatorProvider);
    if (!force && indexing.hasDelayedSync(sourceId)) return true;
    const source = await this.findSource(sourceId);
    const account = source && panelAccountOf(source.configValues);
    if (!account || Address.parse(account.baseUrl)?.host !== url.host) return false;
    return indexing.waitWhileSourcePlays({
      key: `epg:${id}`,
      source,
      force,
      continuation: (forceNext) =>
        reportFailureUnawaited(this.refreshGuide(id, { force: forceNext }), 'epg_refresh'),
    });
  }

  /** None for a source that has just been deleted, while the lists still name it. */
  private async findTarget(guideId: string): Promise<EpgGuideTarget | undefined> {
    const targets = await readGuideTargets(this.providers);
    const target = targets.find(({ id }) => id === guideId);
    const isOrphan = target?.sourceId !== undefined && !(await this.findSource(target.sourceId));
    return isOrphan ? undefined : target;
  }

  private async findSource(sourceId: string): Promise<SourceRecord | undefined> {
    return (await this.providers.read(getSourceProvider)(sourceId))?.record;
  }
}

export const guideRefreshCoordinatorProvider = provider((ref) => {
  const coordinator = new GuideRefreshCoordinator(ref);
  const { losses } = ref.watch(epgRepositoryProvider);
  ref.onDispose(
    losses.listen(() => reportFailureUnawaited(coordinator.refreshAll(), 'epg_refresh')),
  );
  return coordinator;
});
