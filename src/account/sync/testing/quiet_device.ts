/*
 * Builds an app over a real host with a fixed session and a chosen profile, and leaves out
 * background sync, so that a test decides when something is sent or fetched. `start` puts the
 * tokens and the profile in place before it gives the device out, so `sync` can be called right
 * away. Whoever starts a device has to stop it.
 */
import { createHost, type RunningHost } from '../../../../host/create_host.ts';
import type { BackendPartner } from '../../../../test/world/backend/backend.ts';
import { apiClientProvider } from '../../../core/backend/api_client_provider.ts';
import { hostProvider } from '../../../core/environment/host_provider.ts';
import { signedInSessionProvider } from '../../../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { sessionOf } from '../../../core/session/testing/session_of.ts';
import {
  AsyncValue,
  overrideValue,
  ProviderContainer,
} from '../../../platform/providers/providers.ts';
import { syncEngineRunProvider } from '../sync_runner.ts';

/** Anna's, with nothing running on it but what a test calls. It syncs when it is told to. */
export class QuietDevice {
  private constructor(
    private readonly host: RunningHost,
    readonly app: ProviderContainer,
  ) {}

  /** A folder that was used before is that of a device which starts again. */
  static async start(dataFolder: string, backend: BackendPartner): Promise<QuietDevice> {
    const host = await createHost({ dataFolder, backend: backend.url });
    const app = new ProviderContainer({
      overrides: [
        overrideValue(hostProvider, host),
        overrideValue(signedInSessionProvider, AsyncValue.data(sessionOf('user-1'))),
      ],
    });
    const client = app.read(apiClientProvider);
    await client.setTokens(client.parseTokens({ ...backend.sessions.start() }));
    const device = new QuietDevice(host, app);
    device.useProfile('anna');
    return device;
  }

  /**
   * With `undefined` no profile is selected.
   */
  useProfile(id: string | undefined): void {
    this.app.read(selectedProfileIdProvider.notifier).select(id);
  }

  sync(): Promise<void> {
    // The provider holds a function, and each call of it is one forced run whose end the test can
    // await.
    return this.app.read(syncEngineRunProvider)({ force: true });
  }

  async stop(): Promise<void> {
    // The providers go first, as they were built on the host and would otherwise outlive it.
    this.app.dispose();
    await this.host.close();
  }
}
