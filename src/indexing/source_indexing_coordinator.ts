import { clockProvider } from '../core/environment/clock.ts';
import { NamedTimers } from '../core/environment/named_timers.ts';
import { timerProvider } from '../core/environment/timer.ts';
import { classifySourceError } from '../core/errors/classify_source_error.ts';
import { appActivitiesProvider } from '../core/notifications/app_activities.ts';
import { uiLocaleProvider } from '../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../core/texts/orvy_l10n.ts';
import { provider, type Reader, sameValue } from '../platform/providers/providers.ts';
import { type SourceRequestOptions } from '../sources/adapters/source_request_options.ts';
import { sourceRequestOptionsProvider } from '../sources/adapters/source_request_options_provider.ts';
import { shortErrorText } from '../sources/errors/short_error_text.ts';
import { activeSourceMapProvider } from '../sources/progress/active_source_map.ts';
import { pendingSyncsProvider } from '../sources/progress/pending_syncs.ts';
import { sourceIndexWaitProvider } from '../sources/progress/source_index_waits.ts';
import { isIndexedKind, SourceKind } from '../sources/records/source_kind.ts';
import { SourceRecord } from '../sources/records/source_record.ts';
import {
  activeSourcesProvider,
  reachableSourcesProvider,
} from '../sources/store/active_sources.ts';
import { getSourceProvider } from '../sources/store/get_source.ts';
import { readActivePlaybacks } from './active_playbacks.ts';
import { CatalogueTurns } from './catalogue_turns.ts';
import { DamagedCatalogues } from './damaged_catalogues.ts';
import { PlaybackWaits, type WaitingWork } from './playback_waits.ts';
import { SourceIndexJob } from './source_index_job.ts';
import { forgetSourceIndex } from './source_index_state.ts';
import { SourceSyncTimings } from './source_sync_timings.ts';
import { SyncQueue } from './sync_queue.ts';
import { SyncRetries } from './sync_retries.ts';

/** For each waiting step of a request: nobody sits and waits for an index. */
const REQUEST_TIMEOUT_MS = 45_000;

export interface SyncRequest {
  /** Also when the index is fresh, and now if it was planned for later. */
  readonly force?: boolean;
  /** A sync that is under way will do. */
  readonly once?: boolean;
  readonly delayMs?: number;
}

/** Decides when which source is read into the catalogues: one at a time, and never against the viewer. */
export class SourceIndexingCoordinator {
  private readonly delayedSyncs: NamedTimers;
  private readonly retryTimers: NamedTimers;
  private readonly playbackTimers: NamedTimers;
  private readonly retries: SyncRetries;
  private readonly playbackWaits: PlaybackWaits;
  private readonly queue: SyncQueue;
  private readonly damagedCatalogues: DamagedCatalogues;
  private readonly job: SourceIndexJob;
  /** Seen already since the app started. */
  private readonly started = new Set<string>();
  private readonly turns = new CatalogueTurns();
  private readingId?: string;

  constructor(private readonly providers: Reader) {
    const startTimer = providers.read(timerProvider);
    const clock = providers.read(clockProvider);
    const statuses = providers.read(sourceIndexWaitProvider.notifier);
    this.delayedSyncs = new NamedTimers(startTimer);
    this.retryTimers = new NamedTimers(startTimer);
    this.playbackTimers = new NamedTimers(startTimer);
    this.retries = new SyncRetries({
      timers: this.retryTimers,
      clock,
      statuses,
      sync: (sourceId) => this.scheduleSync(sourceId),
    });
    this.playbackWaits = new PlaybackWaits({
      timers: this.playbackTimers,
      clock,
      statuses,
      playingHere: () => providers.read(activeSourceMapProvider),
      readActivePlaybacks: () => readActivePlaybacks(providers),
    });
    this.queue = new SyncQueue(
      (sourceId, force) =>
        this.turns.read((signal) => {
          this.readingId = sourceId;
          return this.readSource(sourceId, force, signal);
        }),
      providers.read(pendingSyncsProvider.notifier),
    );
    this.damagedCatalogues = new DamagedCatalogues(providers, () => void this.syncAll());
    this.job = new SourceIndexJob(providers, this.retries, this.damagedCatalogues);
    providers.listen(activeSourceMapProvider, (playing, previous) =>
      this.playbackWaits.onLocalPlaybackChanged(playing, previous),
    );
    // Others must not wait for the end of what nobody wants any more.
    providers.listen(reachableSourcesProvider, ({ value: sources }, previous) => {
      const [now, before] = [sources, previous?.value].map((list) =>
        list?.find(({ id }) => id === this.readingId),
      );
      if (sources && before && !sameValue(now?.configValues, before.configValues)) {
        this.turns.breakOff();
      }
    });
  }

