/*
 * Sends the complete profile settings to the backend in one PATCH request and hands back what it
 * answers.
 */
import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { provider } from '../../platform/providers/providers.ts';
import { type ProfileSettings, RemoteProfileSettings } from './remote_profile_settings.ts';

/** The backend's copy of the active profile's settings. */
export class RemoteSettingsApi {
  constructor(private readonly client: ApiClient) {}

  async patchProfileSettings(
    settings: ProfileSettings,
    signal?: AbortSignal,
  ): Promise<RemoteProfileSettings> {
    const body = RemoteProfileSettings.toJson(settings);
    const answer = await this.client.patchJson('/v1/profile/settings', body, signal);
    // The answer has to be a settings document too, so a request that the backend accepted can
    // still fail here with a TypeError.
    return RemoteProfileSettings.fromJson(answer);
  }
}

export const remoteSettingsApiProvider = provider(
  (ref) => new RemoteSettingsApi(ref.watch(apiClientProvider)),
);
