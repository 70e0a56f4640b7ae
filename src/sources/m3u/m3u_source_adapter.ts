import type { Clock } from '../../core/environment/clock.ts';
import type { Address } from '../../platform/address/address.ts';
import { Batches } from '../adapters/batches.ts';
import { RecentAnswers } from '../adapters/recent_answers.ts';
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
import type { LiveChannel } from '../offer/live_channel.ts';
import { SearchIndexEntry } from '../offer/search_index_entry.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { m3uCatchupUrl } from './catalog/m3u_catchup_url.ts';
import { m3uEntryToLiveChannel } from './catalog/m3u_entry_to_live_channel.ts';
import { readLiveChannels } from './catalog/m3u_live_catalog.ts';
import { m3uEntries } from './client/m3u_entries.ts';
import { m3uPlaylistUri } from './client/m3u_playlist_uri.ts';
import { validatePlaylist } from './validate_playlist.ts';

const KEEP_MS = 300_000;
/** Said before the first entry: how long a playlist is shows only at its end. */
const STARTED = 0.08;

export class M3uSourceAdapter extends IndexableSourceAdapter {
  readonly descriptor = m3uDescriptor;

  private readonly answers: RecentAnswers;

  constructor(host: AdapterHost, clock?: Clock) {
    super(host);
    this.answers = new RecentAnswers(clock);
  }

  validate(
    config: SourceConfig,
    options: SourceRequestOptions,
    signal?: AbortSignal,
  ): Promise<SourceValidationResult> {
    return validatePlaylist(config, options, this.host, signal);
  }

  async fetchLiveCatalog(
    config: SourceConfig,
    options: SourceRequestOptions,
  ): Promise<SourceLiveCatalog> {
    const { userAgent, sourceId, sourceName } = options;
    const key = JSON.stringify([String(m3uPlaylistUri(config)), userAgent, sourceId, sourceName]);
    const read = (): Promise<readonly LiveChannel[]> =>
      readLiveChannels(this.host, { config, options });
    return { channels: await this.answers.get(key, read, () => KEEP_MS) };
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
