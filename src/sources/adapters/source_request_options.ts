import { appSettingsProvider } from '../../app/settings/app_settings_notifier.ts';
import { asyncProvider } from '../../platform/providers/providers.ts';

const TIMEOUT_MS = 15_000;

/** How a source is asked. */
export interface SourceRequestOptions {
  readonly userAgent: string;
  /** For each waiting step of a request. */
  readonly timeoutMs: number;
  /** Whose channels those are that are read with these options. */
  readonly sourceId?: string;
  readonly sourceName?: string;
}

export const SourceRequestOptions = {
  forSource(
    { userAgent, timeoutMs }: SourceRequestOptions,
    sourceId: string,
    sourceName: string,
  ): SourceRequestOptions {
    return { userAgent, timeoutMs, sourceId, sourceName };
  },
};

export const sourceRequestOptionsProvider = asyncProvider<SourceRequestOptions>(async (ref) => {
  const { userAgent } = await ref.watch(appSettingsProvider.future);
  return { userAgent, timeoutMs: TIMEOUT_MS };
});
