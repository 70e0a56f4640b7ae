import { type KeyValueStore, keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { isJsonObject, type JsonObject, objectMember } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';

const SESSION_KEY = 'account.offline.session.v1';
const BOOTSTRAP_PREFIX = 'account.offline.bootstrap.v1.';
/** Names who signed in and has yet to get the account's data. */
const SIGN_IN_KEY = 'account.unfinished_sign_in.v1';

/** What the device keeps of the account, as the backend sent it: for starts without a network. It never fails. */
export class OfflineAccountCache {
  constructor(private readonly preferences: KeyValueStore) {}

  async readUser(): Promise<JsonObject | undefined> {
    const session = await this.read(SESSION_KEY);
    return session && isJsonObject(session.user) ? session.user : undefined;
  }

  writeUser(user: JsonObject): Promise<void> {
    return this.write(SESSION_KEY, { user });
  }

  readBootstrap(userId: string): Promise<JsonObject | undefined> {
    return this.read(BOOTSTRAP_PREFIX + userId);
  }

  /** Without the sources: the device has a list of its own, and their passwords are no preference. */
  async writeBootstrap(answer: JsonObject): Promise<void> {
    const { sources: _, ...copy } = answer;
    const id = isJsonObject(answer.user) ? answer.user.id : undefined;
    if (typeof id === 'string' && id !== '') await this.write(BOOTSTRAP_PREFIX + id, copy);
  }

  /**
   * Notes a sign-in until the account's data have come, so that a start in between completes it. Who signs in
   * again finds the copies as they were, those of others go.
   */
  async beginSignIn(userId: string): Promise<void> {
    if ((await this.readUser())?.id !== userId) await this.clear();
    await this.write(SIGN_IN_KEY, { userId });
  }

  async isSignInUnfinished(userId: string): Promise<boolean> {
    return (await this.read(SIGN_IN_KEY))?.userId === userId;
  }

  endSignIn(): Promise<void> {
    return this.remove((key) => key === SIGN_IN_KEY);
  }

  clear(): Promise<void> {
    return this.remove(
      (key) => key === SESSION_KEY || key === SIGN_IN_KEY || key.startsWith(BOOTSTRAP_PREFIX),
    );
  }

  private async read(key: string): Promise<JsonObject | undefined> {
    try {
      const text = await this.preferences.readStoredString(key);
      return text === undefined ? undefined : objectMember({ copy: JSON.parse(text) }, 'copy');
    } catch (error) {
      console.warn('[Orvy][session] offline account cache unreadable:', error);
      return undefined;
    }
  }

  private async remove(isMeant: (key: string) => boolean): Promise<void> {
    try {
      const keys = [...(await this.preferences.storedKeys())];
      for (const key of keys.filter(isMeant)) await this.preferences.removeStoredKey(key);
    } catch (error) {
      console.warn('[Orvy][session] offline account cache not cleared:', error);
    }
  }

  private async write(key: string, copy: JsonObject): Promise<void> {
    try {
      await this.preferences.writeStoredString(key, JSON.stringify(copy));
    } catch (error) {
      console.warn('[Orvy][session] offline account cache not written:', error);
    }
  }
}

export const offlineAccountCacheProvider = provider(
  (ref) => new OfflineAccountCache(ref.watch(keyValueStoreProvider)),
);
