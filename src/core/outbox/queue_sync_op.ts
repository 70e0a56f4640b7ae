import { provider } from '../../platform/providers/providers.ts';
import { clockProvider } from '../environment/clock.ts';
import { readCachedDeviceId } from '../environment/device_id.ts';
import { reportHandledError } from '../reporting/report_handled_error.ts';
import { randomHexId } from './random_hex_id.ts';
import type { SyncOp } from './sync_op.ts';

/** Keeps a change until the backend has it. */
export type SyncOpEnqueuer = (op: SyncOp) => Promise<void>;

/** Without an outbox a change waits in its own row, whose sync state says so. */
export const syncOpEnqueuerProvider = provider<SyncOpEnqueuer>(() => async () => undefined);

/** A change as its writer knows it. */
export type SyncChange = Pick<SyncOp, 'entity' | 'action' | 'identity' | 'data'>;

/** The change is stored already, so a failure here is reported and not thrown. */
export type QueueSyncOp = (change: SyncChange) => Promise<void>;

export const queueSyncOpProvider = provider<QueueSyncOp>((ref) => async (change) => {
  const op: SyncOp = {
    opId: randomHexId(),
    ...change,
    createdAt: ref.read(clockProvider)(),
    deviceId: readCachedDeviceId(),
  };
  try {
    await ref.read(syncOpEnqueuerProvider)(op);
  } catch (error) {
    reportHandledError(error, { message: 'Failed to queue a sync op' });
  }
});
