import { provider } from '../../platform/providers/providers.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';
import { clockProvider } from '../environment/clock.ts';
import { readCachedDeviceId } from '../environment/device_id.ts';
import { reportHandledError } from '../reporting/report_handled_error.ts';
import { type UserScope, userScopeReaderProvider } from '../session/user_scope.ts';
import { randomHexId } from './random_hex_id.ts';
import type { SyncOp } from './sync_op.ts';
import { syncQueueStoreProvider } from './sync_queue_store.ts';
import { unqueuedOpsProvider } from './unqueued_ops.ts';

/**
 * Keeps a change until the backend has it; those of a guest are nobody's business. `scope` tells whose
 * change it is: another profile may have come into use since it was made. A failure is reported and not
 * thrown, since the change itself is stored already.
 */
export type SyncOpEnqueuer = (op: SyncOp, scope?: UserScope) => Promise<void>;

/** Tells that a change waits for the backend. */
export const syncTriggerProvider = provider(() => new Broadcast());

export const syncOpEnqueuerProvider = provider<SyncOpEnqueuer>((ref) => async (op, scope) => {
  let owner = scope;
  try {
    owner ??= await ref.read(userScopeReaderProvider)();
    if (!owner?.accountId) return;
    await ref.read(syncQueueStoreProvider).enqueue(owner, op);
  } catch (error) {
    reportHandledError(error, { message: 'Failed to queue a sync op' });
    if (owner) await ref.read(unqueuedOpsProvider).keep(owner, op);
    return;
  }
  ref.read(syncTriggerProvider).send();
});

/** A change as its writer knows it. */
export type SyncChange = Pick<SyncOp, 'entity' | 'action' | 'identity' | 'data'>;

export type QueueSyncOp = (change: SyncChange, scope?: UserScope) => Promise<void>;

export const queueSyncOpProvider = provider<QueueSyncOp>(
  (ref) => (change, scope) =>
    ref.read(syncOpEnqueuerProvider)(syncOpOf(change, ref.read(clockProvider)()), scope),
);

export function syncOpOf(change: SyncChange, createdAt: Date): SyncOp {
  return { opId: randomHexId(), ...change, createdAt, deviceId: readCachedDeviceId() };
}
