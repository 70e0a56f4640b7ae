import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { createHost, type RunningHost } from '../host/create_host.ts';

export interface TemporaryHost {
  readonly host: RunningHost;
  readonly folder: string;
  readonly end: () => Promise<void>;
}

/** A real host over a data folder that is gone at the end. */
export async function startTemporaryHost(): Promise<TemporaryHost> {
  const folder = await mkdtemp(join(tmpdir(), 'orvy-host-'));
  const host = await createHost({ dataFolder: folder });
  return {
    host,
    folder,
    async end() {
      await host.close();
      // What nobody waited for, like the last channel, may still be written.
      await rm(folder, { recursive: true, maxRetries: 5 });
    },
  };
}
