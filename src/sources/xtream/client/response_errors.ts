import {
  SourceAccountExpiredError,
  SourceAuthRejectedError,
  SourceException,
  XtreamResponseError,
} from '../../../core/errors/source_exception.ts';
import { registerErrorClass } from '../../../platform/host/wire/wire_errors.ts';
import { isJsonObject, type JsonObject } from '../../../platform/json/json_object.ts';
import { looseInt } from './json_fields.ts';

const MIB = 1_048_576;

export class XtreamPayloadTooLarge extends SourceException {
  override readonly name = 'XtreamPayloadTooLarge';
  constructor(maxBytes: number) {
    const limit = Math.floor(maxBytes / MIB);
    super('PAYLOAD_TOO_LARGE', `Xtream response exceeds the ${limit} MB safety limit.`);
  }
}

registerErrorClass('XtreamPayloadTooLarge', XtreamPayloadTooLarge);

export function invalidFormat(): XtreamResponseError {
  return new XtreamResponseError('Invalid response format.');
}

/** Why a panel answers with an object where it was asked for a list: its way of refusing. */
export function refusalIn(answer: JsonObject): SourceException {
  const account = answer['user_info'];
  if (isJsonObject(account)) {
    if (isExpired(account)) return new SourceAccountExpiredError();
    const { auth } = account;
    if (auth === false || looseInt(auth) === 0) return new SourceAuthRejectedError();
  }
  return new XtreamResponseError('Expected a JSON array but received a JSON object.');
}

export function isExpired({ status }: JsonObject): boolean {
  return typeof status === 'string' && status.trim().toLowerCase() === 'expired';
}
