/*
 * Sets up the watch state for tests on a temporary host, with the clock, the user and the sync
 * queue replaced. The clock and the user are read from the returned world at each call, so a test
 * moves time or changes the user by assigning to it. Operations meant for the backend collect in a
 * list, and end releases everything.
 */
import { join } from 'node:path';
import { startTemporaryHost } from '../../../test/temporary_host.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { type SyncOpEnqueuer, syncOpEnqueuerProvider } from '../../core/outbox/queue_sync_op.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import { type UserScope, userScopeReaderProvider } from '../../core/session/user_scope.ts';
import type { Database } from '../../platform/database/database.ts';
import type { HostDatabases } from '../../platform/host/databases.ts';
import { overrideValue, ProviderContainer } from '../../platform/providers/providers.ts';
import { WATCH_STATE_FILE, watchStateDatabaseProvider } from '../watch_state_database.ts';

export interface WatchStateWorld {
  readonly providers: ProviderContainer;
  readonly databases: HostDatabases;
  readonly path: string;
  /** What was handed on for the backend. */
  readonly queued: SyncOp[];
  now: Date;
  user: UserScope | undefined;
  database(): Promise<Database>;
  end(): Promise<void>;
}

/** The watch state over real files. */
export async function createWatchStateWorld(): Promise<WatchStateWorld> {
  const { host, folder, end } = await startTemporaryHost();
  const queued: SyncOp[] = [];
  const enqueue: SyncOpEnqueuer = async (op) => {
    queued.push(op);
  };
  // The functions below mention world before it is declared. That works because they read it only
  // when called, so nothing may ask for the clock or the user until world is assigned.
  const providers = new ProviderContainer({
    overrides: [
      overrideValue(hostProvider, host),
      overrideValue(clockProvider, () => world.now),
      overrideValue(userScopeReaderProvider, async () => world.user),
      overrideValue(syncOpEnqueuerProvider, enqueue),
    ],
  });
  const world: WatchStateWorld = {
    providers,
    databases: host.databases,
    path: join(folder, 'support', WATCH_STATE_FILE),
    queued,
    now: new Date('2026-12-24T20:00:00Z'),
    user: { accountId: 'anna', profileId: 'kids' },
    database: () => providers.read(watchStateDatabaseProvider).open(),
    // The inner call reaches the end of the temporary host, since a method's own name is not in
    // scope in its body. The providers are disposed of first, while the host they use still
    // exists.
    async end() {
      providers.dispose();
      await end();
    },
  };
  return world;
}
