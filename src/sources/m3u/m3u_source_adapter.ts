import { SearchIndexEntry } from '../../catalog/search_index/search_index_entry.ts';
import type { LiveChannel } from '../../live/catalog/live_channel.ts';
import type { Address } from '../../platform/address/address.ts';
import { runJob } from '../../platform/jobs/run_job.ts';
import { Batches } from '../adapters/batches.ts';
import {
  type AdapterHost,
  IndexableSourceAdapter,
  type IndexReceiver,
  type PastProgramme,
  type SourceLiveCatalog,
} from '../adapters/source_adapter.ts';
import { m3uDescriptor } from '../adapters/source_kind_descriptor.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { SourceValidationResult } from '../adapters/source_validation_result.ts';
import { shortErrorText } from '../errors/short_error_text.ts';
import { sourceErrorCodeFor } from '../errors/source_error_code_for.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { type M3uCatalogCache, sharedCatalogCache } from './m3u_catalog_cache.ts';
import { m3uCatchupUrl } from './m3u_catchup_url.ts';
import { m3uEntries } from './m3u_entries.ts';
import { m3uEntryToLiveChannel } from './m3u_entry_to_live_channel.ts';
import { readLiveChannels } from './m3u_live_catalog.ts';
import { m3uPlaylistUri } from './m3u_playlist_uri.ts';
import { m3uValidate } from './m3u_validate.ts';

/** Said before the first entry: how long a playlist is shows only at its end. */
const STARTED = 0.08;

export class M3uSourceAdapter extends IndexableSourceAdapter {
  readonly descriptor = m3uDescriptor;

  constructor(
    host: AdapterHost,
    private readonly cache: M3uCatalogCache = sharedCatalogCache,
  ) {
    super(host);
  }

  async validate(
    config: SourceConfig,
    options: SourceRequestOptions,
  ): Promise<SourceValidationResult> {
    if (!config['m3uUrl']?.trim()) {
      return { ok: false, message: 'Missing `m3uUrl`.', errorCode: 'INVALID_SOURCE' };
    }
    try {
      const found = await runJob(this.host, m3uValidate, { config, options });
      if (found.channelCount > 0 || found.hasVod) return { ok: true, ...found };
      return { ok: false, message: 'Empty playlist.', errorCode: 'EMPTY_PLAYLIST', ...found };
    } catch (error) {
      const errorCode = sourceErrorCodeFor(error, this.descriptor.kind);
      return { ok: false, message: shortErrorText(error), errorCode };
    }
  }

  async fetchLiveCatalog(
    config: SourceConfig,
    options: SourceRequestOptions,
  ): Promise<SourceLiveCatalog> {
    const { userAgent, sourceId = null, sourceName = null } = options;
    const key = [m3uPlaylistUri(config), userAgent, sourceId, sourceName].map(String).join('|');
    const channels = await this.cache.get(key, () =>
      readLiveChannels(this.host, { config, options }),
    );
    return { channels: [...channels] };
  }

  async indexLiveCatalog(
    config: SourceConfig,
    options: SourceRequestOptions,
    receiver: IndexReceiver<LiveChannel>,
  ): Promise<void> {
    receiver.onProgress(STARTED);
    const batches = new Batches<LiveChannel>((channels) => receiver.onBatch(channels));
    for await (const entries of m3uEntries(this.host.http, config, options)) {
      const live = entries.filter(({ kind }) => kind === 'live');
      await batches.add(live.map((entry) => m3uEntryToLiveChannel(entry, options)));
    }
    await batches.end();
    receiver.onProgress(1);
  }

  async indexTitles(
    config: SourceConfig,
    options: SourceRequestOptions,
    receiver: IndexReceiver<SearchIndexEntry>,
    sourceId: string,
  ): Promise<number> {
    receiver.onProgress(STARTED);
    const indexedAt = new Date();
    const batches = new Batches<SearchIndexEntry>((titles) => receiver.onBatch(titles));
    let skipped = 0;
    for await (const entries of m3uEntries(this.host.http, config, options)) {
      const titles = entries
        .filter(({ kind }) => kind !== 'live')
        .map((entry) => SearchIndexEntry.fromM3uItem(entry, sourceId, indexedAt));
      const found = titles.filter((title) => title !== undefined);
      skipped += titles.length - found.length;
      await batches.add(found);
    }
    await batches.end();
    receiver.onProgress(1);
    return skipped;
  }

  catchupUrl(channel: LiveChannel, programme: PastProgramme): Address | undefined {
    return m3uCatchupUrl(channel, programme);
  }
}
