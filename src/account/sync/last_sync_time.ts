import { syncQueueStoreProvider } from '../../core/outbox/sync_queue_store.ts';
import { userScopeReaderProvider, watchUser } from '../../core/session/user_scope.ts';
import { asyncProvider } from '../../platform/providers/providers.ts';

/** When this device last read what changed for the profile in use; none if it never did. */
export const lastSyncTimeProvider = asyncProvider<Date | undefined>(async (ref) => {
  watchUser(ref);
  const queue = ref.watch(syncQueueStoreProvider);
  const scope = await ref.read(userScopeReaderProvider)();
  return scope && queue.lastSyncTime(scope);
});
