import { parseIsoTime } from '../../platform/time/iso_time.ts';
import { AuthTokens } from './auth_tokens.ts';

const ACCESS_TOKEN = 'session.accessToken';
const REFRESH_TOKEN = 'session.refreshToken';
const TOKEN_TYPE = 'session.tokenType';
const EXPIRES_AT = 'session.expiresAt';

/** Under which names a pair lies among the secrets. */
export const TOKEN_KEYS = [ACCESS_TOKEN, REFRESH_TOKEN, TOKEN_TYPE, EXPIRES_AT] as const;

/** Holds as much room among the secrets as the next pair may need. */
export const ROOM_KEY = 'session.room';

/** What is to be changed so that nothing of a session is left. */
export const NO_TOKENS = Object.fromEntries(
  [...TOKEN_KEYS, ROOM_KEY].map((key) => [key, null] as const),
);

export function textsOf(tokens: AuthTokens): Readonly<Record<string, string>> {
  return {
    [ACCESS_TOKEN]: tokens.accessToken,
    [REFRESH_TOKEN]: tokens.refreshToken,
    [TOKEN_TYPE]: tokens.tokenType,
    [EXPIRES_AT]: tokens.expiresAt.toISOString(),
  };
}

/** None unless the whole pair is there. */
export function tokensIn(
  stored: Readonly<Record<string, string | undefined>>,
): AuthTokens | undefined {
  const {
    [ACCESS_TOKEN]: accessToken,
    [REFRESH_TOKEN]: refreshToken,
    [TOKEN_TYPE]: tokenType,
    [EXPIRES_AT]: expiry = '',
  } = stored;
  const expiresAt = parseIsoTime(expiry);
  return accessToken === undefined ||
    refreshToken === undefined ||
    tokenType === undefined ||
    expiresAt === undefined
    ? undefined
    : new AuthTokens(accessToken, refreshToken, tokenType, expiresAt);
}
