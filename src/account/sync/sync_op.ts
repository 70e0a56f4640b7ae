/*
 * The plain shape of one recorded change: an id, what it does to which record, and when, with
 * content and device left optional.
 */
import type { SyncAction, SyncEntity } from '../../app/enumerations/account.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import type { SyncIdentity } from './sync_identity.ts';

/** One change made on this device, for the backend. */
export interface SyncOp {
  readonly opId: string;
  readonly entity: SyncEntity;
  readonly action: SyncAction;
  readonly identity: SyncIdentity;
  readonly createdAt: Date;
  readonly data?: JsonObject;
  readonly deviceId?: string;
}
