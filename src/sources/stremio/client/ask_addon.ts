/*
 * Asks one address of an addon and hands back the JSON object it answers with, or throws. The
 * status is checked first; then the body is read up to a limit, decoded by the charset its header
 * declares, and parsed. What fails on that way passes through one function, which adds the address
 * and the cause to errors that aren't the app's own.
 */
import { errorText } from '../../../core/errors/error_text.ts';
import { SourceException, SourceHttpStatusError } from '../../../core/errors/source_exception.ts';
import type { HostHttp, HttpResponse } from '../../../platform/host/http.ts';
import { dropBody, parseBody, readBytes } from '../../../platform/http/read_body.ts';
import { isJsonObject, type JsonObject } from '../../../platform/json/json_object.ts';
import { askSource } from '../../adapters/ask_source.ts';
import type { SourceRequestOptions } from '../../adapters/source_request_options.ts';
import { StremioAddonNotFoundError, StremioRequestException } from './stremio_errors.ts';

/** Thousands of streams or episodes take a tenth of it. */
const MAX_ANSWER_BYTES = 16 * 1024 * 1024;
const CHARSET = /;\s*charset\s*=\s*"?([^\s;"]+)/i;

/** The JSON object at an address of an addon. */
export async function askAddon(
  http: HostHttp,
  url: string,
  { userAgent, timeoutMs }: SourceRequestOptions,
): Promise<JsonObject> {
  let answer: unknown;
  try {
    const request = { url, userAgent, timeoutMs };
    const response = await askSource(http, request, { totalMs: timeoutMs });
    // Has to come before the body is read, or an error page would be parsed as an answer. The 404
    // error extends SourceException, so the catch below lets it through unchanged and callers can
    // still tell it by its class.
    await checkStatus(response, url);
    answer = parseBody(await declaredText(response));
  } catch (error) {
    throw requestFailed(url, error);
  }
  if (isJsonObject(answer)) return answer;
  throw new SourceException('INVALID_RESPONSE', `Unexpected response format for ${url}`);
}

/** What the app's own errors say stays; of all others the code tells what happened. */
export function requestFailed(url: string, error: unknown): Error {
  if (error instanceof SourceException) return error;
  const code = error instanceof Error && 'code' in error ? error.code : undefined;
  const detail = typeof code === 'string' ? `${errorText(error)} (${code})` : errorText(error);
  return new StremioRequestException(`Request failed for ${url}: ${detail}`, { cause: error });
}

async function checkStatus(response: HttpResponse, url: string): Promise<void> {
  if (response.status === 200) return;
  await dropBody(response);
  if (response.status === 404) throw new StremioAddonNotFoundError();
  throw new SourceHttpStatusError(response.status, { address: url });
}

async function declaredText(response: HttpResponse): Promise<string> {
  // Without the header the pattern runs on an empty text and the charset stays undefined. From
  // `application/json; charset="latin1"` it takes latin1, without the quotes.
  const [, charset] = CHARSET.exec(response.headers['content-type'] ?? '') ?? [];
  return decoderFor(charset).decode(await readBytes(response, { maxBytes: MAX_ANSWER_BYTES }));
}

function decoderFor(charset: string | undefined): TextDecoder {
  try {
    // An undefined label means UTF-8; an unknown one makes the constructor throw.
    return new TextDecoder(charset);
  } catch {
    // An encoding that nobody knows is most likely a misspelt UTF-8.
    return new TextDecoder();
  }
}
