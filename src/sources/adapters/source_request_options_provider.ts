/*
 * Joins the user agent, the only setting followed here, with a fixed timeout of 15 seconds; the id
 * and name of a source are left out.
 */
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { asyncProvider, watchPart } from '../../platform/providers/providers.ts';
import type { SourceRequestOptions } from './source_request_options.ts';

const TIMEOUT_MS = 15_000;

export const sourceRequestOptionsProvider = asyncProvider<SourceRequestOptions>(async (ref) => {
  const userAgent = await watchPart(ref, appSettingsProvider, (settings) => settings.userAgent);
  return { userAgent, timeoutMs: TIMEOUT_MS };
});
