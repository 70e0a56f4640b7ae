import { type JsonObject, numberMember, textMember } from '../../platform/json/json_object.ts';

const DEFAULT_LIFETIME_S = 900;

/** What signs this device in: a short-lived token for requests, and one that buys the next pair. */
export class AuthTokens {
  constructor(
    readonly accessToken: string,
    readonly refreshToken: string,
    readonly tokenType: string,
    readonly expiresAt: Date,
  ) {}

  isExpired(now: Date): boolean {
    return now > this.expiresAt;
  }
}

/** Reads the "tokens" of a backend answer that arrived now. */
export function parseAuthTokens(json: JsonObject, now: Date): AuthTokens {
  const lifetimeS = Math.trunc(numberMember(json, 'expires_in', DEFAULT_LIFETIME_S));
  return new AuthTokens(
    textMember(json, 'access_token', ''),
    textMember(json, 'refresh_token', ''),
    textMember(json, 'token_type', 'Bearer'),
    new Date(now.getTime() + lifetimeS * 1000),
  );
}
