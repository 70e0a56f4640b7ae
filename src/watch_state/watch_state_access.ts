/*
 * Bundles the database, the user scope reader, the outbox operation and the clock, so that a
 * repository can depend on one provider instead of four. Each part is taken with `ref.watch`,
 * which ties the bundle to the providers it came from.
 */
import { type Clock, clockProvider } from '../core/environment/clock.ts';
import { type QueueSyncOp, queueSyncOpProvider } from '../core/outbox/queue_sync_op.ts';
import { type ReadUserScope, userScopeReaderProvider } from '../core/session/user_scope.ts';
import type { SharedDatabase } from '../core/storage/shared_database.ts';
import { provider } from '../platform/providers/providers.ts';
import { watchStateDatabaseProvider } from './watch_state_database.ts';

/** What each repository of the watch state works with. */
export interface WatchStateAccess {
  readonly database: SharedDatabase;
  readonly readScope: ReadUserScope;
  readonly queueSyncOp: QueueSyncOp;
  readonly clock: Clock;
}

export const watchStateAccessProvider = provider<WatchStateAccess>((ref) => ({
  database: ref.watch(watchStateDatabaseProvider),
  readScope: ref.watch(userScopeReaderProvider),
  queueSyncOp: ref.watch(queueSyncOpProvider),
  clock: ref.watch(clockProvider),
}));
