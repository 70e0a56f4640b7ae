/*
 * Asks the backend for an update that fits this installation and passes on its signed answer. The
 * signature isn't verified here.
 */
import type { ApiClient } from '../core/backend/api_client.ts';
import type { SignedManifest } from '../platform/host/updates.ts';
import { requiredText } from '../platform/json/json_object.ts';
import type { InstallContext } from './install_context.ts';

export class AppUpdateApi {
  constructor(private readonly client: ApiClient) {}

  async check(here: InstallContext): Promise<SignedManifest> {
    // A platform that isn't known goes out as empty text, and the build number is turned into text
    // for the query.
    const { platform = '', distribution, channel, version, build } = here;
    const query = { platform, distribution, channel, version, build: String(build) };
    const answer = await this.client.getJson('/v1/updates/check', { query });
    return {
      keyId: requiredText(answer, 'key_id'),
      payload: requiredText(answer, 'payload'),
      signature: requiredText(answer, 'signature'),
    };
  }
}
