import type { HostPreferences, PreferenceValue } from '../../platform/host/preferences.ts';
import { provider } from '../../platform/providers/providers.ts';
import { hostProvider } from '../environment/host_provider.ts';
import { createWorkQueue } from './work_queue.ts';

type Preferences = Map<string, PreferenceValue>;
/** Without a value the key goes. */
export type PreferenceChange = readonly [key: string, value: PreferenceValue | undefined];

/** The app's preferences. All are loaded at the first call and kept; a write ends when it is safe on disk. */
export class KeyValueStore {
  private loading: Promise<Preferences> | undefined;
  private readonly writing = new Map<string, Promise<void>>();
  private readonly unstored: PreferenceChange[] = [];
  private readonly runInTurn = createWorkQueue();

  constructor(private readonly preferences: Omit<HostPreferences, 'takeDamage'>) {}

  /** One load serves all who ask meanwhile; a failed one is tried again by the next call. */
  loadSharedPreferences(): Promise<Preferences> {
    this.loading ??= this.preferences.readAll().then(
      (entries) => new Map(Object.entries(entries)),
      (error: unknown) => {
        this.loading = undefined;
        throw error;
      },
    );
    return this.loading;
  }

  async readStoredString(key: string): Promise<string | undefined> {
    const value = await this.read(key);
    return value === undefined || typeof value === 'string' ? value : refuse(key, value, 'a text');
  }

  async readStoredInt(key: string): Promise<number | undefined> {
    const value = await this.read(key);
    return value === undefined || typeof value === 'number'
      ? value
      : refuse(key, value, 'a number');
  }

  async readStoredBool(key: string): Promise<boolean | undefined> {
    const value = await this.read(key);
    return value === undefined || typeof value === 'boolean' ? value : refuse(key, value, 'a flag');
  }

  writeStoredString(key: string, value: string): Promise<void> {
    return this.change(key, value);
  }

  async writeStoredInt(key: string, value: number): Promise<void> {
    if (!Number.isSafeInteger(value)) throw new TypeError(`"${key}" takes whole numbers only.`);
    await this.change(key, value);
  }

  writeStoredBool(key: string, value: boolean): Promise<void> {
    return this.change(key, value);
  }

  removeStoredKey(key: string): Promise<void> {
    return this.change(key, undefined);
  }

  /**
   * Makes changes that count from now on in any case. Those for which there is no room are stored in
   * their order before the next change of any other preference.
   */
  async changeWhetherStoredOrNot(changes: readonly PreferenceChange[]): Promise<void> {
    const values = await this.loadSharedPreferences();
    const news = changes.filter(([key, value]) => values.get(key) !== value);
    for (const [key, value] of news) put(values, key, value);
    this.unstored.push(...news);
    try {
      await this.storeRest();
    } catch (error) {
      console.warn('[Orvy] Preferences can not be stored now:', error);
    }
  }

  async storedKeys(): Promise<ReadonlySet<string>> {
    return new Set((await this.loadSharedPreferences()).keys());
  }

  private async read(key: string): Promise<PreferenceValue | undefined> {
    return (await this.loadSharedPreferences()).get(key);
  }

  private async change(key: string, next: PreferenceValue | undefined): Promise<void> {
    const values = await this.loadSharedPreferences();
    const before = values.get(key);
    // A full disk must keep nobody from what is there already.
    if (before === next) return this.writing.get(key);
    put(values, key, next);
    // By then a later change may have been stored with the rest.
    const write = this.storeRest().then(() => this.store([key, values.get(key)]));
    this.writing.set(key, write);
    try {
      await write;
    } catch (error) {
      // What is not on disk must not be believed, unless a later change came already.
      if (values.get(key) === next) put(values, key, before);
      throw error;
    } finally {
      if (this.writing.get(key) === write) this.writing.delete(key);
    }
  }

  private async storeRest(): Promise<void> {
    if (this.unstored.length === 0) return;
    await this.runInTurn(async () => {
      for (let [change] = this.unstored; change; [change] = this.unstored) {
        await this.store(change);
        this.unstored.shift();
      }
    });
  }

  private store([key, value]: PreferenceChange): Promise<void> {
    return value === undefined ? this.preferences.remove(key) : this.preferences.write(key, value);
  }
}

export const keyValueStoreProvider = provider(
  (ref) => new KeyValueStore(ref.watch(hostProvider).preferences),
);

function put(values: Preferences, key: string, value: PreferenceValue | undefined): void {
  if (value === undefined) values.delete(key);
  else values.set(key, value);
}

function refuse(key: string, value: PreferenceValue, expected: string): never {
  throw new TypeError(`The preference "${key}" holds a ${typeof value}, not ${expected}.`);
}
