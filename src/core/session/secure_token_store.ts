import { isHostFailure } from '../../platform/host/errors.ts';
import type { Host } from '../../platform/host/host.ts';
import { runJob } from '../../platform/jobs/run_job.ts';
import { provider } from '../../platform/providers/providers.ts';
import { type Renewal, type RenewalRequest, renewSessionJob } from '../backend/renew_session.ts';
import { hostProvider } from '../environment/host_provider.ts';
import { AppErrorReporter } from '../reporting/report_handled_error.ts';
import { type KeyValueStore, keyValueStoreProvider } from '../storage/key_value_store.ts';
import { createWorkQueue } from '../storage/work_queue.ts';
import type { AuthTokens } from './auth_tokens.ts';
import { NO_TOKENS, textsOf, TOKEN_KEYS, tokensIn } from './stored_tokens.ts';

/** Copies in the preferences, left by earlier versions: they are moved to the secrets, never written. */
const FALLBACK_PREFIX = 'secure.session.fallback.';

type StoredTexts = Readonly<Record<string, string | undefined>>;

export type TokenStore = Pick<
  SecureTokenStore,
  'readTokens' | 'saveTokens' | 'renewTokens' | 'clear'
>;

/** Keeps the session tokens between runs. Its operations run one after the other. */
export class SecureTokenStore {
  private readonly runSerialised = createWorkQueue();
  /** False where only its owner knows the newest pair: what is stored, if anything, is older. */
  private isSaved = true;

  constructor(
    private readonly host: Pick<Host, 'secrets' | 'jobs'>,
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

  /** Has the stored pair renewed and replaced, with or without this page. None where nothing newest is stored. */
  async renewTokens(request: RenewalRequest): Promise<Renewal | null> {
    const isSaved = await this.runSerialised(async () => this.isSaved);
    return isSaved ? runJob(this.host, renewSessionJob, request, { isShared: true }) : null;
  }

  clear(): Promise<void> {
    return this.runSerialised(async () => {
      await this.preferences.loadSharedPreferences();
      try {
        await this.host.secrets.change(NO_TOKENS);
      } catch (error) {
        AppErrorReporter.report(error, 'secure_storage_clear_session');
      }
      await this.removeFallback();
    });
  }

  private async readSecrets(): Promise<StoredTexts> {
    try {
      return await this.host.secrets.readAll();
    } catch (error) {
      AppErrorReporter.report(error, 'secure_storage_read_session');
      // Whoever is signed in must not be taken for a guest: the key ring may open later.
      if (isHostFailure(error, 'SECRETS_UNAVAILABLE')) throw error;
      return {};
    }
  }

  private async readFallback(): Promise<StoredTexts> {
    const read = async (key: string) =>
      [key, await this.preferences.readStoredString(FALLBACK_PREFIX + key)] as const;
    return Object.fromEntries(await Promise.all(TOKEN_KEYS.map(read)));
  }

  private async write(tokens: AuthTokens): Promise<void> {
    try {
      // In one write: a crash must not leave tokens of two pairs.
      await this.host.secrets.change({ ...NO_TOKENS, ...textsOf(tokens) });
      this.isSaved = true;
    } catch (error) {
      this.isSaved = false;
      AppErrorReporter.report(error, 'secure_storage_write_session');
      // The backend takes the pair before this one no more.
      await this.host.secrets.change(NO_TOKENS).catch(() => undefined);
    }
    await this.removeFallback();
  }

  private async removeFallback(): Promise<void> {
    const stored = await this.preferences.storedKeys();
    const left = TOKEN_KEYS.map((key) => FALLBACK_PREFIX + key).filter((key) => stored.has(key));
    await Promise.all(left.map((key) => this.preferences.removeStoredKey(key)));
  }
}

export const secureTokenStoreProvider = provider(
  (ref) => new SecureTokenStore(ref.watch(hostProvider), ref.watch(keyValueStoreProvider)),
);
