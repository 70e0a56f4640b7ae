/*
 * Checks an account by asking its panel for content, and turns the outcome into a result instead
 * of an exception. Empty fields are refused before any request. Then come the live streams, the
 * films, if need be the series, and last the account itself, which supplies the connection counts
 * or the reason why nothing was found.
 */
import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import type { AdapterHost } from '../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { SourceValidationResult } from '../adapters/source_validation_result.ts';
import { shortErrorText } from '../errors/short_error_text.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { nonNegativeInt } from './client/json_fields.ts';
import { accountRefusal, isUnknownList } from './client/response_errors.ts';
import { type ListAction, XtreamClient } from './client/xtream_client.ts';

const FIELDS = ['baseUrl', 'username', 'password'];
/** For developers, by the code. */
const NOTHING_FOUND: Readonly<Record<string, string>> = {
  ACCOUNT_BLOCKED: 'Xtream account has been blocked.',
  ACCOUNT_EMPTY: 'Xtream account has no live, VOD or series content.',
  ACCOUNT_EXPIRED: 'Xtream account has expired.',
  AUTH_FAILED: 'Xtream authentication failed or no live/VOD content returned.',
};

/** Whether the account brings channels, films or series, and how many devices may use it at once. */
export async function validateAccount(
  config: SourceConfig,
  options: SourceRequestOptions,
  host: AdapterHost,
): Promise<SourceValidationResult> {
  // A field of blanks counts as missing.
  const missing = FIELDS.filter((field) => !config[field]?.trim());
  if (missing.length > 0) {
    const message = `Missing Xtream fields: ${missing.join(', ')}.`;
    return { ok: false, message, errorCode: 'INVALID_SOURCE' };
  }
  const startMs = performance.now();
  const latency = (): number => Math.trunc(performance.now() - startMs);
  const nothing = { channelCount: 0, hasVod: false };
  try {
    // Inside the try, so that a config without a usable account also becomes a result.
    const client = XtreamClient.fromConfig(config, options, host);
    let unknown: unknown;
    // The list is read whole, since its length is the channel count. A panel that doesn't know
    // this list may still have films, so that error is only remembered; others end the check.
    const { length: channelCount } = await client.getList('get_live_streams').catch((error) => {
      if (!isUnknownList(error)) throw error;
      unknown = error;
      return [];
    });
    // An account without them is a good one too.
    const hasAny = (action: ListAction) => client.hasAny(action).catch(() => false);
    const hasFilms = await hasAny('get_vod_streams');
    // Series matter only when there is nothing else: with 12 channels and no films hasVod is
    // false, and the series are not asked for.
    const hasVod = hasFilms || (channelCount === 0 && (await hasAny('get_series')));
    // Taken before the account question, so its time is not included.
    const latencyMs = latency();
    // Gives undefined instead of failing, so it can't spoil a check that has found content.
    const account = await client.getAccount();
    if (channelCount > 0 || hasVod) {
      return { ok: true, latencyMs, channelCount, hasVod, ...connectionsOf(account) };
    }
    // This server knows nothing of accounts.
    if (unknown && !account) throw unknown;
    // Reached with an account or with a live list that was merely empty.
    const errorCode = whyEmpty(account);
    return { ok: false, ...nothing, latencyMs, message: NOTHING_FOUND[errorCode], errorCode };
  } catch (error) {
    // Here latency runs up to the failure, whichever question it was.
    const [message, errorCode] = [shortErrorText(error), classifySourceError(error)];
    return { ok: false, ...nothing, latencyMs: latency(), message, errorCode };
  }
}

function whyEmpty(account: JsonObject | undefined): string {
  if (!account) return 'AUTH_FAILED';
  // A code returned here needs an entry in NOTHING_FOUND, or the result has no message. An account
  // that isn't refused is simply empty.
  return accountRefusal(account)?.code ?? 'ACCOUNT_EMPTY';
}

function connectionsOf(
  account: JsonObject | undefined,
): Pick<SourceValidationResult, 'activeConnections' | 'maxConnections'> {
  return {
    activeConnections: nonNegativeInt(account?.['active_cons']),
    maxConnections: nonNegativeInt(account?.['max_connections']),
  };
}
