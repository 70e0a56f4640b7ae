import { syncTriggerProvider } from '../core/outbox/queue_sync_op.ts';
import { syncQueueStoreProvider } from '../core/outbox/sync_queue_store.ts';
import { shareSavedDatabase } from '../core/storage/saved_database.ts';
import { provider } from '../platform/providers/providers.ts';
import { ensureWatchStateSchema } from './ensure_watch_state_schema.ts';

export const WATCH_STATE_FILE = 'orvy_sync.db';

/** What people watched, like and pinned. Its repositories share this one handle. */
export const watchStateDatabaseProvider = provider((ref) =>
  shareSavedDatabase(ref, {
    fileName: WATCH_STATE_FILE,
    version: 7,
    ensureSchema: ensureWatchStateSchema,
    async onBegin() {
      // Or what a lost file held would never come back: the backend sends each change once.
      await ref.read(syncQueueStoreProvider).clearAllCursors();
      ref.read(syncTriggerProvider).send();
    },
  }),
);
