import { requeueFlagKey } from '../../core/outbox/requeue_flag.ts';
import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { unqueuedOpsProvider } from '../../core/outbox/unqueued_ops.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { queueUnsentOps } from './queue_unsent_ops.ts';

/**
 * Queues what stands in a profile's rows and never found its way into the outbox: earlier versions had
 * none, and a damaged one is begun anew. Once it has come to its end it does nothing more. It never fails.
 */
export type RequeueLegacyWrites = (scope: UserScope) => Promise<void>;

export const requeueLegacyWritesProvider = provider<RequeueLegacyWrites>((ref) => async (scope) => {
  try {
    await requeue(ref, scope);
  } catch (error) {
    reportHandledError(error, { message: 'Failed to requeue writes left unsent by 1.3.0' });
  }
});

async function requeue(providers: Reader, scope: UserScope): Promise<void> {
  const preferences = providers.read(keyValueStoreProvider);
  const flag = requeueFlagKey(scope);
  // Only its opening shows that the outbox is damaged, and that takes the flag back.
  await providers.read(syncQueueStoreProvider).loadCursor(scope);
  await providers.read(unqueuedOpsProvider).queueAll(scope);
  if ((await preferences.readStoredBool(flag)) === true) return;
  await queueUnsentOps(providers, scope);
  await preferences.writeStoredBool(flag, true);
}