  /** Ends with the source's sync; one that is queued or running is joined. */
  syncNow(sourceId: string, request: Omit<SyncRequest, 'delayMs'> = {}): Promise<void> {
    // One under way that isn't forced leaves the work to one that is planned for later.
    const isUnderWay = this.queue.has(sourceId) && !this.hasDelayedSync(sourceId);
    const force = request.force === true && !(request.once && isUnderWay);
    if (force) {
      this.clearRetryState(sourceId);
      this.delayedSyncs.cancel(sourceId);
    }
    return this.queue.request(sourceId, force);
  }

  /** The same for those who don't wait for it, also later on. */
  scheduleSync(sourceId: string, { delayMs = 0, ...request }: SyncRequest = {}): void {
    if (delayMs > 0) {
      this.delayedSyncs.start(sourceId, delayMs, () => this.scheduleSync(sourceId, request));
      return;
    }
    this.syncNow(sourceId, request).catch((error: unknown) => {
      const reason = `${classifySourceError(error)} ${shortErrorText(error)}`;
      console.log(`[Orvy] Background source sync failed for ${sourceId}: ${reason}`);
    });
  }

  /** Once for each source in a run of the app. One that is off is read by whoever switches it on. */
  syncAfterStart(source: SourceRecord): void {
    const { id, isActive } = source;
    if (!this.hasIndexAdapter(source) || this.started.has(id)) return;
    this.started.add(id);
    if (isActive && !this.hasDelayedSync(id)) this.scheduleSync(id);
  }

  /**
   * Later in a run of the app. Whoever is tried again anyway is left to that, since providers count every try, and
   * what could be read of a source is as good as the whole until it is old.
   */
  syncIfOld(source: SourceRecord): void {
    const { id, isActive, indexState } = source;
    const isPlanned = [this.delayedSyncs, this.retryTimers, this.playbackTimers].some((timers) =>
      timers.has(id),
    );
    if (!isActive || !this.hasIndexAdapter(source) || isPlanned) return;
    const known = indexState === 'stale' ? { ...source, indexState: 'ready' as const } : source;
    const now = this.providers.read(clockProvider)();
    if (SourceRecord.needsIndexing(known, { now })) this.scheduleSync(id);
  }

  /** Queued or running. */
  hasPendingSync({ id }: Pick<SourceRecord, 'id'>): boolean {
    return this.queue.has(id);
  }

  /** Planned for later. */
  hasDelayedSync(sourceId: string): boolean {
    return this.delayedSyncs.has(sourceId);
  }

  /** Waits until no sync is queued or running. */
  idle(): Promise<void> {
    return this.queue.idle();
  }

  hasIndexAdapter({ type }: SourceRecord): boolean {
    return isIndexedKind(type);
  }

  /** Whether the source's catalogue is to be read now. */
  needsIndexingNow(source: SourceRecord, force = false): boolean {
    const now = this.providers.read(clockProvider)();
    const includeEpisodes = source.type === SourceKind.xtream;
    return SourceRecord.needsIndexing(source, { now, force, includeEpisodes });
  }

  /** The failures so far no longer count. */
  clearRetryState(sourceId: string): void {
    this.retries.clear(sourceId);
  }

  /** Answers whether work on a source must wait because the source plays; then it is started again later. */
  waitWhileSourcePlays(work: WaitingWork): Promise<boolean> {
    return this.playbackWaits.mustWait(work);
  }

