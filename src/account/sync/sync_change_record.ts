import { SyncEntity } from '../../core/outbox/sync_entity.ts';
import { SyncIdentity } from '../../core/outbox/sync_identity.ts';
import { type SyncOp, syncOpCoalesceKey } from '../../core/outbox/sync_op.ts';
import {
  isJsonObject,
  type JsonObject,
  optionalNumber,
  optionalText,
  textMember,
} from '../../platform/json/json_object.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';
import type { SyncMutationResult } from './sync_mutation_result.ts';

/** A record as the backend has it now. */
export interface SyncChangeRecord {
  readonly kind: SyncEntity;
  readonly identity: SyncIdentity;
  readonly deleted: boolean;
  readonly updatedAt: Date;
  readonly data?: JsonObject;
  /** The device that made the change. */
  readonly originDevice?: string;
}

export const SyncChangeRecord = {
  /** None for what this version doesn't know. */
  fromJson: (json: JsonObject): SyncChangeRecord | undefined => {
    const kind = SyncEntity.fromText(optionalText(json, 'kind'));
    const identity = SyncIdentity.fromJson(json.identity);
    const updatedAt = parseIsoTime(textMember(json, 'updated_at', ''));
    const originDevice = optionalText(json, 'origin_device');
    // Of no use here, but a wrong one tells that this is another document.
    optionalNumber(json, 'seq');
    if (!kind || !identity) return undefined;
    return {
      kind,
      identity,
      deleted: json.deleted === true,
      updatedAt: updatedAt ?? new Date(0),
      data: isJsonObject(json.data) ? json.data : undefined,
      originDevice,
    };
  },

  /** What the backend knows better than the change it was sent; without data the record is gone. */
  fromSupersededResult(op: SyncOp, { data }: SyncMutationResult, now: Date): SyncChangeRecord {
    const updatedAt = typeof data?.updated_at === 'string' && parseIsoTime(data.updated_at);
    return {
      kind: op.entity,
      identity: op.identity,
      deleted: data === undefined,
      updatedAt: updatedAt || now,
      data,
    };
  },

  /** The same as that of a change made here, while it waits. */
  keyOf: ({ kind, identity }: Pick<SyncChangeRecord, 'kind' | 'identity'>): string =>
    syncOpCoalesceKey({ entity: kind, identity }),
};
