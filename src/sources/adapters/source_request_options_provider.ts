import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { asyncProvider } from '../../platform/providers/providers.ts';
import type { SourceRequestOptions } from './source_request_options.ts';

const TIMEOUT_MS = 15_000;

export const sourceRequestOptionsProvider = asyncProvider<SourceRequestOptions>(async (ref) => {
  const { userAgent } = await ref.watch(appSettingsProvider.future);
  return { userAgent, timeoutMs: TIMEOUT_MS };
});
