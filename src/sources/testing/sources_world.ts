import { mkdtemp, readFile, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createHost } from '../../../host/create_host.ts';
import { type SyncOpEnqueuer, syncOpEnqueuerProvider } from '../../account/sync/queue_sync_op.ts';
import type { SyncOp } from '../../account/sync/sync_op.ts';
import { hostProvider } from '../../app/environment/host_provider.ts';
import type { Host } from '../../platform/host/host.ts';
import {
  override,
  type Override,
  provider,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { clockProvider } from '../../app/environment/clock.ts';
import { SourcesRepository } from '../store/sources_repository.ts';
import { sourceStorageProvider } from '../store/source_storage.ts';

export interface SourcesWorld {
  readonly host: Host;
  readonly providers: ProviderContainer;
  /** What was handed on for the backend. */
  readonly queued: SyncOp[];
  /** A store of its own over the same device; `id` names its account. */
  repositoryOf(id?: string, options?: { offline?: boolean }): SourcesRepository;
  /** The preferences as they lie on disk. */
  preferencesText(): Promise<string>;
  end(): Promise<void>;
}

/** Sources over the files of a real host. */
export async function createSourcesWorld(
  overrides: readonly Override[] = [],
): Promise<SourcesWorld> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy-sources-'));
  const host = await createHost({ dataFolder: folder });
  const queued: SyncOp[] = [];
  const enqueue: SyncOpEnqueuer = async (op) => {
    queued.push(op);
  };
  const providers = new ProviderContainer({
    overrides: [
      override(
        hostProvider,
        provider<Host>(() => host),
      ),
      override(
        syncOpEnqueuerProvider,
        provider(() => enqueue),
      ),
      ...overrides,
    ],
  });
  return {
    host,
    providers,
    queued,
    repositoryOf: (id, { offline = false } = {}) =>
      new SourcesRepository({
        storage: providers.read(sourceStorageProvider),
        readAccountId: async () => id,
        clock: providers.read(clockProvider),
        enqueue: offline ? undefined : enqueue,
      }),
    preferencesText: () => readFile(join(folder, 'preferences.jsonl'), 'utf8'),
    async end() {
      await host.close();
      await rm(folder, { recursive: true });
    },
  };
}
