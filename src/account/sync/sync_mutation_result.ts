import { enumeration, type ValueOf } from '../../core/enumeration/enumeration.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import {
  isJsonObject,
  type JsonObject,
  optionalText,
  optionalWholeNumber,
} from '../../platform/json/json_object.ts';

export const SyncOpStatus = enumeration('SyncOpStatus', ['applied', 'superseded', 'rejected']);
export type SyncOpStatus = ValueOf<typeof SyncOpStatus>;

/** What the backend did with a change of this device. */
export interface SyncMutationResult {
  readonly opId: string;
  readonly status: SyncOpStatus;
  readonly seq?: number;
  /** With `superseded`: what the backend keeps instead. */
  readonly data?: JsonObject;
  /** With `rejected`. */
  readonly reason?: string;
}

export const SyncMutationResult = {
  /** None for what this version doesn't know. */
  fromJson: (json: JsonObject): SyncMutationResult | undefined => {
    const status = SyncOpStatus.fromText(optionalText(json, 'status'));
    const opId = optionalText(json, 'op_id');
    const seq = optionalWholeNumber(json, 'seq');
    const reason = optionalText(json, 'reason');
    if (!status || opId === undefined) return undefined;
    return { opId, status, seq, data: isJsonObject(json.data) ? json.data : undefined, reason };
  },
};

/** A change that was sent, and what became of it. */
export interface AnsweredOp {
  readonly op: SyncOp;
  readonly result: SyncMutationResult;
}
