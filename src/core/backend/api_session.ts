/*
 * Holds the current pair of tokens in memory over a store and trades it for a new one when asked.
 * Everything known of a pair sits in one session object; signing in, signing out and a finished
 * refresh replace that object instead of changing it. Work that awaited something therefore
 * compares what it began with against the current session before it keeps or clears anything.
 * `refreshOnce` leads through the pause check, then the store's own renewal or a direct request,
 * and ends in new tokens, a cleared session or a pause.
 */
import type { HostHttp } from '../../platform/host/http.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';
import { type Clock, isWithin } from '../environment/clock.ts';
import { AppErrorReporter } from '../reporting/report_handled_error.ts';
import { type AuthTokens, parseAuthTokens } from '../session/auth_tokens.ts';
import type { TokenStore } from '../session/secure_token_store.ts';
import { clientError, type OrvyApiException } from './orvy_api_exception.ts';
import { apiExceptionFromResponse, isSuccess, parseJsonObject } from './read_answer.ts';
import { readRenewedTokens, type Renewal, requestRenewal } from './renew_session.ts';

const FIRST_DELAY_MS = 5_000;
/**
 * The pause doubles with each failure: 5 s after the first, 10 s after the second, up to 5000 * 2
 * ** 6 = 320 s from the seventh on.
 */
const MAX_FAILURES = 7;

export interface ApiSessionOptions {
  readonly httpClient: HostHttp;
  readonly tokenStore: TokenStore;
  /** The backend's address without a slash at its end. */
  readonly baseUrl: () => Promise<string>;
  readonly clock: Clock;
}

export interface RefreshOptions {
  /** Asks the backend although it failed a moment ago. */
  readonly force?: boolean;
}

export interface RefreshResult {
  /** The whole answer: it also tells who is signed in. */
  readonly answer: JsonObject;
  readonly tokens: AuthTokens;
}

/** All that is known of one pair of tokens. A new pair, or none, starts afresh. */
interface KnownSession {
  tokens?: AuthTokens;
  reading?: Promise<AuthTokens | undefined>;
  refresh?: Promise<RefreshResult>;
  failures: number;
  failedAt?: Date;
}

/** The tokens of this device: kept, refreshed once for all who need it, given up when refused. */
export class ApiSession {
  /** The backend refused the stored session. */
  readonly sessionEnded = new Broadcast();
  readonly httpClient: HostHttp;
  protected readonly baseUrl: () => Promise<string>;
  protected readonly clock: Clock;
  private readonly tokenStore: TokenStore;
  private session: KnownSession = { failures: 0 };

  constructor({ httpClient, tokenStore, baseUrl, clock }: ApiSessionOptions) {
    this.httpClient = httpClient;
    this.tokenStore = tokenStore;
    this.baseUrl = baseUrl;
    this.clock = clock;
  }

  async loadTokens(): Promise<AuthTokens | undefined> {
    const { session } = this;
    if (!session.tokens) {
      // Concurrent callers share one read. It is forgotten afterwards, so a failed read or an
      // empty store is read again at the next call.
      session.reading ??= this.tokenStore.readTokens();
      try {
        session.tokens = await session.reading;
      } finally {
        session.reading = undefined;
      }
    }
    // A sign-in or sign-out may have come while the store was read.
    return this.session === session ? session.tokens : this.loadTokens();
  }

  async requireSession(): Promise<AuthTokens> {
    const tokens = await this.loadTokens();
    if (!tokens) throw missingSession();
    return tokens;
  }

  async setTokens(tokens: AuthTokens): Promise<void> {
    // Memory changes before the store is awaited, so a refresh under way for the old pair can tell
    // at once that it is outdated.
    this.session = { tokens, failures: 0 };
    await this.tokenStore.saveTokens(tokens);
  }

  async clearSession(): Promise<void> {
    this.session = { failures: 0 };
    await this.tokenStore.clear();
  }

