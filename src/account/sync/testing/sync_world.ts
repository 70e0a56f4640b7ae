/*
 * Gives a test one backend and as many signed-in devices as it asks for. Each device is a whole
 * app over its own folder, handed out once its account has loaded, its profile is open and its
 * startup sync has settled. All devices talk to the same backend, so what one sends another can
 * fetch. `end` takes down all that was started.
 */
import { expect, vi } from 'vitest';
import { temporaryFolder } from '../../../../test/temporary_folder.ts';
import { type BackendPartner, startBackend } from '../../../../test/world/backend/backend.ts';
import { StandInServer } from '../../../../test/world/stand_in_server.ts';
import { accountBootstrapProvider } from '../../auth/account_bootstrap.ts';
import { profileSessionProvider } from '../../profiles/profile_session.ts';
import { AppCore } from '../../testing/app_core.ts';
import { startupProfileSyncProvider } from '../startup_profile_sync.ts';
import { syncEngineRunProvider } from '../sync_runner.ts';

export interface SyncWorld {
  readonly backend: BackendPartner;
  /** Anna signs in and opens her own profile. A folder is that of a device which was stopped. */
  startDevice(folder?: string): Promise<SyncDevice>;
  end(): Promise<void>;
}

export class SyncDevice {
  constructor(
    readonly core: AppCore,
    readonly folder: string,
  ) {}

  get app(): AppCore['providers'] {
    return this.core.providers;
  }

  openProfile(profileId: string): Promise<void> {
    return this.app.read(profileSessionProvider.notifier).select(profileId);
  }

  /**
   * A startup sync that failed but left the profile usable counts too: it has settled, and waiting
   * for 'ready' alone would run into the timeout.
   */
  get isUpToDate(): boolean {
    const { status } = this.app.read(startupProfileSyncProvider);
    return status === 'ready' || status === 'failedUsable';
  }

  sync(): Promise<void> {
    return this.app.read(syncEngineRunProvider)({ force: true });
  }
}

/** Devices of one account. */
export async function createSyncWorld(): Promise<SyncWorld> {
  const backend = startBackend(await StandInServer.start());
  const devices: SyncDevice[] = [];
  return {
    backend,
    async startDevice(used) {
      const folder = used ?? (await temporaryFolder());
      const core = await AppCore.startSignedIn({ dataFolder: folder, backend });
      const device = new SyncDevice(core, folder);
      // Noted before the first wait that could fail, so that `end` also stops a device that never
      // got as far as its profile.
      devices.push(device);
      await core.providers.read(accountBootstrapProvider.future);
      await device.openProfile('anna');
      // What it still takes over could undo what a test stores.
      await vi.waitFor(() => expect(device.isUpToDate).toBe(true));
      return device;
    },
    async end() {
      // Devices stop one after the other, and the server closes last, so that no running app loses
      // its backend.
      for (const { core } of devices) await core.stop();
      await backend.server.close();
    },
  };
}
