/*
 * Builds the client from the app's HTTP access, token store and clock, and gives it functions for
 * what may only be known later.
 */
import { provider } from '../../platform/providers/providers.ts';
import { AppRuntimeInfo } from '../environment/app_runtime_info.ts';
import { clockProvider } from '../environment/clock.ts';
import { platformLanguageProvider } from '../environment/platform_locale.ts';
import { secureTokenStoreProvider } from '../session/secure_token_store.ts';
import { ApiClient } from './api_client.ts';
import { backendUrlProvider } from './backend_url.ts';
import { httpClientProvider } from './http_client.ts';

/** One for the whole app: two would refresh the same session against each other. */
export const apiClientProvider = provider(
  (ref) =>
    new ApiClient({
      httpClient: ref.watch(httpClientProvider),
      tokenStore: ref.watch(secureTokenStoreProvider),
      // Asked for anew at each request and each refresh, so building the client doesn't wait for
      // the address.
      baseUrl: () => ref.read(backendUrlProvider.future),
      clock: ref.watch(clockProvider),
      clientName: () => AppRuntimeInfo.userAgent,
      // `apiLanguage` wins; the platform's language serves only while it is null or undefined.
      language: () => AppRuntimeInfo.apiLanguage ?? ref.read(platformLanguageProvider),
      deviceId: () => AppRuntimeInfo.deviceId,
    }),
);
