import type { Address } from '../../platform/address/address.ts';
import { nextTurn } from '../../platform/frames/next_turn.ts';
import {
  IndexableSourceAdapter,
  type PastProgramme,
  type SourceLiveCatalog,
} from '../adapters/source_adapter.ts';
import { xtreamDescriptor } from '../adapters/source_kind_descriptor.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { SourceValidationResult } from '../adapters/source_validation_result.ts';
import type { LiveChannel } from '../offer/live_channel.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { liveChannelOf } from './catalog/live_channel_of.ts';
import { readLivePanel } from './catalog/read_live_panel.ts';
import { sortChannels } from './catalog/sort_channels.ts';
import { xtreamCatchupUrl } from './catalog/xtream_catchup_url.ts';
import { XtreamClient } from './client/xtream_client.ts';
import { validateAccount } from './validate_account.ts';

const KEEP_MS = 120_000;
const CHANNELS_PER_TURN = 5_000;

export class XtreamSourceAdapter extends IndexableSourceAdapter {
  readonly descriptor = xtreamDescriptor;

  validate(config: SourceConfig, options: SourceRequestOptions): Promise<SourceValidationResult> {
    return validateAccount(config, options, this.host);
  }

  async fetchLiveCatalog(
    config: SourceConfig,
    options: SourceRequestOptions,
  ): Promise<SourceLiveCatalog> {
    const client = XtreamClient.fromConfig(config, options, this.host);
    const items = await client.getList('get_live_streams', { keepMs: KEEP_MS });
    const panel = await readLivePanel(client);
    const channels: LiveChannel[] = [];
    for (const [index, item] of items.entries()) {
      const channel = liveChannelOf(item, client, options, panel);
      if (channel) channels.push(channel);
      if (index % CHANNELS_PER_TURN === 0) await nextTurn();
    }
    return { channels: await sortChannels(channels) };
  }

  async indexLiveCatalog(
    config: SourceConfig,
    options: SourceRequestOptions,
    receiver: IndexReceiver<LiveChannel>,
  ): Promise<void> {
    const client = XtreamClient.fromConfig(config, options, this.host);
    receiver.onProgress(0.05);
    const panel = await readLivePanel(client);
    receiver.onProgress(0.15);
    await deliver(client, 'get_live_streams', receiver, (item) =>
      liveChannelOf(item, client, options, panel),
    );
    receiver.onProgress(1);
  }

  async indexTitles(
    config: SourceConfig,
    options: SourceRequestOptions,
    receiver: IndexReceiver<SearchIndexEntry>,
    sourceId: string,
  ): Promise<number> {
    const client = XtreamClient.fromConfig(config, options, this.host);
    const indexedAt = new Date();
    const films = await titleCategories(client, 'get_vod_categories');
    const series = await titleCategories(client, 'get_series_categories');
    const hints = LanguageHints.fromGroupTitles([...films.values(), ...series.values()]);
    const context = { sourceId, hints, indexedAt };
    receiver.onProgress(0.05);
    const skippedFilms = await deliver(client, 'get_vod_streams', receiver, (item) =>
      filmEntryOf(item, client, { ...context, categories: films }),
    );
    receiver.onProgress(0.55);
    const skippedSeries = await deliver(client, 'get_series', receiver, (item) =>
      seriesEntryOf(item, { ...context, categories: series }),
    );
    receiver.onProgress(1);
    return skippedFilms + skippedSeries;
  }

  async catchupUrl(channel: LiveChannel, programme: PastProgramme): Promise<Address | undefined> {
    return xtreamCatchupUrl(channel, programme);
  }
}
