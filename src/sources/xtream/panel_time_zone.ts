import { limitWait } from '../../core/environment/limit_wait.ts';
import { startTimer } from '../../core/environment/timer.ts';
import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import { SourceException } from '../../core/errors/source_exception.ts';
import type { Address } from '../../platform/address/address.ts';
import { decodeSegment } from '../../platform/address/decode_segment.ts';
import type { AdapterHost } from '../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import { channelAddressParts } from './catalog/stream_addresses.ts';
import { askPatiently, saysLater } from './client/ask_patiently.ts';
import { XtreamClient } from './client/xtream_client.ts';

const SERVER = /^[^:/?#]+:\/\/[^/?#]+/;
const IN_TROUBLE = ['CONNECTION_LIMIT', 'SERVER_ERROR'];
/** Somebody has pressed a key and waits. */
const PATIENCE_MS = 4_000;
/** Panels hardly ever change their clock, and may be silent the next time. */
const KEEP_MS = 86_400_000;
/** So many in a row are no accident. */
const MAX_FAILURES = 3;

const NONE = Promise.resolve(undefined);
/** By account. Those that were answered with a zone stay, too. */
const questions = new Map<string, Promise<string | undefined>>();

/**
 * The zone of the clock of the panel that plays a channel; none when that names none, or is no panel.
 * Fails when nobody answers in time; the question goes on, and whoever presses again has its answer.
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
  const client = XtreamClient.fromConfig(account, options, host);
  return askPatiently(() => findInTime(client));
}

async function findInTime(client: XtreamClient): Promise<string | undefined> {
  const key = client.playerApiUri();
  const earlier = questions.get(key);
  // What isn't answered by now counts as none.
  const known = await Promise.any([earlier ?? NONE, NONE]);
  if (known !== undefined) return known;
  const question = askForTimeZone(client);
  // The panel may be slow, or have lost the question before.
  const answer = Promise.any([earlier ?? question, question]).catch(() => question);
  questions.set(key, answer);
  startTimer(KEEP_MS, () => questions.delete(key));
  const zone = await limitWait(startTimer, PATIENCE_MS, answer);
  if (zone !== undefined) return zone;
  // It may name one the next time. A slow panel has until then to answer.
  if (earlier) questions.set(key, question);
  else questions.delete(key);
  return undefined;
}

async function askForTimeZone(client: XtreamClient): Promise<string | undefined> {
  for (let failures = 1; ; failures++) {
    try {
      return await client.getTimeZone().catch(noneIfAnswered);
    } catch (error) {
      if (classifySourceError(error) !== 'SERVER_ERROR' || saysLater(error)) throw error;
      if (failures === MAX_FAILURES) return undefined;
      // Some always fail at this question alone. One that is in trouble fails at others, too.
      await client.hasAny('get_live_categories').catch(() => {
        throw error;
      });
    }
  }
}

/** Some panels refuse to tell, or show a web page. One that is busy or in trouble may tell it later. */
function noneIfAnswered(error: unknown): undefined {
  const isAnswer = error instanceof SourceException;
  if (!isAnswer || IN_TROUBLE.includes(classifySourceError(error))) throw error;
}