  /** Makes a source one that was never indexed. */
  resetSourceIndex(sourceId: string): Promise<void> {
    const reset = this.forgetSource(sourceId);
    // Or a source that is switched off and on again would lose what is read then.
    this.turns.holdFor(reset);
    return reset;
  }

  /** For changes that a source which is being read wouldn't survive: it is begun anew afterwards. */
  changeCatalogues<Result>(change: () => Promise<Result>): Promise<Result> {
    return this.turns.changeAlone(change);
  }

  /** How long this device waits after a change that was made on another one. */
  remoteChangeDelay(changedAt?: Date): number {
    const { remoteChangeDelayMs, remoteChangeExtraMs } = SourceSyncTimings;
    const extraMs = Math.floor(Math.random() * (remoteChangeExtraMs + 1));
    const now = this.providers.read(clockProvider)();
    // By a clock that is slow, the change is still to come.
    const passedMs = changedAt ? Math.max(0, now.getTime() - changedAt.getTime()) : 0;
    return Math.max(0, remoteChangeDelayMs + extraMs - passedMs);
  }

  dispose(): void {
    for (const timers of [this.retryTimers, this.delayedSyncs, this.playbackTimers]) {
      timers.cancelAll();
    }
    this.damagedCatalogues.dispose();
  }

  private async syncAll(): Promise<void> {
    const sources = await this.providers.read(activeSourcesProvider.future).catch(() => []);
    for (const { id } of sources) this.scheduleSync(id);
  }

  private async forgetSource(sourceId: string): Promise<void> {
    this.clearRetryState(sourceId);
    const found = await this.providers.read(getSourceProvider)(sourceId);
    if (found) await forgetSourceIndex(this.providers, found.sourceId);
  }

  private async readSource(sourceId: string, force: boolean, signal: AbortSignal): Promise<void> {
    await this.damagedCatalogues.settle();
    const found = await this.providers.read(getSourceProvider)(sourceId);
    if (!found) {
      this.playbackWaits.end(sourceId);
      this.clearRetryState(sourceId);
      return;
    }
    const { record } = found;
    if (!this.hasIndexAdapter(record)) return;
    if (!force && this.hasDelayedSync(sourceId)) return;
    // A stale one has what could be read of it.
    const hasNothing =
      record.indexState !== 'stale' && (await this.damagedCatalogues.haveLost(sourceId));
    // What would be read of a source that is switched off would be deleted at the end.
    const isDue = record.isActive && (hasNothing || this.needsIndexingNow(record, force));
    // Who has something of it can wait for news.
    const mustWait =
      isDue &&
      !hasNothing &&
      (await this.waitWhileSourcePlays({
        key: sourceId,
        source: record,
        force,
        publishStatus: true,
        continuation: (forceNext) => this.scheduleSync(sourceId, { force: forceNext }),
      }));
    if (mustWait) return;
    this.playbackWaits.end(sourceId);
    if (!isDue) return;
    const options = await this.providers.read(sourceRequestOptionsProvider.future);
    this.providers.read(sourceIndexWaitProvider.notifier).clear(sourceId);
    signal.throwIfAborted();
    await this.runAsActivity(record, { ...options, timeoutMs: REQUEST_TIMEOUT_MS }, signal);
  }

  private async runAsActivity(
    source: SourceRecord,
    options: SourceRequestOptions,
    signal: AbortSignal,
  ): Promise<void> {
    const { id, name } = source;
    const { indexing } = lookupOrvyL10n(this.providers.read(uiLocaleProvider));
    const activities = this.providers.read(appActivitiesProvider.notifier);
    const activityId = `sync:catalog:${id}`;
    const label = indexing.indexingSource(name);
    activities.upsert({ id: activityId, label, category: 'sync' });
    try {
      await this.job.run(source, options, signal);
    } finally {
      activities.remove(activityId);
    }
  }
}

export const sourceIndexingCoordinatorProvider = provider((ref) => {
  const coordinator = new SourceIndexingCoordinator(ref);
  ref.onDispose(() => coordinator.dispose());
  return coordinator;
});
