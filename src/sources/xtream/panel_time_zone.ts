import type { Address } from '../../platform/address/address.ts';
import { decodeSegment } from '../../platform/address/decode_segment.ts';
import type { AdapterHost } from '../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import { channelAddressParts } from './catalog/stream_addresses.ts';
import { XtreamClient } from './client/xtream_client.ts';

const SERVER = /^[^:/?#]+:\/\/[^/?#]+/;

/** The zone of the clock of the panel that plays a channel; none when that names none, or is no panel. */
export async function panelTimeZoneOf(
  channel: Address,
  options: SourceRequestOptions,
  host: AdapterHost,
): Promise<string | undefined> {
  const [server] = SERVER.exec(channel.toString()) ?? [];
  const parts = channelAddressParts(channel);
  if (server === undefined || !parts) return undefined;
  const account = {
    baseUrl: [server, ...parts.folders].join('/'),
    username: decodeSegment(parts.username),
    password: decodeSegment(parts.password),
  };
  return XtreamClient.fromConfig(account, options, host).getTimeZone();
}
