import type { HostPreferences, PreferenceValue } from '../../platform/host/preferences.ts';
import { provider } from '../../platform/providers/providers.ts';
import { hostProvider } from '../environment/host_provider.ts';

type Preferences = Map<string, PreferenceValue>;

/** The app's preferences. All are loaded at the first call and kept; a write ends when it is safe on disk. */
export class KeyValueStore {
  private loading: Promise<Preferences> | undefined;

  constructor(private readonly preferences: HostPreferences) {}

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
    return this.write(key, value);
  }

  async writeStoredInt(key: string, value: number): Promise<void> {
    if (!Number.isSafeInteger(value)) throw new TypeError(`"${key}" takes whole numbers only.`);
    await this.write(key, value);
  }

  writeStoredBool(key: string, value: boolean): Promise<void> {
    return this.write(key, value);
  }

  removeStoredKey(key: string): Promise<void> {
    return this.change(key, undefined, () => this.preferences.remove(key));
  }

  async storedKeys(): Promise<ReadonlySet<string>> {
    return new Set((await this.loadSharedPreferences()).keys());
  }

  private async read(key: string): Promise<PreferenceValue | undefined> {
    return (await this.loadSharedPreferences()).get(key);
  }

  private write(key: string, value: PreferenceValue): Promise<void> {
    return this.change(key, value, () => this.preferences.write(key, value));
  }

  private async change(
    key: string,
    next: PreferenceValue | undefined,
    store: () => Promise<void>,
  ): Promise<void> {
    const values = await this.loadSharedPreferences();
    const before = values.get(key);
    put(values, key, next);
    try {
      await store();
    } catch (error) {
      // What is not on disk must not be believed, unless a later change came already.
      if (values.get(key) === next) put(values, key, before);
      throw error;
    }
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
