/*
 * Connects playlists to the interface that all source adapters share. Validation and reading are
 * passed on to functions that work with the adapter's host; the channels read are kept for five
 * minutes, so repeated calls don't download the playlist again. For a past programme it picks the
 * form of the replay address, asking the server for its time zone only where the channel looks
 * like one of a panel.
 */
import type { Clock } from '../../core/environment/clock.ts';
import type { Address } from '../../platform/address/address.ts';
import { RecentAnswers } from '../adapters/recent_answers.ts';
import {
  type AdapterHost,
  IndexableSourceAdapter,
  type PastProgramme,
  type SourceLiveCatalog,
} from '../adapters/source_adapter.ts';
import { m3uDescriptor } from '../adapters/source_kind_descriptor.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { SourceValidationResult } from '../adapters/source_validation_result.ts';
import type { LiveChannel } from '../offer/live_channel.ts';
import { withoutHeaders } from '../offer/stream_request.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { panelTimeZoneOf } from '../xtream/panel_time_zone.ts';
import { isArchiveOfPanel, m3uCatchupUrl } from './catalog/m3u_catchup_url.ts';
import { readLiveChannels } from './catalog/m3u_live_catalog.ts';
import { m3uPlaylistUri } from './client/m3u_playlist_uri.ts';
import { validatePlaylist } from './validate_playlist.ts';

const KEEP_MS = 300_000;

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
    // Source id and name belong to the key because the channels carry both. The timeout doesn't,
    // so calls that differ only in it share an answer. A missing address throws here, before
    // anything is read.
    const key = JSON.stringify([String(m3uPlaylistUri(config)), userAgent, sourceId, sourceName]);
    const read = (): Promise<readonly LiveChannel[]> =>
      readLiveChannels(this.host, { config, options });
    return { channels: await this.answers.get(key, read, () => KEEP_MS) };
  }

  async catchupUrl(
    channel: LiveChannel,
    programme: PastProgramme,
    options: SourceRequestOptions,
  ): Promise<Address | undefined> {
    const { catchupType, streamUrl } = channel;
    // A missing type is tried as "xc", on a copy: the channel itself must stay as it is for the
    // cases where the guess fails.
    const channelOfPanel = { ...channel, catchupType: catchupType ?? 'xc' };
    if (!isArchiveOfPanel(channelOfPanel)) return m3uCatchupUrl(channel, programme);
    // Not awaited yet, since a failure means different things below. With a declared type it
    // rejects the whole call, as no right address can be built without the time zone.
    const asked = panelTimeZoneOf(withoutHeaders(streamUrl), options, this.host);
    if (catchupType !== undefined) return m3uCatchupUrl(channel, programme, await asked);
    // Many panels leave out the type. Only they name a time zone; other servers needn't even answer.
    const timeZone = await asked.catch(() => undefined);
    // Without a time zone the unchanged channel is used, and the programme gets the address of a
    // channel with no type.
    return m3uCatchupUrl(timeZone === undefined ? channel : channelOfPanel, programme, timeZone);
  }
}
