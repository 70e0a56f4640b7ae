import type { HostHttp } from '../../platform/host/http.ts';
import type { HostSecrets } from '../../platform/host/secrets.ts';
import { readText } from '../../platform/http/read_body.ts';
import { defineJob } from '../../platform/jobs/job.ts';
import { objectMember } from '../../platform/json/json_object.ts';
import { type AuthTokens, parseAuthTokens } from '../session/auth_tokens.ts';
import { NO_TOKENS, ROOM_KEY, textsOf, tokensIn } from '../session/stored_tokens.ts';
import { isSuccess, parseJsonObject } from './read_answer.ts';
import { REQUEST_LIMITS } from './request_limits.ts';

const ROOM_LENGTH = 4096;
const STORE_ATTEMPTS = 5;
const STORE_PAUSE_MS = 1000;

export interface RenewalRequest {
  readonly backendUrl: string;
  /** The one that the caller knows; the job renews the stored one. */
  readonly refreshToken: string;
}

/** What the backend answered. */
export interface Renewal {
  readonly status: number;
  readonly body: string;
  /** Whether the new pair, if there is one, lies among the secrets. */
  readonly isStored: boolean;
}

/**
 * Buys a new pair of tokens for the stored one, and stores it: a refresh token is good once, and the
 * page that wanted this may be gone before the answer comes. None where no pair is stored.
 */
export const renewSessionJob = defineJob(
  'renew-session',
  async ({ http, secrets }, { backendUrl }: RenewalRequest): Promise<Renewal | null> => {
    const used = tokensIn(await secrets.readAll());
    if (!used) return null;
    // Once the backend has seen the old pair there must be room for the new one. Only another text is written.
    const room = `${Date.now()}`.padEnd(ROOM_LENGTH);
    if (!(await secrets.change({ [ROOM_KEY]: room }, textsOf(used)))) return null;
    const renewal = await requestRenewal(http, { backendUrl, refreshToken: used.refreshToken });
    if (!isSuccess(renewal.status)) return renewal;
    const next = readRenewedTokens(renewal, new Date());
    return { ...renewal, isStored: await replaceTokens(secrets, used, next) };
  },
);

/** The same for a pair that is stored nowhere. */
export async function requestRenewal(
  http: HostHttp,
  { backendUrl, refreshToken }: RenewalRequest,
): Promise<Renewal> {
  const response = await http.send({
    method: 'POST',
    url: `${backendUrl}/v1/auth/refresh`,
    headers: { 'Content-Type': 'application/json' },
    body: JSON.stringify({ refresh_token: refreshToken }),
    limits: REQUEST_LIMITS,
    gzip: true,
  });
  const body = await readText(response, { lenient: true });
  return { status: response.status, body, isStored: false };
}

export function readRenewedTokens({ body }: Renewal, now: Date): AuthTokens {
  return parseAuthTokens(objectMember(parseJsonObject(body), 'tokens'), now);
}

/** Whoever signed out or in meanwhile stays so. */
async function replaceTokens(
  secrets: HostSecrets,
  used: AuthTokens,
  next: AuthTokens,
): Promise<boolean> {
  for (let attempt = 1; attempt <= STORE_ATTEMPTS; attempt++) {
    try {
      await secrets.change({ ...NO_TOKENS, ...textsOf(next) }, textsOf(used));
      return true;
    } catch {
      // The disk may be full for a moment.
      await new Promise((resolve) => setTimeout(resolve, STORE_PAUSE_MS));
    }
  }
  // The backend takes the old one no more.
  await secrets.change(NO_TOKENS, textsOf(used)).catch(() => undefined);
  return false;
}
