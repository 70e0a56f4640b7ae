import { createHost, type RunningHost } from '../../../host/create_host.ts';
import type { BackendPartner } from '../../../test/world/backend/backend.ts';
import { connections } from '../../app/connections.ts';
import { bootStateProvider } from '../../app/root/boot/boot_state_provider.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import type { AppSurface } from '../../core/environment/app_surface.ts';
import { hostProvider } from '../../core/environment/host_provider.ts';
import { FakeTime } from '../../core/environment/testing/fake_time.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import {
  type Override,
  overrideValue,
  ProviderContainer,
} from '../../platform/providers/providers.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { readAccountUser } from '../auth/account_user.ts';
import { onboardingProgressProvider } from '../onboarding/onboarding_progress_notifier.ts';
import { backgroundSyncProvider } from '../sync/background_sync.ts';

// Loaded late by the app, which would count as time of the test.
await Promise.all([
  import('../auth/adopt_account_sources.ts'),
  import('../maintenance/purge_account_local_data.ts'),
]);

export interface AppCoreOptions {
  readonly dataFolder: string;
  readonly backend: BackendPartner;
  readonly surface?: AppSurface;
  readonly overrides?: readonly Override[];
}

/** An app without a window, in a time that the test drives. All that decides what it shows is running. */
export class AppCore {
  private constructor(
    readonly host: RunningHost,
    readonly providers: ProviderContainer,
    readonly time: FakeTime,
  ) {}

  static async start(options: AppCoreOptions): Promise<AppCore> {
    // The tokens of a test don't belong in the key ring of whoever runs it.
    process.env['DBUS_SESSION_BUS_ADDRESS'] = 'unix:path=/nowhere';
    const { backend, overrides = [], ...device } = options;
    const host = await createHost({ ...device, backend: backend.url });
    const time = new FakeTime(new Date().toISOString());
    const providers = new ProviderContainer({
      overrides: [
        ...connections,
        ...time.overrides,
        overrideValue(hostProvider, host),
        ...overrides,
      ],
    });
    return new AppCore(host, providers, time);
  }

  /** The app of somebody who is through with the first steps and signed in on this device. */
  static async startSignedIn(options: AppCoreOptions): Promise<AppCore> {
    const core = await AppCore.start(options);
    const { providers } = core;
    const client = providers.read(apiClientProvider);
    await client.setTokens(client.parseTokens({ ...options.backend.sessions.start() }));
    await providers.read(appSettingsProvider.notifier).save({ legalAccepted: true });
    await providers.read(onboardingProgressProvider.notifier).completeOnboarding('signIn');
    core.open();
    return core;
  }

  /** What a sign-in does once the backend has let Anna in. */
  async signIn({ sessions, account }: BackendPartner): Promise<void> {
    const client = this.providers.read(apiClientProvider);
    const tokens = client.parseTokens({ ...sessions.start() });
    await client.setTokens(tokens);
    const user = readAccountUser({ ...account.user });
    await this.providers
      .read(accountSessionProvider.notifier)
      .adoptSession({ user, tokens, offline: false, restoredFromDevice: false });
  }

  /** Begins what the app does by itself as soon as its window is there. */
  open(): void {
    this.providers.listen(bootStateProvider(true), () => undefined);
    this.providers.listen(backgroundSyncProvider, () => undefined);
  }

  /** Ends at once, whatever it is doing: the data folder is as a crash would leave it. */
  async stop(): Promise<void> {
    this.providers.dispose();
    await this.host.close();
  }
}
