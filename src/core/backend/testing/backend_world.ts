/*
 * Sets up for tests a running host with its own temporary data folder and a backend for it to talk
 * to. `signIn` gives a client a session that this backend has started; `end` must be called once
 * the test is over, as it closes both and removes the folder.
 */
import { mkdtemp, rm } from 'node:fs/promises';
import { tmpdir } from 'node:os';
import { join } from 'node:path';
import { vi } from 'vitest';
import { createHost, type RunningHost } from '../../../../host/create_host.ts';
import { type BackendPartner, startBackend } from '../../../../test/world/backend/backend.ts';
import { updateKeys } from '../../../../test/world/backend/updates.ts';
import { StandInServer } from '../../../../test/world/stand_in_server.ts';
import type { ApiClient } from '../api_client.ts';

export interface BackendWorld {
  readonly backend: BackendPartner;
  readonly host: RunningHost;
  signIn(client: ApiClient): Promise<void>;
  end(): Promise<void>;
}

/** A real host, and on loopback the backend that it names. */
export async function createBackendWorld(): Promise<BackendWorld> {
  // The tokens of a test don't belong in the key ring of whoever runs it.
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere');
  const folder = await mkdtemp(join(tmpdir(), 'orvy-backend-'));
  const backend = startBackend(await StandInServer.start());
  // The backend must be up first, since the host is given its address.
  const host = await createHost({ dataFolder: folder, backend: backend.url, updateKeys });
  return {
    backend,
    host,
    signIn: (client) => client.setTokens(client.parseTokens({ ...backend.sessions.start() })),
    async end() {
      vi.unstubAllEnvs();
      // The host goes first and the folder last, so nothing is removed while the host still uses
      // it.
      await host.close();
      await backend.server.close();
      await rm(folder, { recursive: true, force: true });
    },
  };
}
