import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { provider } from '../../platform/providers/providers.ts';
import { type OfflineAccountCache, offlineAccountCacheProvider } from './offline_account_cache.ts';
import { type AccountBootstrap, readAccountBootstrap } from './read_account_bootstrap.ts';

const ONE_DEVICE = 'limit_playback_to_one_device_at_a_time';

/** The account's own data, and the copy of them that this device keeps. */
export class AccountApi {
  private lastRequest = 0;
  private lastAnswered = 0;

  constructor(
    private readonly client: ApiClient,
    private readonly cache: OfflineAccountCache,
  ) {}

  async fetchBootstrap(): Promise<AccountBootstrap> {
    const request = ++this.lastRequest;
    const answer = await this.client.getJson('/v1/me/bootstrap', { authenticated: true });
    // It is older than what is known here: a source that was deleted since would come back.
    if (request < this.lastAnswered) return this.fetchBootstrap();
    this.lastAnswered = request;
    const bootstrap = readAccountBootstrap(answer);
    // Whoever signed out meanwhile leaves nothing here.
    if ((await this.cache.readUser())?.id === bootstrap.user.id) {
      await this.cache.writeBootstrap(answer);
    }
    return bootstrap;
  }

  /** Whether the account may play on several devices at once. */
  async limitToOneDevice(isLimited: boolean): Promise<void> {
    await this.client.patchJson('/v1/me/settings', { [ONE_DEVICE]: isLimited });
  }

  /** None when there is no copy of this user that can be read. */
  async readCachedBootstrap(userId: string): Promise<AccountBootstrap | undefined> {
    const copy = await this.cache.readBootstrap(userId);
    if (!copy) return undefined;
    try {
      const bootstrap = readAccountBootstrap(copy);
      return bootstrap.user.id === userId ? bootstrap : undefined;
    } catch (error) {
      console.warn('[Orvy][session] offline bootstrap unreadable:', error);
      return undefined;
    }
  }
}

export const accountApiProvider = provider(
  (ref) => new AccountApi(ref.watch(apiClientProvider), ref.watch(offlineAccountCacheProvider)),
);

export function isLimitedToOneDevice({ accountSettings }: AccountBootstrap): boolean {
  return accountSettings[ONE_DEVICE] === true;
}
