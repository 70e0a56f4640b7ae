import { clientError } from '../../core/backend/orvy_api_exception.ts';
import type { AccountSession } from '../../core/session/account_session.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';

const DEFAULT_INTERVAL_S = 5;

/** What a TV shows, so that somebody lets it in on a phone. */
export interface DeviceAuthorization {
  /** For the backend alone. */
  readonly deviceCode: string;
  readonly userCode: string;
  /** The address to type. */
  readonly verificationUri: string;
  /** The same with the code in it. */
  readonly verificationUriComplete: string;
  /** How long to wait before each question. */
  readonly intervalMs: number;
}

export type DevicePollResult =
  | { readonly kind: 'pending' | 'slowDown' | 'expired' | 'denied' }
  | { readonly kind: 'approved'; readonly session: AccountSession };

export function readDeviceAuthorization(json: JsonObject): DeviceAuthorization {
  const { interval } = json;
  const verificationUri = requiredField(json, 'verification_uri', readUri);
  return {
    deviceCode: requiredField(json, 'device_code', readText),
    userCode: requiredField(json, 'user_code', readText),
    verificationUri,
    verificationUriComplete: readUri(json['verification_uri_complete']) ?? verificationUri,
    intervalMs:
      1000 *
      (typeof interval === 'number' && interval > 0 ? Math.trunc(interval) : DEFAULT_INTERVAL_S),
  };
}

function requiredField(
  json: JsonObject,
  name: string,
  read: (value: unknown) => string | undefined,
): string {
  const value = read(json[name]);
  if (value === undefined) {
    throw clientError('INVALID_RESPONSE', `Missing device authorization field: ${name}`);
  }
  return value;
}

function readText(value: unknown): string | undefined {
  return typeof value === 'string' && value.trim() !== '' ? value : undefined;
}

/** With a scheme: a phone must be able to open it. */
function readUri(value: unknown): string | undefined {
  const text = readText(value)?.trim();
  return text !== undefined && URL.canParse(text) ? text : undefined;
}
