import { clockProvider } from '../../core/environment/clock.ts';
import { signOutSignalProvider } from '../../core/session/sign_out_signal.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourceAdaptersProvider } from '../../sources/adapters/source_adapters.ts';
import { sourceRequestOptionsProvider } from '../../sources/adapters/source_request_options_provider.ts';
import type { SourceValidationResult } from '../../sources/adapters/source_validation_result.ts';
import type { SourceRecord, SourceRuntimeFacts } from '../../sources/records/source_record.ts';

export interface SourceCheck {
  readonly validation: SourceValidationResult;
  /** What a record keeps of it. */
  readonly facts: Partial<SourceRuntimeFacts> & Pick<SourceRuntimeFacts, 'health'>;
  /** Aborted once nobody here wants the source any more: to be asked before it is stored. */
  readonly signal: AbortSignal;
}

interface CheckOptions {
  /** What the error says where nobody knows the kind. */
  readonly noAdapter?: string;
  /** Whoever leaves the page has changed his mind. */
  readonly signal?: AbortSignal;
}

/**
 * Asks a source whether it can be used. That takes as long as the source takes: seconds, mostly. It fails when its
 * user signs out meanwhile: the next one must not get the source, nor its password.
 */
export async function checkSource(
  providers: Reader,
  { type, configValues }: Pick<SourceRecord, 'type' | 'configValues'>,
  { noAdapter = `${type.toUpperCase()}_MODULE_UNAVAILABLE`, signal: leaving }: CheckOptions = {},
): Promise<SourceCheck> {
  const adapter = providers.read(sourceAdaptersProvider).get(type);
  if (!adapter) throw new Error(noAdapter);
  const signOut = providers.read(signOutSignalProvider);
  const signal = leaving ? AbortSignal.any([leaving, signOut]) : signOut;
  const options = await providers.read(sourceRequestOptionsProvider.future);
  const validation = await adapter.validate(configValues, options, signal);
  signal.throwIfAborted();
  const { ok, latencyMs, errorCode, channelCount, hasVod } = validation;
  return {
    validation,
    signal,
    facts: {
      health: ok ? 'healthy' : 'unhealthy',
      lastValidatedAt: providers.read(clockProvider)().toISOString(),
      lastLatencyMs: latencyMs,
      lastErrorCode: errorCode,
      // A source that doesn't answer has lost nothing.
      ...(ok && { channelCount, hasVod }),
    },
  };
}
