import { buildSettings } from '../../core/environment/build_settings.ts';
import type { AdapterHost, SourceAdapter } from '../adapters/source_adapter.ts';
import { stremioDescriptor } from '../adapters/source_kind_descriptor.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { SourceValidationResult } from '../adapters/source_validation_result.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { StremioMetaClient } from './episodes/stremio_meta_client.ts';
import { validateAddon } from './validate_addon.ts';

/** Addons are asked for one title at a time: they have no catalogue that could be indexed. */
export class StremioSourceAdapter implements SourceAdapter {
  readonly descriptor = stremioDescriptor;
  /** Knows how all addons number the episodes of a series. */
  readonly metaClient: StremioMetaClient;

  constructor(private readonly host: AdapterHost) {
    this.metaClient = new StremioMetaClient(buildSettings.catalogueAddon, host);
  }

  validate(config: SourceConfig, options: SourceRequestOptions): Promise<SourceValidationResult> {
    return validateAddon(config, options, this.host);
  }
}
