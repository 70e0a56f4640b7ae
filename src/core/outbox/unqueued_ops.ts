import type { SqlRow } from '../../platform/host/databases.ts';
import { isJsonObject } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import type { UserScope } from '../session/user_scope.ts';
import { type KeyValueStore, keyValueStoreProvider } from '../storage/key_value_store.ts';
import { type SyncOp, syncOpCoalesceKey } from './sync_op.ts';
import { rowToSyncOp, syncOpToRow } from './sync_op_row.ts';
import { type SyncQueueStore, syncQueueStoreProvider } from './sync_queue_store.ts';

const PREFIX = 'sync.unqueued.v1.';

/** Changes that found no room in the outbox although what they tell is stored: they wait among the preferences. */
export class UnqueuedOps {
  constructor(
    private readonly preferences: KeyValueStore,
    private readonly queue: SyncQueueStore,
  ) {}

  async keep(scope: UserScope, op: SyncOp): Promise<void> {
    // Those of sources hold passwords, and are found by the state of the source.
    if (op.entity === 'source') return;
    const key = prefixOf(scope) + syncOpCoalesceKey(op);
    const text = JSON.stringify(syncOpToRow(scope, op));
    await this.preferences.changeWhetherStoredOrNot([[key, text]]);
  }

  /** Queues them, unless the same was changed again since. */
  async queueAll(scope: UserScope): Promise<void> {
    const prefix = prefixOf(scope);
    const keys = [...(await this.preferences.storedKeys())].filter((key) => key.startsWith(prefix));
    for (const key of keys) {
      const op = readOp(await this.preferences.readStoredString(key));
      if (op) await this.queue.enqueueMissing(scope, [op]);
      await this.preferences.removeStoredKey(key);
    }
  }
}

export const unqueuedOpsProvider = provider(
  (ref) => new UnqueuedOps(ref.watch(keyValueStoreProvider), ref.watch(syncQueueStoreProvider)),
);

function prefixOf({ accountId, profileId }: UserScope): string {
  return `${PREFIX}${accountId}.${profileId}.`;
}

function readOp(text = ''): SyncOp | undefined {
  try {
    const row: unknown = JSON.parse(text);
    return isJsonObject(row) ? rowToSyncOp(row as SqlRow) : undefined;
  } catch {
    return undefined; // damaged: what it told is still stored
  }
}
