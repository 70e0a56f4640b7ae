import { SyncServerFailure } from '../../core/errors/sync_failure.ts';
import { SyncCursor } from '../../core/outbox/sync_cursor.ts';
import { SyncEntity } from '../../core/outbox/sync_entity.ts';
import type { SyncQueueStore } from '../../core/outbox/sync_queue_store.ts';
import type { SyncApi } from './sync_api.ts';
import type { SyncChangeApplier } from './sync_change_applier.ts';
import type { SyncChangeRecord } from './sync_change_record.ts';
import type { SyncCycle } from './sync_cycle.ts';

const MOST_PAGES = 50;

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

  async pull(cycle: SyncCycle): Promise<SyncPullResult> {
    try {
      return await this.pullChanges(cycle);
    } catch (error) {
      throw error instanceof SyncServerFailure
        ? error
        : new SyncServerFailure('sync pull failed', error);
    }
  }

  private async pullChanges(cycle: SyncCycle): Promise<SyncPullResult> {
    const changedKinds = new Set<SyncEntity>();
    const seen = new Set<string>();
    let cursor = await this.queue.loadCursor(cycle.scope);
    for (let count = 0; count < MOST_PAGES; count++) {
      const page = await this.api.fetchChanges(cursor, cycle.signal);
      if (page.reset) return this.pullSnapshot(cycle);
      await this.applier.applyRemoteChanges({ items: page.items, isSnapshot: false }, cycle);
      for (const { kind } of page.items) changedKinds.add(kind);
      cycle.requireCurrent();
      if (!(await this.queue.moveCursor(cycle.scope, cursor, page.cursor))) {
        throw new Error('a damaged file was begun anew: everything is to be read again');
      }
      ({ cursor } = page);
      // Asking again from the same place would bring the same page.
      if (!page.hasMore || cursor.value === undefined || seen.has(cursor.value)) {
        return { changedKinds, isUpToDate: true };
      }
      seen.add(cursor.value);
    }
    return { changedKinds, isUpToDate: false };
  }

  /** All or nothing: half a snapshot would delete the other half. */
  private async pullSnapshot(cycle: SyncCycle): Promise<SyncPullResult> {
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
    await this.queue.saveCursor(cycle.scope, cursor);
    return { changedKinds: new Set(SyncEntity.values), isUpToDate: true };
  }
}
