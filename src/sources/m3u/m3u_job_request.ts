/*
 * Carries in one object what a playlist job needs: the source's configuration and the request
 * options.
 */
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { SourceConfig } from '../records/source_config.ts';

export interface M3uJobRequest {
  readonly config: SourceConfig;
  readonly options: SourceRequestOptions;
}
