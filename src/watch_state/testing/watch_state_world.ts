import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createDatabases } from '../../../host/databases/databases.ts';
import { createFiles } from '../../../host/files/files.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { type SyncOpEnqueuer, syncOpEnqueuerProvider } from '../../core/outbox/queue_sync_op.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import { type UserScope, userScopeReaderProvider } from '../../core/session/user_scope.ts';
import type { Database } from '../../platform/database/database.ts';
import type { HostDatabases } from '../../platform/host/databases.ts';
import type { Host } from '../../platform/host/host.ts';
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
  const support = await mkdtemp(join(tmpdir(), 'orvy-watch-state-'));
  const databases = await createDatabases();
  const files = await createFiles({ support, temporary: support });
  const queued: SyncOp[] = [];
  const enqueue: SyncOpEnqueuer = async (op) => {
    queued.push(op);
  };
  const providers = new ProviderContainer({
    overrides: [
      overrideValue(hostProvider, { databases, files } as Partial<Host> as Host),
      overrideValue(clockProvider, () => world.now),
      overrideValue(userScopeReaderProvider, async () => world.user),
      overrideValue(syncOpEnqueuerProvider, enqueue),
    ],
  });
  const world: WatchStateWorld = {
    providers,
    databases,
    path: join(support, WATCH_STATE_FILE),
    queued,
    now: new Date('2026-12-24T20:00:00Z'),
    user: { accountId: 'anna', profileId: 'kids' },
    database: () => providers.read(watchStateDatabaseProvider).open(),
    async end() {
      providers.dispose();
      await databases.close();
      await rm(support, { recursive: true });
    },
  };
  return world;
}
