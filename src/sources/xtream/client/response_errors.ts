import {
  SourceAccountBlockedError,
  SourceAccountExpiredError,
  SourceAuthRejectedError,
  SourceException,
  SourceHttpStatusError,
  XtreamResponseError,
} from '../../../core/errors/source_exception.ts';
import { registerErrorClass } from '../../../platform/host/wire/wire_errors.ts';
import { isJsonObject, type JsonObject } from '../../../platform/json/json_object.ts';
import { jsonLooseInt, jsonTrimmedString, looseInt } from './json_fields.ts';

const MIB = 1_048_576;
const INVALID_FORMAT = 'Invalid response format.';
const BLOCKED = new Set(['banned', 'disabled']);

export class XtreamPayloadTooLarge extends SourceException {
  override readonly name = 'XtreamPayloadTooLarge';
  constructor(maxBytes: number) {
    const limit = Math.floor(maxBytes / MIB);
    super('PAYLOAD_TOO_LARGE', `Xtream response exceeds the ${limit} MB safety limit.`);
  }
}

/** The panel has no list of this kind, or nothing to say about it. */
export class XtreamListUnknownError extends SourceException {
  override readonly name = 'XtreamListUnknownError';
  constructor(message: string) {
    super('INVALID_RESPONSE', message);
  }
}

registerErrorClass('XtreamPayloadTooLarge', XtreamPayloadTooLarge);
registerErrorClass('XtreamListUnknownError', XtreamListUnknownError);

/** Whether a panel that answers other lists holds nothing of this kind. */
export function isUnknownList(error: unknown): boolean {
  if (error instanceof SourceHttpStatusError) return error.status === 404;
  return error instanceof XtreamListUnknownError;
}

export function invalidFormat(): XtreamResponseError {
  return new XtreamResponseError(INVALID_FORMAT);
}

export function emptyAnswer(): XtreamListUnknownError {
  return new XtreamListUnknownError(INVALID_FORMAT);
}

/** Why a panel answers with an object where it was asked for a list: it refuses, or knows no such list. */
export function refusalIn(answer: JsonObject): SourceException {
  const message = 'Expected a JSON array but received a JSON object.';
  if (Object.keys(answer).length === 0) return new XtreamListUnknownError(message);
  const account = answer['user_info'];
  if (!isJsonObject(account)) return new XtreamResponseError(message);
  return accountRefusal(account) ?? new XtreamListUnknownError(message);
}

/** Why an account can't be used; none for one that can. */
export function accountRefusal(account: JsonObject): SourceException | undefined {
  const status = jsonTrimmedString(account, 'status')?.toLowerCase() ?? '';
  if (BLOCKED.has(status)) return new SourceAccountBlockedError();
  // In seconds; panels forget to change the status.
  const endsAt = jsonLooseInt(account, 'exp_date') ?? 0;
  const isOver = endsAt > 0 && endsAt * 1000 < Date.now();
  if (status === 'expired' || isOver) return new SourceAccountExpiredError();
  const { auth } = account;
  return auth === false || looseInt(auth) === 0 ? new SourceAuthRejectedError() : undefined;
}
