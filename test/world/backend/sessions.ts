import type { Answer, Answering, ReceivedRequest } from '../stand_in_server.ts';
import type { BackendAccount, BackendProfile } from './account.ts';
import { refusal } from './answers.ts';

/** The member "tokens" of an answer. */
export interface TokenPair {
  readonly access_token: string;
  readonly refresh_token: string;
  readonly token_type: 'Bearer';
  readonly expires_in: number;
}

/** A device that is signed in. */
export interface BackendSession {
  readonly id: number;
  readonly account: BackendAccount;
  readonly deviceId: string;
  readonly deviceName: string;
  readonly firstSeenAt: string;
  lastSeenAt: string;
  /** How many event streams it listens to. */
  streams: number;
  /** Only the select request tells it. */
  profile?: BackendProfile;
}

/** As it names itself when it signs in. */
export interface DeviceNames {
  readonly device_id?: unknown;
  readonly device_name?: unknown;
}

type SessionAnswering = (
  request: ReceivedRequest,
  session: BackendSession,
) => Answer | Promise<Answer>;
type ProfileAnswering = (
  request: ReceivedRequest,
  session: BackendSession & { profile: BackendProfile },
) => Answer | Promise<Answer>;

interface Tokens {
  readonly session: BackendSession;
  readonly accessToken: string;
  isExpired: boolean;
}

const LIFETIME_S = 900;

/** Who is signed in: one session a device, each with its newest pair of tokens. */
export class BackendSessions {
  /** By refresh token. */
  private readonly tokens = new Map<string, Tokens>();
  private count = 0;
  private lastId = 0;

  constructor(private readonly account: BackendAccount) {}

  start(account = this.account, { device_id, device_name }: DeviceNames = {}): TokenPair {
    const id = ++this.lastId;
    const deviceId = typeof device_id === 'string' ? device_id : `device-${id}`;
    for (const old of this.of(account)) if (old.deviceId === deviceId) this.end(old);
    const now = new Date().toISOString();
    return this.handOut({
      id,
      account,
      deviceId,
      deviceName: typeof device_name === 'string' ? device_name : 'Orvy TV',
      firstSeenAt: now,
      lastSeenAt: now,
      streams: 0,
    });
  }

  /** The devices on which the account is open. */
  of(account: BackendAccount): readonly BackendSession[] {
    const sessions = [...this.tokens.values()].map(({ session }) => session);
    return [...new Set(sessions)].filter((session) => session.account === account);
  }

  /** A new pair for an old one, which ends; none when the token is unknown or was used before. */
  renew(refreshToken: unknown): { session: BackendSession; tokens: TokenPair } | undefined {
    const known = this.tokens.get(String(refreshToken));
    if (!known) return undefined;
    this.tokens.delete(String(refreshToken));
    return { session: known.session, tokens: this.handOut(known.session) };
  }

  /** Each device must renew its tokens. */
  expireAll(): void {
    for (const tokens of this.tokens.values()) tokens.isExpired = true;
  }

  endAll(): void {
    this.tokens.clear();
  }

  end(session: BackendSession): void {
    for (const [key, tokens] of this.tokens)
      if (tokens.session === session) this.tokens.delete(key);
  }

  /** Answers only who is signed in. */
  guard(answering: Answering | SessionAnswering): Answering {
    return (request) => {
      const session = this.sessionOf(request);
      if (!session) return refusal(401, 'UNAUTHENTICATED', 'Sign in first');
      session.lastSeenAt = new Date().toISOString();
      return typeof answering === 'function' ? answering(request, session) : answering;
    };
  }

  /** Answers only devices that have selected a profile. */
  guardProfile(answering: ProfileAnswering): Answering {
    return this.guard((request, session) => {
      const { account, profile } = session;
      if (!profile || !account.profiles.includes(profile))
        return refusal(409, 'PROFILE_REQUIRED', 'Select a profile first');
      return answering(request, { ...session, profile });
    });
  }

  private handOut(session: BackendSession): TokenPair {
    const number = ++this.count;
    const accessToken = `access-${number}`;
    this.tokens.set(`refresh-${number}`, { session, accessToken, isExpired: false });
    return {
      access_token: accessToken,
      refresh_token: `refresh-${number}`,
      token_type: 'Bearer',
      expires_in: LIFETIME_S,
    };
  }

  private sessionOf({ headers }: ReceivedRequest): BackendSession | undefined {
    const tokens = [...this.tokens.values()].find(
      ({ accessToken, isExpired }) =>
        !isExpired && headers.authorization === `Bearer ${accessToken}`,
    );
    return tokens?.session;
  }
}
