/*
 * Turns a waiting change into an outbox row and back. Identity and data are stored as JSON text;
 * the coalesce key is written beside them, but computed anew from entity and identity when a row
 * is read here. A row that names no readable record gives undefined, while malformed JSON throws.
 */
import { readText } from '../../platform/database/row_readers.ts';
import type { SqlRow } from '../../platform/host/databases.ts';
import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';
import type { UserScope } from '../session/user_scope.ts';
import { readTime, timeText } from '../storage/time_columns.ts';
import { SyncEntity } from './sync_entity.ts';
import { SyncIdentity } from './sync_identity.ts';
import { SyncAction, type SyncOp, syncOpCoalesceKey } from './sync_op.ts';

/**
 * Writes `data` as it stands, so a password has to be hidden before; the store does that when it
 * builds the insertion.
 */
export function syncOpToRow(scope: UserScope, op: SyncOp): SqlRow {
  return {
    account_id: scope.accountId,
    profile_id: scope.profileId,
    coalesce_key: syncOpCoalesceKey(op),
    op_id: op.opId,
    entity: SyncEntity.textOf(op.entity),
    action: SyncAction.textOf(op.action),
    identity: JSON.stringify(op.identity.values),
    data: op.data ? JSON.stringify(op.data) : null,
    device_id: op.deviceId ?? null,
    created_at: timeText(op.createdAt),
  };
}

/** None for a kind that this version doesn't know. */
export function rowToSyncOp(row: SqlRow): SyncOp | undefined {
  const record = recordOf(row);
  if (!record) return undefined;
  return {
    ...record,
    opId: readText(row, 'op_id') ?? '',
    action: SyncAction.fromText(readText(row, 'action'), 'put'),
    createdAt: readTime(row, 'created_at') ?? new Date(0),
    data: readData(readText(row, 'data')),
    deviceId: readText(row, 'device_id'),
  };
}

/** The same for whatever names a record. */
export function coalesceKeyOf(row: SqlRow): string | undefined {
  const record = recordOf(row);
  return record && syncOpCoalesceKey(record);
}

function recordOf(row: SqlRow): Pick<SyncOp, 'entity' | 'identity'> | undefined {
  const entity = SyncEntity.fromText(readText(row, 'entity'));
  // A missing identity reads as one without values. A nested value, as in `{"a":{"b":1}}`, gives
  // undefined, and the row is passed over.
  const identity = SyncIdentity.fromJson(JSON.parse(readText(row, 'identity') ?? '{}'));
  return entity && identity && { entity, identity };
}

function readData(text: string | undefined): JsonObject | undefined {
  if (text === undefined) return undefined;
  const data: unknown = JSON.parse(text);
  // Throws for JSON such as `5`, which fails the read of the whole batch and not just of this row.
  if (!isJsonObject(data)) throw new TypeError('The data of a waiting change are no object.');
  return data;
}
