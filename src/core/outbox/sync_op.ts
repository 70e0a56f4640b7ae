import type { JsonObject } from '../../platform/json/json_object.ts';
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';
import type { SyncEntity } from './sync_entity.ts';
import type { SyncIdentity } from './sync_identity.ts';

export const SyncAction = enumeration('SyncAction', ['put', 'delete']);
export type SyncAction = ValueOf<typeof SyncAction>;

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
