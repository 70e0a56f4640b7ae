import type { SyncEntity } from '../../../core/outbox/sync_entity.ts';
import type { SyncChangeRecord } from '../sync_change_record.ts';
import type { SyncCycle } from '../sync_cycle.ts';

/** What the backend sent of one kind, the oldest change first. */
export interface RemoteChanges {
  readonly items: readonly SyncChangeRecord[];
  /** These are all there are: other records go. */
  readonly isSnapshot: boolean;
}

/**
 * Writes what the backend sends of one kind into the profile of the cycle. Records that this device
 * changed last are left alone, since the backend has yet to hear of them. Nothing of it is queued.
 */
export interface SyncKindHandler {
  readonly kind: SyncEntity;
  readonly applyChanges: (changes: RemoteChanges, cycle: SyncCycle) => Promise<void>;
}
