import type { JsonObject } from '../../platform/json/json_object.ts';
import { enumeration, type ValueOf } from '../enumeration/enumeration.ts';
import { SyncEntity } from './sync_entity.ts';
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

/** The same for all changes of one record: the last one is all that the backend needs. */
export function syncOpCoalesceKey({
  entity,
  identity,
}: Pick<SyncOp, 'entity' | 'identity'>): string {
  return `${SyncEntity.textOf(entity)}|${identity.key}`;
}
