import { SyncServerFailure } from '../../core/errors/sync_failure.ts';
import { SyncCursor } from '../../core/outbox/sync_cursor.ts';
import { SyncEntity } from '../../core/outbox/sync_entity.ts';
import type { SyncQueueStore } from '../../core/outbox/sync_queue_store.ts';
import type { SyncApi } from './sync_api.ts';
import type { SyncChangeApplier } from './sync_change_applier.ts';
import type { SyncChangeRecord } from './sync_change_record.ts';
import type { SyncCycle } from './sync_cycle.ts';

const MOST_PAGES = 50;

export interface SyncPullOptions {
  /**
   * Reads the same once more next time. For a push without an answer: what it sent may have arrived, and
   * be older than a change that gives way to it now.
   */
  readonly isToRepeat: boolean;
}

export interface SyncPullResult {
  /** Those that may be others now. */
  readonly changedKinds: ReadonlySet<SyncEntity>;
  /** Nothing was left for the next time. */
  readonly isUpToDate: boolean;
}

/** Reads what changed at the backend, and goes on next time where it stopped. */
export class SyncPuller {
  constructor(
    private readonly api: SyncApi,
    private readonly queue: SyncQueueStore,
    private readonly applier: SyncChangeApplier,
  ) {}

  async pull(cycle: SyncCycle, { isToRepeat }: SyncPullOptions): Promise<SyncPullResult> {
    try {
      // What others changed of a source is left aside while a change of it made here has no answer.
      const isAside = await this.queue.hasSourceOps(cycle.scope);
      return await this.pullChanges(cycle, { isToRepeat: isToRepeat || isAside });
    } catch (error) {
      throw error instanceof SyncServerFailure
        ? error
        : new SyncServerFailure('sync pull failed', error);
    }
  }

  private async pullChanges(cycle: SyncCycle, options: SyncPullOptions): Promise<SyncPullResult> {
    const changedKinds = new Set<SyncEntity>();
    const seen = new Set<string>();
    let kept = await this.queue.loadCursor(cycle.scope);
    let cursor = kept;
    for (let left = MOST_PAGES; left > 0; left--) {
      const page = await this.api.fetchChanges(cursor, cycle.signal);
      if (page.reset) return this.pullSnapshot(cycle, options);
      await this.applier.applyRemoteChanges({ items: page.items, isSnapshot: false }, cycle);
      for (const { kind } of page.items) changedKinds.add(kind);
      cycle.requireCurrent();
      ({ cursor } = page);
      // Whoever is too far behind to repeat it all must get on.
      const next = options.isToRepeat && left > 1 ? kept : cursor;
      if (!(await this.queue.moveCursor(cycle.scope, kept, next))) {
        throw new Error('a damaged file was begun anew: everything is to be read again');
      }
      kept = next;
      // Asking again from the same place would bring the same page.
      if (!page.hasMore || cursor.value === undefined || seen.has(cursor.value)) {
        return { changedKinds, isUpToDate: true };
      }
      seen.add(cursor.value);
    }
    return { changedKinds, isUpToDate: false };
  }

  /** All or nothing: half a snapshot would delete the other half. */
  private async pullSnapshot(
    cycle: SyncCycle,
    { isToRepeat }: SyncPullOptions,
  ): Promise<SyncPullResult> {
    const items: SyncChangeRecord[] = [];
    let cursor = SyncCursor.initial;
    let hasMore = true;
    const seen = new Set<string | undefined>();
    while (hasMore) {
      const page = await this.api.fetchSnapshot(cursor, cycle.signal);
      items.push(...page.items);
      ({ cursor, hasMore } = page);
      // However much somebody has watched, each page leads to another one.
      if (hasMore && (cursor.value === undefined || seen.has(cursor.value))) {
        throw new SyncServerFailure('sync snapshot did not terminate');
      }
      seen.add(cursor.value);
    }
    await this.applier.applyRemoteChanges({ items, isSnapshot: true }, cycle);
    cycle.requireCurrent();
    if (!isToRepeat) await this.queue.saveCursor(cycle.scope, cursor);
    return { changedKinds: new Set(SyncEntity.values), isUpToDate: true };
  }
}
