import type { SyncChange } from '../../core/outbox/queue_sync_op.ts';
import { SyncIdentity } from '../../core/outbox/sync_identity.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { SourceField } from './source_field.ts';
import { SourceKind } from './source_kind.ts';
import type { SourceRecord } from './source_record.ts';

/**
 * A source as the backend keeps it for all devices of the account: how it is reached, no findings. None
 * for one whose password this device has lost: other devices have a better copy.
 */
export function sourcePut(record: SourceRecord): SyncChange | undefined {
  const shared = sharedData(record);
  if (!shared) return undefined;
  const changed = record.changedFields?.map((field) => SourceField.textOf(field));
  const data = changed ? { ...shared, changed_fields: changed } : shared;
  return { entity: 'source', action: 'put', identity: identityOf(record.id), data };
}

/** What is sent of a change that waited: it may be older than what this device knows by now. */
export function sourceDataToSend(
  { changed_fields: changed, ...data }: JsonObject,
  stored: SourceRecord | undefined,
): JsonObject {
  const known = stored && sharedData(stored);
  if (!known) return data;
  if (stored.syncState !== 'synced') return known;
  // The account left this device and came back: only what was changed is not in the record.
  const own = Object.entries(data).filter(
    ([name]) => !Array.isArray(changed) || changed.includes(name),
  );
  return { ...known, ...Object.fromEntries(own) };
}

export function sourceDelete(id: string): SyncChange {
  return { entity: 'source', action: 'delete', identity: identityOf(id) };
}

function sharedData(record: SourceRecord): JsonObject | undefined {
  if (record.type === SourceKind.xtream && !record.configValues.password) return undefined;
  const fields = SourceField.values.map((field) => [
    SourceField.textOf(field),
    record[field] ?? null,
  ]);
  return Object.fromEntries(fields) as JsonObject;
}

function identityOf(id: string): SyncIdentity {
  return SyncIdentity.fromValues({ source_id: id });
}
