import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';

export interface SelectOptions {
  /** Of a protected profile. */
  readonly pin?: string;
  readonly signal?: AbortSignal;
}

/** What the backend does for the profiles of an account. */
export class ProfilesApi {
  constructor(private readonly client: ApiClient) {}

  /** From then on the backend takes this device's requests for that profile. Answers its data. */
  selectProfile(profileId: string, { pin, signal }: SelectOptions = {}): Promise<JsonObject> {
    return this.client.postJson(
      `/v1/me/profiles/${encodeURIComponent(profileId)}/select`,
      { pin: pin?.trim() || null },
      { authenticated: true, signal },
    );
  }
}

export const profilesApiProvider = provider((ref) => new ProfilesApi(ref.watch(apiClientProvider)));