  parseTokens(json: JsonObject): AuthTokens {
    return parseAuthTokens(json, this.clock());
  }

  /** Callers that come while a refresh is under way share it. */
  async refreshOnce(options?: RefreshOptions): Promise<RefreshResult> {
    // The refresh takes its tokens from memory, so they must be loaded before the session is
    // picked up.
    await this.loadTokens();
    const { session } = this;
    // Only the options of the caller who starts the refresh count: `force` has no effect on one
    // already running.
    session.refresh ??= this.refreshTokens(session, options).finally(() => {
      session.refresh = undefined;
    });
    return session.refresh;
  }

  private async refreshTokens(
    session: KnownSession,
    { force = false }: RefreshOptions = {},
  ): Promise<RefreshResult> {
    const { tokens } = session;
    if (!tokens) throw missingSession();
    if (!force && this.isPausing(session)) {
      throw clientError('REFRESH_BACKOFF', 'Session refresh deferred after a failure');
    }
    // A refresh that got no answer counts as a failure too. It is noted on the session it began
    // with, so a newer pair isn't made to wait.
    const renewal = await this.renew(tokens).catch((error: unknown) => {
      this.bumpRefreshBackoff(session);
      throw error;
    });
    const { status, body } = renewal;
    if (isSuccess(status)) return this.keepRefreshed(tokens, renewal);

    const error = apiExceptionFromResponse(status, body);
    // Only a 401 or 403 from the backend itself ends the session; a 500 or a proxy's page leaves
    // the tokens in place and starts the pause.
    if (error.isRefusal) await this.onSessionRefused(tokens, error);
    else this.bumpRefreshBackoff(session);
    throw error;
  }

  private async renew(tokens: AuthTokens): Promise<Renewal> {
    const { refreshToken } = tokens;
    const request = { backendUrl: await this.baseUrl(), refreshToken };
    const renewal = await this.tokenStore.renewTokens(request);
    // Null means the store renewed nothing, so the token in memory is sent directly, unless the
    // session changed during the wait.
    if (renewal) return renewal;
    await this.requireKept(tokens);
    return requestRenewal(this.httpClient, request);
  }

  private async keepRefreshed(used: AuthTokens, renewal: Renewal): Promise<RefreshResult> {
    const tokens = readRenewedTokens(renewal, this.clock());
    // Keeping them would undo a sign-out, or overwrite a newer sign-in.
    await this.requireKept(used);
    this.session = { tokens, failures: 0 };
    if (!renewal.isStored) await this.tokenStore.saveTokens(tokens);
    return { answer: parseJsonObject(renewal.body), tokens };
  }

  private async onSessionRefused(used: AuthTokens, error: OrvyApiException): Promise<void> {
    if (!this.isStillKept(used)) return;
    await this.clearSession();
    AppErrorReporter.report(error, 'auth_session_refused');
    // Sent last, when memory and store are already cleared.
    this.sessionEnded.send();
  }

  private async requireKept(used: AuthTokens): Promise<void> {
    if (this.isStillKept(used)) return;
    throw (await this.loadTokens())
      ? clientError('SESSION_REPLACED', 'Session changed during its refresh')
      : missingSession();
  }

  private isStillKept({ refreshToken }: AuthTokens): boolean {
    return this.session.tokens?.refreshToken === refreshToken;
  }

  private bumpRefreshBackoff(session: KnownSession): void {
    session.failures = Math.min(session.failures + 1, MAX_FAILURES);
    session.failedAt = this.clock();
  }

  private isPausing({ failures, failedAt }: KnownSession): boolean {
    // Before any failure the exponent is -1, but `failedAt` is undefined then and no pause
    // applies.
    const delayMs = FIRST_DELAY_MS * 2 ** (failures - 1);
    return failedAt !== undefined && isWithin(delayMs, failedAt, this.clock());
  }
}

function missingSession(): OrvyApiException {
  return clientError('UNAUTHENTICATED', 'Missing session');
}
