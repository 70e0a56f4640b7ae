import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { clientError, OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import type { AccountSession } from '../../core/session/account_session.ts';
import type { AuthTokens } from '../../core/session/auth_tokens.ts';
import {
  isJsonObject,
  type JsonObject,
  objectMember,
  textMember,
} from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { readAccountUser } from './account_user.ts';
import {
  type DeviceAuthorization,
  type DevicePollResult,
  readDeviceAuthorization,
} from './device_authorization.ts';
import { type OfflineAccountCache, offlineAccountCacheProvider } from './offline_account_cache.ts';
import { isServerAwayError, isSessionRefusedError } from './server_errors.ts';

/** As the backend takes them. */
export interface Credentials {
  readonly email: string;
  readonly password: string;
}

const POLL_OUTCOMES = new Map<string, 'pending' | 'slowDown' | 'expired' | 'denied'>([
  ['authorization_pending', 'pending'],
  ['slow_down', 'slowDown'],
  ['expired_token', 'expired'],
  ['access_denied', 'denied'],
]);

/** The session between the backend and this device. */
export class AuthRepository {
  constructor(
    private readonly client: ApiClient,
    private readonly cache: OfflineAccountCache,
  ) {}

  /** The backend refused what this device is signed in with. */
  get sessionEnded(): ApiClient['sessionEnded'] {
    return this.client.sessionEnded;
  }

  /** Asks the backend, and takes the device's copy when it doesn't answer. Fails when somebody signed in meanwhile. */
  async restoreSession(): Promise<AccountSession | undefined> {
    if (!(await this.client.loadTokens())) {
      const wasSignedIn = (await this.cache.readUser()) !== undefined;
      await this.cache.clear();
      // The secrets were damaged, or had no room: without a word he would look for his sources.
      if (wasSignedIn) this.client.sessionEnded.send();
      return undefined;
    }
    try {
      return await this.refreshSession();
    } catch (error) {
      return this.withoutBackend(error);
    }
  }

  /** From what this device kept; none unless all of it is there. */
  async offlineSession(): Promise<AccountSession | undefined> {
    const tokens = await this.client.loadTokens();
    const user = await this.cache.readUser();
    if (!tokens || !user) return undefined;
    try {
      return { user: readAccountUser(user), tokens, offline: true, restoredFromDevice: false };
    } catch (error) {
      console.warn('[Orvy][session] offline account unreadable:', error);
      return undefined;
    }
  }

  async signInWithPassword(credentials: Credentials, device: JsonObject): Promise<AccountSession> {
    const body = { ...credentials, ...device };
    return this.completeSignIn(await this.client.postJson('/v1/auth/login', body));
  }

  /** `legalVersion` is that of the terms which the new user accepted. */
  async registerAccount(
    credentials: Credentials,
    device: JsonObject,
    legalVersion?: string,
  ): Promise<AccountSession> {
    const legal = legalVersion === undefined ? {} : { legal_version: legalVersion };
    const body = { ...credentials, ...device, ...legal };
    return this.completeSignIn(await this.client.postJson('/v1/auth/register', body));
  }

  /** Asks for a code with which somebody can let this device in elsewhere. */
  async startDeviceSignIn(device: JsonObject): Promise<DeviceAuthorization> {
    return readDeviceAuthorization(await this.client.postJson('/v1/auth/device/init', device));
  }

  /** What has become of that code. */
  async pollDeviceSignIn(deviceCode: string): Promise<DevicePollResult> {
    const body = { device_code: deviceCode };
    const answer = await this.client.postJson('/v1/auth/device/poll', body);
    const status = textMember(answer, 'status', '');
    if (status === 'approved') {
      return { kind: 'approved', session: await this.completeSignIn(answer) };
    }
    const kind = POLL_OUTCOMES.get(status);
    if (kind) return { kind };
    throw clientError('INVALID_RESPONSE', `Unknown device poll status: ${status}`);
  }

  /** Signs this device out by itself. Answers what the backend still knows it by. */
  async forgetSession(): Promise<AuthTokens | undefined> {
    const tokens = await this.client.loadTokens();
    try {
      await this.client.clearSession();
    } finally {
      await this.cache.clear();
    }
    return tokens;
  }

  /** Tells the backend that a session which was forgotten here has ended. It never fails. */
  async logout(tokens: AuthTokens): Promise<void> {
    const client = this.client.withTokens(tokens);
    try {
      await client.postNoResult('/v1/auth/logout', undefined, { authenticated: true });
    } catch (error) {
      AppErrorReporter.report(error, 'auth_logout_remote');
    }
  }

  /** Keeps what signs this device in from now on; nothing of an answer that lacks a part. */
  private async completeSignIn(answer: JsonObject): Promise<AccountSession> {
    const tokens = this.client.parseTokens(objectMember(answer, 'tokens'));
    const user = objectMember(answer, 'user');
    const session = onlineSession(user, tokens);
    await this.cache.beginSignIn(session.user.id);
    await this.client.setTokens(tokens);
    await this.cache.writeUser(user);
    return session;
  }

  private async refreshSession(): Promise<AccountSession> {
    const { answer, tokens } = await this.client.refreshOnce({ force: true });
    const user = isJsonObject(answer.user) ? answer.user : await this.cache.readUser();
    const session = onlineSession(objectMember({ user }, 'user'), tokens);
    if (user) await this.cache.writeUser(user);
    return session;
  }

  private async withoutBackend(error: unknown): Promise<AccountSession | undefined> {
    if (error instanceof OrvyApiException && error.code === 'SESSION_REPLACED') throw error;
    if (isSessionRefusedError(error)) {
      // The client gave the refused session up; what it has now is somebody's new one.
      if (await this.client.loadTokens()) throw error;
      await this.cache.clear();
      return undefined;
    }
    if (!isServerAwayError(error)) AppErrorReporter.report(error, 'auth_restore_session_refresh');
    return this.offlineSession();
  }
}

function onlineSession(user: JsonObject, tokens: AuthTokens): AccountSession {
  return { user: readAccountUser(user), tokens, offline: false, restoredFromDevice: false };
}

export const authRepositoryProvider = provider(
  (ref) => new AuthRepository(ref.watch(apiClientProvider), ref.watch(offlineAccountCacheProvider)),
);
