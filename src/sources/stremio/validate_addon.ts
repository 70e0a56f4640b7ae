/*
 * Tries an addon out by reading its manifest and judges from it whether the addon is of use.
 * Failures don't reach the caller as exceptions: the client is built and asked inside one `try`,
 * and what is thrown there becomes a result with a message and an error code.
 */
import { SourceConfigError } from '../../core/errors/source_exception.ts';
import type { AdapterHost } from '../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { SourceValidationResult } from '../adapters/source_validation_result.ts';
import { shortErrorText } from '../errors/short_error_text.ts';
import { sourceErrorCodeFor } from '../errors/source_error_code_for.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { SourceKind } from '../records/source_kind.ts';
import { StremioAddonClient } from './client/stremio_addon_client.ts';

/** Whether the addon has anything that Orvy can show or play. */
export async function validateAddon(
  config: SourceConfig,
  options: SourceRequestOptions,
  host: AdapterHost,
): Promise<SourceValidationResult> {
  const startMs = performance.now();
  try {
    const client = StremioAddonClient.fromConfig(config, options, host);
    const { name, resources, types, catalogs } = await client.manifest();
    // Taken as soon as the manifest is there, in whole milliseconds: 41.8 becomes 41.
    const latencyMs = Math.trunc(performance.now() - startMs);
    // Many addons list their catalogues, but not "catalog" among their resources.
    if (catalogs.length === 0 && !resources.includes('stream') && !resources.includes('catalog')) {
      const message = 'Cet addon ne supporte ni stream ni catalogue.';
      return { ok: false, message, errorCode: 'NO_USABLE_RESOURCE' };
    }
    // An addon with only "tv" among its types is still valid, but has no films or series to offer.
    const hasVod = types.includes('movie') || types.includes('series');
    return { ok: true, message: name, latencyMs, hasVod };
  } catch (error) {
    // The text of a configuration error is passed on as it is; other errors are shortened first.
    const message = error instanceof SourceConfigError ? error.message : shortErrorText(error);
    return { ok: false, message, errorCode: sourceErrorCodeFor(error, SourceKind.stremio) };
  }
}
