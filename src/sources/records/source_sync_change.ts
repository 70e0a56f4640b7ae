import type { SyncChange } from '../../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../../core/outbox/sync_identity.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { sameValue } from '../../platform/providers/providers.ts';
import { SourceField } from './source_field.ts';
import { SourceKind } from './source_kind.ts';
import { SourceRecord } from './source_record.ts';

/**
 * A source as the backend keeps it for all devices of the account: how it is reached, no findings. None
 * for one whose password this device has lost: other devices have a better copy.
 */
export function sourcePut(
  record: SourceRecord,
  changedFields = SourceRecord.unsentFields(record),
): SyncChange | undefined {
  if (hasLostPassword(record)) return undefined;
  const shared = sharedData(record);
  const changed = changedFields?.map((field) => SourceField.textOf(field));
  const data = changed ? { ...shared, changed_fields: changed } : shared;
  return { entity: 'source', action: 'put', identity: identityOf(record.id), data };
}

/** The record while that change of it is on its way. */
export function whileSent(record: SourceRecord, { opId, data = {} }: SyncOp): SourceRecord {
  if (record.syncState !== 'pendingUpsert' || record.sent?.opId === opId) return record;
  const shared = sharedData(record);
  const fields = changedFieldsOf(data).filter((field) => {
    const name = SourceField.textOf(field);
    // Else it was changed again before this one left.
    return sameValue(shared[name], data[name]);
  });
  return { ...record, sent: { opId, fields } };
}

/** What is sent of a change that waited: others may have changed the rest of the source since. */
export function sourceDataToSend(data: JsonObject, stored: SourceRecord | undefined): JsonObject {
  const { changed_fields: _, ...own } = data;
  if (!stored || hasLostPassword(stored)) return own;
  const unsent = stored.syncState === 'synced' ? [] : (stored.changedFields ?? SourceField.values);
  const kept = new Set([...changedFieldsOf(data), ...unsent].map((one) => SourceField.textOf(one)));
  const news = Object.entries(sharedData(stored)).filter(([name]) => !kept.has(name));
  return { ...own, ...Object.fromEntries(news) };
}

export function sourceDelete(id: string): SyncChange {
  return { entity: 'source', action: 'delete', identity: identityOf(id) };
}

export function hasLostPassword({ type, configValues }: SourceRecord): boolean {
  return type === SourceKind.xtream && !configValues.password;
}

/** All of it where an earlier version queued the change. */
function changedFieldsOf({ changed_fields: changed }: JsonObject): readonly SourceField[] {
  if (!Array.isArray(changed)) return SourceField.values;
  return SourceField.values.filter((field) => changed.includes(SourceField.textOf(field)));
}

function sharedData(record: SourceRecord): JsonObject {
  const fields = SourceField.values.map((field) => [
    SourceField.textOf(field),
    record[field] ?? null,
  ]);
  return Object.fromEntries(fields) as JsonObject;
}

function identityOf(id: string): SyncIdentity {
  return SyncIdentity.fromValues({ source_id: id });
}
