import { vi } from 'vitest';
import { createHost, type RunningHost } from '../../../../host/create_host.ts';
import { temporaryFolder } from '../../../../test/temporary_folder.ts';
import { type BackendPartner, startBackend } from '../../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../../test/world/stand_in_server.ts';
import { apiClientProvider } from '../../../core/backend/api_client_provider.ts';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { FakeTime } from '../../../core/environment/testing/fake_time.ts';
import { signedInSessionProvider } from '../../../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { sessionOf } from '../../../core/session/testing/session_of.ts';
import {
  AsyncValue,
  overrideValue,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import { backgroundSyncProvider } from '../background_sync.ts';
import { syncEngineProvider } from '../sync_engine_provider.ts';

/** The core of the app on a device of Anna's, without a window. */
export interface SyncDevice {
  readonly app: ProviderContainer;
  readonly host: RunningHost;
  readonly folder: string;
  readonly time: FakeTime;
  /** Opens a profile without asking the backend. */
  openProfile(profileId: string): void;
  sync(): Promise<void>;
  close(): Promise<void>;
}

export interface SyncWorld {
  readonly backend: BackendPartner;
  /** On a data folder of its own, unless one is given. */
  startDevice(folder?: string): Promise<SyncDevice>;
  end(): Promise<void>;
}

/** A backend on loopback and real hosts. Time passes only when a test says so. */
export async function createSyncWorld(): Promise<SyncWorld> {
  // The tokens of a test don't belong in the key ring of whoever runs it.
  vi.stubEnv('DBUS_SESSION_BUS_ADDRESS', 'unix:path=/nowhere');
  const backend = startBackend(await StandInServer.start());
  const devices: SyncDevice[] = [];
  return {
    backend,
    async startDevice(folder) {
      const device = await startDevice(backend, folder ?? (await temporaryFolder()));
      devices.push(device);
      return device;
    },
    async end() {
      for (const device of devices) await device.close();
      await backend.server.close();
      vi.unstubAllEnvs();
    },
  };
}

async function startDevice(backend: BackendPartner, folder: string): Promise<SyncDevice> {
  const host = await createHost({ dataFolder: folder, backend: backend.url });
  const time = new FakeTime(new Date().toISOString());
  const session = sessionOf(backend.account.user.id);
  const app = new ProviderContainer({
    overrides: [
      ...time.overrides,
      overrideValue(hostProvider, host),
      overrideValue(signedInSessionProvider, AsyncValue.data(session)),
    ],
  });
  const client = app.read(apiClientProvider);
  await client.setTokens(client.parseTokens({ ...backend.sessions.start() }));
  app.read(backgroundSyncProvider);
  const openProfile = (id: string) => app.read(selectedProfileIdProvider.notifier).select(id);
  openProfile('anna');
  return {
    app,
    host,
    folder,
    time,
    openProfile,
    sync: () => app.read(syncEngineProvider).run({ force: true }),
    async close() {
      app.dispose();
      await host.close();
    },
  };
}
