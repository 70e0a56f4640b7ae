import { classifySourceError } from '../../core/errors/classify_source_error.ts';
import type { AdapterHost } from '../adapters/source_adapter.ts';
import type { SourceRequestOptions } from '../adapters/source_request_options.ts';
import type { SourceValidationResult } from '../adapters/source_validation_result.ts';
import { shortErrorText } from '../errors/short_error_text.ts';
import type { SourceConfig } from '../records/source_config.ts';
import { nonNegativeInt } from './client/json_fields.ts';
import { isExpired } from './client/response_errors.ts';
import { XtreamClient } from './client/xtream_client.ts';

const FIELDS = ['baseUrl', 'username', 'password'];

/** Whether the account brings channels or films, and how many devices may use it at once. */
export async function validateAccount(
  config: SourceConfig,
  options: SourceRequestOptions,
  host: AdapterHost,
): Promise<SourceValidationResult> {
  const missing = FIELDS.filter((field) => !config[field]?.trim());
  if (missing.length > 0) {
    const message = `Missing Xtream fields: ${missing.join(', ')}.`;
    return { ok: false, message, errorCode: 'INVALID_SOURCE' };
  }
  const startMs = performance.now();
  const latency = (): number => Math.trunc(performance.now() - startMs);
  const nothing = { channelCount: 0, hasVod: false };
  try {
    const client = XtreamClient.fromConfig(config, options, host);
    const { length: channelCount } = await client.getList('get_live_streams');
    const hasVod = await hasFilms(client);
    const latencyMs = latency();
    if (channelCount === 0 && !hasVod) {
      return { ok: false, ...nothing, latencyMs, ...(await whyEmpty(client)) };
    }
    const connections = await xtreamAccountConnections(client);
    return { ok: true, latencyMs, channelCount, hasVod, ...connections };
  } catch (error) {
    const [message, errorCode] = [shortErrorText(error), classifySourceError(error)];
    return { ok: false, ...nothing, latencyMs: latency(), message, errorCode };
  }
}

async function hasFilms(client: XtreamClient): Promise<boolean> {
  try {
    return (await client.getList('get_vod_streams')).length > 0;
  } catch {
    // An account without films is a good one too.
    return false;
  }
}

async function whyEmpty(
  client: XtreamClient,
): Promise<Pick<SourceValidationResult, 'message' | 'errorCode'>> {
  if (await xtreamAccountExpired(client)) {
    return { message: 'Xtream account has expired.', errorCode: 'ACCOUNT_EXPIRED' };
  }
  const message = 'Xtream authentication failed or no live/VOD content returned.';
  return { message, errorCode: 'AUTH_FAILED' };
}

async function xtreamAccountConnections(
  client: XtreamClient,
): Promise<Pick<SourceValidationResult, 'activeConnections' | 'maxConnections'>> {
  const account = await client.getAccount();
  return {
    activeConnections: nonNegativeInt(account?.['active_cons']),
    maxConnections: nonNegativeInt(account?.['max_connections']),
  };
}

async function xtreamAccountExpired(client: XtreamClient): Promise<boolean> {
  const account = await client.getAccount();
  return account !== undefined && isExpired(account);
}
