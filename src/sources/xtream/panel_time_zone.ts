import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import { SourceException } from '../../core/errors/source_exception.ts';
import type { Address } from '../../platform/address/address.ts';
import { decodeSegment } from '../../platform/address/decode_segment.ts';
import { RecentAnswers } from '../adapters/recent_answers.ts';
import type { AdapterHost } from '../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import { channelAddressParts } from './catalog/stream_addresses.ts';
import { askPatiently } from './client/ask_patiently.ts';
import { XtreamClient } from './client/xtream_client.ts';

const SERVER = /^[^:/?#]+:\/\/[^/?#]+/;
const IN_TROUBLE = ['CONNECTION_LIMIT', 'SERVER_ERROR'];
/** Somebody has pressed a key and waits. */
const LONGEST_ANSWER_MS = 4_000;
/** Panels hardly ever change their clock, and may be silent the next time. */
const KEEP_MS = 86_400_000;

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
  const ask = () => askPatiently(() => client.getTimeZone()).catch(noneIfAnswered);
  return zones.get(client.playerApiUri(), ask, (zone) => (zone === undefined ? 0 : KEEP_MS));
}

/** Some panels refuse to tell, or show a web page. One that is busy or in trouble may tell it later. */
function noneIfAnswered(error: unknown): undefined {
  const isAnswer = error instanceof SourceException;
  if (!isAnswer || IN_TROUBLE.includes(classifySourceError(error))) throw error;
}
