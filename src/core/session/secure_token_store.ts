import type { HostSecrets } from '../../platform/host/secrets.ts';
import { provider } from '../../platform/providers/providers.ts';
import { parseIsoTime } from '../../platform/time/iso_time.ts';
import { hostProvider } from '../environment/host_provider.ts';
import { AppErrorReporter } from '../reporting/report_handled_error.ts';
import { type KeyValueStore, keyValueStoreProvider } from '../storage/key_value_store.ts';
import { createWorkQueue } from '../storage/work_queue.ts';
import { AuthTokens } from './auth_tokens.ts';

const ACCESS_TOKEN = 'session.accessToken';
const REFRESH_TOKEN = 'session.refreshToken';
const TOKEN_TYPE = 'session.tokenType';
const EXPIRES_AT = 'session.expiresAt';
const KEYS = [ACCESS_TOKEN, REFRESH_TOKEN, TOKEN_TYPE, EXPIRES_AT];
const NO_TOKENS = Object.fromEntries(KEYS.map((key) => [key, null] as const));

/** Copies in the preferences, left by earlier versions: they are moved to the secrets, never written. */
const FALLBACK_PREFIX = 'secure.session.fallback.';

type StoredTexts = Readonly<Record<string, string | undefined>>;

export type TokenStore = Pick<SecureTokenStore, 'readTokens' | 'saveTokens' | 'clear'>;

/** Keeps the session tokens between runs. Its operations run one after the other. */
export class SecureTokenStore {
  private readonly runSerialised = createWorkQueue();

  constructor(
    private readonly secrets: HostSecrets,
    private readonly preferences: KeyValueStore,
  ) {}

  readTokens(): Promise<AuthTokens | undefined> {
    return this.runSerialised(async () => {
      const secure = await this.readSecrets();
      const fallback = tokensIn(await this.readFallback());
      if (!fallback) return tokensIn(secure);
      await this.write(fallback);
      return fallback;
    });
  }

  /** Where the secrets can't be written, the failure is reported and nothing is kept. */
  saveTokens(tokens: AuthTokens): Promise<void> {
    return this.runSerialised(() => this.write(tokens));
  }

  clear(): Promise<void> {
    return this.runSerialised(async () => {
      await this.preferences.loadSharedPreferences();
      try {
        await this.secrets.change(NO_TOKENS);
      } catch (error) {
        AppErrorReporter.report(error, 'secure_storage_clear_session');
      }
      await this.removeFallback();
    });
  }

  private async readSecrets(): Promise<StoredTexts> {
    try {
      return await this.secrets.readAll();
    } catch (error) {
      AppErrorReporter.report(error, 'secure_storage_read_session');
      return {};
    }
  }

  private async readFallback(): Promise<StoredTexts> {
    const read = async (key: string) =>
      [key, await this.preferences.readStoredString(FALLBACK_PREFIX + key)] as const;
    return Object.fromEntries(await Promise.all(KEYS.map(read)));
  }

  private async write(tokens: AuthTokens): Promise<void> {
    try {
      // In one write: a crash must not leave tokens of two pairs.
      await this.secrets.change({
        [ACCESS_TOKEN]: tokens.accessToken,
        [REFRESH_TOKEN]: tokens.refreshToken,
        [TOKEN_TYPE]: tokens.tokenType,
        [EXPIRES_AT]: tokens.expiresAt.toISOString(),
      });
    } catch (error) {
      AppErrorReporter.report(error, 'secure_storage_write_session');
      // The backend takes the pair before this one no more.
      await this.secrets.change(NO_TOKENS).catch(() => undefined);
    }
    await this.removeFallback();
  }

  private async removeFallback(): Promise<void> {
    const stored = await this.preferences.storedKeys();
    const left = KEYS.map((key) => FALLBACK_PREFIX + key).filter((key) => stored.has(key));
    await Promise.all(left.map((key) => this.preferences.removeStoredKey(key)));
  }
}

export const secureTokenStoreProvider = provider(
  (ref) => new SecureTokenStore(ref.watch(hostProvider).secrets, ref.watch(keyValueStoreProvider)),
);

/** None unless the whole pair is there. */
function tokensIn(stored: StoredTexts): AuthTokens | undefined {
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
