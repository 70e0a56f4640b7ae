import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { isJsonObject } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { type AccountDevice, parseAccountDevice } from './account_device.ts';

/** What the backend keeps in step between the devices of an account. */
export class SyncApi {
  constructor(private readonly client: ApiClient) {}

  async devices(): Promise<readonly AccountDevice[]> {
    const { devices } = await this.client.getJson('/v1/sync/devices', { authenticated: true });
    if (!Array.isArray(devices ?? [])) throw new TypeError('The member "devices" is not a list.');
    return ((devices ?? []) as unknown[])
      .filter(isJsonObject)
      .map(parseAccountDevice)
      .filter((device) => device !== undefined);
  }
}

export const syncApiProvider = provider((ref) => new SyncApi(ref.watch(apiClientProvider)));
