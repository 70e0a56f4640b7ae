import type { Address } from '../../platform/address/address.ts';
import { decodeSegment } from '../../platform/address/decode_segment.ts';
import { RecentAnswers } from '../adapters/recent_answers.ts';
import type { AdapterHost } from '../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import { channelAddressParts } from './catalog/stream_addresses.ts';
import { askPatiently } from './client/ask_patiently.ts';
import { isUnknownList } from './client/response_errors.ts';
import { XtreamClient } from './client/xtream_client.ts';

const SERVER = /^[^:/?#]+:\/\/[^/?#]+/;
/** Somebody has pressed a key and waits. */
const LONGEST_ANSWER_MS = 4_000;
const KEEP_MS = 3_600_000;

const zones = new RecentAnswers();

/**
 * The zone of the clock of the panel that plays a channel; none when that names none, or is no panel.
 * Fails when nobody answers.
 */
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
  const patience = { ...options, timeoutMs: LONGEST_ANSWER_MS };
  const client = XtreamClient.fromConfig(account, patience, host);
  const ask = () => askPatiently(() => client.getTimeZone()).catch(noneIfUnknown);
  return zones.get(client.playerApiUri(), ask, (zone) => (zone === undefined ? 0 : KEEP_MS));
}

/** Who doesn't know the question has no clock to tell of. */
function noneIfUnknown(error: unknown): undefined {
  if (!isUnknownList(error)) throw error;
}
