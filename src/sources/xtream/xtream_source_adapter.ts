/*
 * Turns an Xtream account into a sorted list of live channels, builds the address that replays a
 * past programme, and hands the check of an account to validateAccount. Listing makes a client
 * from the config, reads the channel list and then the panel's details, and converts item by item.
 * Replaying starts from a channel listed earlier and needs no config, since the stream address
 * stands in for it. The adapter keeps no results of its own between calls.
 */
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
import { panelTimeZoneOf } from './panel_time_zone.ts';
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
    // Asked after the list has arrived, so a list that fails ends the call before this.
    const panel = await readLivePanel(client);
    const channels: LiveChannel[] = [];
    for (const [index, item] of items.entries()) {
      const channel = liveChannelOf(item, client, options, panel);
      // Items that stand for no channel are left out without being counted.
      if (channel) channels.push(channel);
      // A long list gives way to other work at items 0, 5,000, 10,000 and so on. The index counts
      // skipped items too, so a run of them can't put off the pause.
      if (index % CHANNELS_PER_TURN === 0) await nextTurn();
    }
    return { channels: await sortChannels(channels) };
  }

  async catchupUrl(
    channel: LiveChannel,
    programme: PastProgramme,
    options: SourceRequestOptions,
  ): Promise<Address | undefined> {
    const { streamUrl, catchupDays } = channel;
    // The default is evaluated just when catchupSource is undefined, so a channel that knows its
    // time zone costs no request. If the question fails, the whole call rejects.
    const { catchupSource = await panelTimeZoneOf(streamUrl, options, this.host) } = channel;
    return xtreamCatchupUrl({ streamUrl, catchupDays, catchupSource }, programme);
  }
}
