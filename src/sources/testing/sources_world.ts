/*
 * Builds the surroundings for tests of sources: a temporary host with real files, a provider
 * container over it, and a list that catches what would go to the backend. The container and the
 * repositories made here share the same enqueuer, so `queued` shows the operations of both in the
 * order they came. The test that creates a world must call `end`, which comes straight from the
 * temporary host.
 */
import { readFile } from 'node:fs/promises';
import { join } from 'node:path';
import { startTemporaryHost } from '../../../test/temporary_host.ts';
import { clockProvider } from '../../core/environment/clock.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { type SyncOpEnqueuer, syncOpEnqueuerProvider } from '../../core/outbox/queue_sync_op.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import type { Host } from '../../platform/host/host.ts';
import {
  type Override,
  overrideValue,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { sourceStorageProvider } from '../store/source_storage.ts';
import { SourcesRepository } from '../store/sources_repository.ts';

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
  const { host, folder, end } = await startTemporaryHost();
  const queued: SyncOp[] = [];
  // `void` drops the new length that `push` returns, so the promise resolves to nothing.
  const enqueue: SyncOpEnqueuer = async (op) => void queued.push(op);
  const providers = new ProviderContainer({
    overrides: [
      overrideValue(hostProvider, host),
      overrideValue(syncOpEnqueuerProvider, enqueue),
      ...overrides,
    ],
  });
  return {
    host,
    providers,
    queued,
    // Each call builds a new repository, while the storage comes from the one container; two of
    // them can thus play two accounts on one device. An offline one gets no enqueuer at all.
    repositoryOf: (id, { offline = false } = {}) =>
      new SourcesRepository({
        storage: providers.read(sourceStorageProvider),
        readAccountId: async () => id,
        clock: providers.read(clockProvider),
        enqueue: offline ? undefined : enqueue,
      }),
    // Read anew at each call, so a test sees what has been written by then; it rejects while there
    // is no such file.
    preferencesText: () => readFile(join(folder, 'preferences.jsonl'), 'utf8'),
    end,
  };
}
