import type { Answering, ReceivedRequest } from '../stand_in_server.ts';
import { refusal } from './answers.ts';

/** The member "tokens" of an answer. */
export interface TokenPair {
  readonly access_token: string;
  readonly refresh_token: string;
  readonly token_type: 'Bearer';
  readonly expires_in: number;
}

const LIFETIME_S = 900;

/** Who is signed in: one session a device, each with its newest pair of tokens. */
export class BackendSessions {
  /** The valid access token of each refresh token. */
  private readonly accessTokens = new Map<string, string>();
  private count = 0;

  start(): TokenPair {
    const number = ++this.count;
    const pair = { access_token: `access-${number}`, refresh_token: `refresh-${number}` };
    this.accessTokens.set(pair.refresh_token, pair.access_token);
    return { ...pair, token_type: 'Bearer', expires_in: LIFETIME_S };
  }

  /** A new pair for an old one, which ends; none when the token is unknown or was used before. */
  renew(refreshToken: unknown): TokenPair | undefined {
    return this.accessTokens.delete(String(refreshToken)) ? this.start() : undefined;
  }

  endAll(): void {
    this.accessTokens.clear();
  }

  /** Answers only who is signed in. */
  guard(answering: Answering): Answering {
    return (request) => {
      if (!this.isSignedIn(request)) return refusal(401, 'UNAUTHORIZED', 'Sign in first');
      return typeof answering === 'function' ? answering(request) : answering;
    };
  }

  private isSignedIn({ headers }: ReceivedRequest): boolean {
    const tokens = [...this.accessTokens.values()];
    return tokens.some((token) => headers.authorization === `Bearer ${token}`);
  }
}
