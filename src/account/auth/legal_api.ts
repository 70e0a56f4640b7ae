/*
 * Tells the backend which version of the terms the signed-in user accepted.
 */
import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { provider } from '../../platform/providers/providers.ts';

export class LegalApi {
  constructor(private readonly client: ApiClient) {}

  /** Notes that the signed-in user accepted this version of the terms. */
  recordAcceptance(version: string): Promise<void> {
    // The body holds the version alone, so the request has to be authenticated to say whose
    // acceptance it is.
    return this.client.postNoResult(
      '/v1/me/legal-acceptance',
      { version },
      { authenticated: true },
    );
  }
}

export const legalApiProvider = provider((ref) => new LegalApi(ref.watch(apiClientProvider)));
