import type { Address } from '../../platform/address/address.ts';
import type { Host } from '../../platform/host/host.ts';
import type { LiveChannel } from '../offer/live_channel.ts';
import type { SourceConfig } from '../records/source_config.ts';
import type { SourceKindDescriptor } from './source_kind_descriptor.ts';
import type { SourceRequestOptions } from './source_request_options.ts';
import type { SourceValidationResult } from './source_validation_result.ts';

/** What the app asks of every kind of source. */
export interface SourceAdapter {
  readonly descriptor: SourceKindDescriptor;
  /** Never fails: what went wrong is in the result. The signal ends what may take long. */
  validate(
    config: SourceConfig,
    options: SourceRequestOptions,
    signal?: AbortSignal,
  ): Promise<SourceValidationResult>;
}

export interface SourceLiveCatalog {
  readonly channels: readonly LiveChannel[];
}

export interface PastProgramme {
  readonly start: Date;
  readonly durationMs: number;
  readonly now: Date;
}

/** What an adapter needs of the machine; inside a job, the job's own host. */
export type AdapterHost = Pick<Host, 'http' | 'jobs'>;

/** A source with live channels and a catalogue of titles that can be read whole. */
export abstract class IndexableSourceAdapter implements SourceAdapter {
  abstract readonly descriptor: SourceKindDescriptor;

  constructor(protected readonly host: AdapterHost) {}

  abstract validate(
    config: SourceConfig,
    options: SourceRequestOptions,
    signal?: AbortSignal,
  ): Promise<SourceValidationResult>;

  abstract fetchLiveCatalog(
    config: SourceConfig,
    options: SourceRequestOptions,
  ): Promise<SourceLiveCatalog>;

  /**
   * Where a past programme of the channel plays; none when it can't be replayed. Fails when only its panel
   * could tell, which doesn't answer.
   */
  abstract catchupUrl(
    channel: LiveChannel,
    programme: PastProgramme,
    options: SourceRequestOptions,
  ): Promise<Address | undefined>;
}
