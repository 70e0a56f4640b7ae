import { parseBody } from '../../platform/http/read_body.ts';
import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';
import { clientError, OrvyApiException } from './orvy_api_exception.ts';

export function isSuccess(status: number): boolean {
  return status >= 200 && status <= 299;
}

/** Reads a successful answer; one without content is an empty object. */
export function parseJsonObject(body: string): JsonObject {
  const json = body.trim() === '' ? {} : parseBody(body);
  if (!isJsonObject(json)) throw clientError('INVALID_RESPONSE', 'Expected JSON object');
  return json;
}

/** Reads any other answer: the backend's own error, or what a server in front of it says. */
export function apiExceptionFromResponse(status: number, body: string): OrvyApiException {
  const error = errorIn(body);
  if (!error) {
    const isForeign = isPage(body);
    return new OrvyApiException(`HTTP_${status}`, body || 'Request failed', { status, isForeign });
  }
  const { code, message, details } = error;
  return new OrvyApiException(wording(code, `HTTP_${status}`), wording(message, 'Request failed'), {
    status,
    details: isJsonObject(details) ? details : undefined,
  });
}

/** Whatever its status says: the backend has none. */
export function isPage(body: string): boolean {
  return body.trimStart().startsWith('<');
}

function errorIn(body: string): JsonObject | undefined {
  try {
    const json = parseBody(body);
    return isJsonObject(json) && isJsonObject(json.error) ? json.error : undefined;
  } catch {
    return undefined; // a text or a page: it is shown as it is
  }
}

function wording(value: unknown, otherwise: string): string {
  return typeof value === 'string' || typeof value === 'number' ? String(value) : otherwise;
}
