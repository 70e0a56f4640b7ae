import type { SyncEntity } from '../../../core/outbox/sync_entity.ts';
import { SyncIdentity, type SyncIdentityValue } from '../../../core/outbox/sync_identity.ts';
import { syncOpCoalesceKey } from '../../../core/outbox/sync_op.ts';
import { reportHandledError } from '../../../core/reporting/report_handled_error.ts';
import type { JsonObject } from '../../../platform/json/json_object.ts';
import type { SyncChangeRecord } from '../sync_change_record.ts';
import type { RemoteChanges } from './sync_kind_handler.ts';

export interface RecordForm<Stored> {
  /** None for what is no such record. */
  readonly read: (change: SyncChangeRecord) => Stored | undefined;
  /** Equal for all changes of the record. */
  readonly keyOf: (record: Stored) => string;
  /** That of another change that would take the record along. */
  readonly groupKeyOf?: (record: Stored) => string;
}

export interface SettledChanges<Stored> {
  readonly written: readonly Stored[];
  readonly removed: readonly Stored[];
}

/** What the backend's changes mean for the stored records, without those that wait to be sent. */
export function settleChanges<Stored>(
  { items, isSnapshot }: RemoteChanges,
  pendingKeys: ReadonlySet<string>,
  { read, keyOf, groupKeyOf }: RecordForm<Stored>,
  stored: readonly Stored[],
): SettledChanges<Stored> {
  const isPending = (record: Stored, key: string): boolean =>
    pendingKeys.size > 0 &&
    (pendingKeys.has(key) || (groupKeyOf !== undefined && pendingKeys.has(groupKeyOf(record))));
  const written = new Map<string, Stored>();
  const deleted = new Map<string, Stored>();
  for (const change of items) {
    const record = readOrReport(change, read);
    if (!record) continue;
    const key = keyOf(record);
    if (isPending(record, key)) continue;
    const [to, from] = change.deleted ? [deleted, written] : [written, deleted];
    from.delete(key);
    to.set(key, record);
  }
  const removed = isSnapshot
    ? stored.filter((record) => {
        const key = keyOf(record);
        return !written.has(key) && !isPending(record, key);
      })
    : [...deleted.values()];
  return { written: [...written.values()], removed };
}

/** The key of all changes of a record. */
export function recordKey(
  entity: SyncEntity,
  identity: Readonly<Record<string, SyncIdentityValue | undefined>>,
): string {
  return syncOpCoalesceKey({ entity, identity: SyncIdentity.fromValues(identity) });
}

/** The record as one document, the way the backend's lists have it. */
export function documentOf({ identity, data, updatedAt }: SyncChangeRecord): JsonObject {
  // A first sync has thousands, and spreading two objects into one takes ten times as long.
  return Object.assign({}, data, identity.values, { updated_at: updatedAt.toISOString() });
}

/** One that can't be read stays so: it must not keep the others from this device for ever. */
function readOrReport<Stored>(
  change: SyncChangeRecord,
  read: RecordForm<Stored>['read'],
): Stored | undefined {
  try {
    return read(change);
  } catch (error) {
    reportHandledError(error, { message: 'Failed to apply a sync change' });
    return undefined;
  }
}
