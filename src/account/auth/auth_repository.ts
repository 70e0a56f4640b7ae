import type { ApiClient } from '../../core/backend/api_client.ts';
import { apiClientProvider } from '../../core/backend/api_client_provider.ts';
import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { AppErrorReporter } from '../../core/reporting/report_handled_error.ts';
import type { AccountSession } from '../../core/session/account_session.ts';
import type { AuthTokens } from '../../core/session/auth_tokens.ts';
import { isJsonObject, objectMember } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { readAccountUser } from './account_user.ts';
import { type OfflineAccountCache, offlineAccountCacheProvider } from './offline_account_cache.ts';
import { isServerAwayError, isSessionRefusedError } from './server_errors.ts';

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
      await this.cache.clear();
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

  private async refreshSession(): Promise<AccountSession> {
    const { answer, tokens } = await this.client.refreshOnce({ force: true });
    const user = isJsonObject(answer.user) ? answer.user : await this.cache.readUser();
    const session = {
      user: readAccountUser(objectMember({ user }, 'user')),
      tokens,
      offline: false,
      restoredFromDevice: false,
    };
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

export const authRepositoryProvider = provider(
  (ref) => new AuthRepository(ref.watch(apiClientProvider), ref.watch(offlineAccountCacheProvider)),
);
