import { hostProvider } from '../../core/environment/host_provider.ts';
import { type KeyValueStore, keyValueStoreProvider } from '../../core/storage/key_value_store.ts';
import { createWorkQueue } from '../../core/storage/work_queue.ts';
import type { HostSecrets } from '../../platform/host/secrets.ts';
import { isJsonObject } from '../../platform/json/json_object.ts';
import { provider } from '../../platform/providers/providers.ts';
import { SourceRecord } from '../records/source_record.ts';
import { SourcePasswords } from './source_passwords.ts';
import { ACCOUNT_KEY_PREFIX, GUEST_KEY, OLDER_KEY } from './storage_keys.ts';

type Records = readonly SourceRecord[];
type Transform = (records: Records) => Records;

/**
 * The stored lists of sources, one for each account and one for guests: in the preferences, but for
 * their passwords. Its operations run one after the other.
 */
export class SourceStorage {
  private readonly passwords: SourcePasswords;
  private readonly runSerialised = createWorkQueue();

  constructor(
    private readonly preferences: KeyValueStore,
    secrets: HostSecrets,
  ) {
    this.passwords = new SourcePasswords(secrets);
  }

  /** The first list that was ever stored: this one, that of the guest, that of earlier versions. */
  async read(key: string): Promise<Records> {
    return this.runSerialised(
      async () =>
        (await this.load(key)) ??
        (await this.load(GUEST_KEY)) ??
        (await this.load(OLDER_KEY)) ??
        [],
    );
  }

  /** What stands under this very key, if it can be read. */
  readOwn(key: string): Promise<Records> {
    return this.runSerialised(async () => (await this.load(key).catch(() => undefined)) ?? []);
  }

  /** All lists on this device, also of those who aren't signed in. Fails unless every one can be read. */
  readAll(): Promise<Records> {
    return this.runSerialised(async () => {
      const keys = [...(await this.preferences.storedKeys())];
      const guest = keys.includes(GUEST_KEY) ? GUEST_KEY : OLDER_KEY;
      const lists = keys
        .filter((key) => key === guest || key.startsWith(ACCOUNT_KEY_PREFIX))
        .map(async (key) => {
          const list: unknown = JSON.parse((await this.preferences.readStoredString(key)) || '[]');
          if (!Array.isArray(list)) throw new TypeError(`"${key}" holds no list of sources.`);
          return list.filter(isJsonObject).map((json) => SourceRecord.fromJson(json));
        });
      return (await Promise.all(lists)).flat();
    });
  }

  /**
   * Stores what the change answers, unless that is the very list it was given. What was merely found
   * out of the sources counts also where there is no room for it.
   */
  change(key: string, transform: Transform, { isFinding = false } = {}): Promise<void> {
    return this.runSerialised(async () => {
      const before = (await this.load(key)) ?? (await this.loadFirst(key));
      const after = transform(before);
      if (after === before) return;
      await this.save(key, after, isFinding);
      if (key !== GUEST_KEY) await this.removeFromGuest(leaving(before, after));
    });
  }

  /** What a guest added, or only these of it; in any case all that earlier versions stored. */
  removeGuestSources(ids?: readonly string[]): Promise<void> {
    return this.runSerialised(async () => {
      await this.preferences.removeStoredKey(OLDER_KEY);
      const records = (ids && (await this.load(GUEST_KEY).catch(() => undefined))) ?? [];
      const left = records.filter(({ id }) => !ids?.includes(id.trim()));
      if (left.length === 0) await this.remove(GUEST_KEY);
      else if (left.length < records.length) await this.save(GUEST_KEY, left);
    });
  }

  /** What a guest deleted was kept by earlier versions, with its address. Answers what goes now. */
  forgetGuestDeletions(): Promise<Records> {
    return this.runSerialised(async () => {
      const records = await this.load(GUEST_KEY);
      if (!records) return [];
      const deleted = records.filter(({ syncState }) => syncState === 'pendingDelete');
      const left = records.filter((record) => !deleted.includes(record));
      if (deleted.length > 0) await this.save(GUEST_KEY, left);
      // The guest's list has taken its place.
      await this.preferences.removeStoredKey(OLDER_KEY);
      return deleted;
    });
  }

  removeAccountSources(accountId: string): Promise<void> {
    return this.runSerialised(() => this.remove(ACCOUNT_KEY_PREFIX + accountId.trim()));
  }

  async removeAllSources(): Promise<void> {
    await this.removeGuestSources();
    for (const key of await this.preferences.storedKeys()) {
      if (key.startsWith(ACCOUNT_KEY_PREFIX)) await this.runSerialised(() => this.remove(key));
    }
  }

  /** Or what was deleted would be copied to the account again with its next sign-in. */
  private async removeFromGuest(ids: ReadonlySet<string>): Promise<void> {
    if (ids.size === 0) return;
    const records = (await this.load(GUEST_KEY)) ?? (await this.loadFirst(GUEST_KEY));
    const left = records.filter(({ id }) => !ids.has(id));
    if (left.length < records.length) await this.save(GUEST_KEY, left);
  }

  /** A guest's first change keeps what earlier versions stored; an account begins empty. */
  private async loadFirst(key: string): Promise<Records> {
    return (key === GUEST_KEY && (await this.load(OLDER_KEY))) || [];
  }

  private async load(key: string): Promise<Records | undefined> {
    const text = await this.preferences.readStoredString(key);
    if (!text) return undefined;
    const list: unknown = JSON.parse(text);
    if (!Array.isArray(list)) return [];
    const passwords = await this.passwords.readAll(key);
    return list
      .filter(isJsonObject)
      .map((json) => SourceRecord.fromJson(json))
      .map((record) => withPassword(record, passwords.get(record.id)));
  }

  private async save(key: string, records: Records, isFinding = false): Promise<void> {
    await this.passwords.keep(key, records);
    const list = records.map((record) => SourceRecord.toJson(withoutPassword(record)));
    const text = JSON.stringify(list);
    if (isFinding) await this.preferences.changeWhetherStoredOrNot([[key, text]]);
    else await this.preferences.writeStoredString(key, text);
    await this.passwords.forgetOthers(key, records);
  }

  private async remove(key: string): Promise<void> {
    await this.preferences.removeStoredKey(key);
    await this.passwords.forgetOthers(key, []);
  }
}

export const sourceStorageProvider = provider(
  (ref) => new SourceStorage(ref.watch(keyValueStoreProvider), ref.watch(hostProvider).secrets),
);

/** The ids of what is in use before a change and no more after it. */
function leaving(before: Records, after: Records): ReadonlySet<string> {
  const idsOf = (records: Records) =>
    new Set(records.filter(({ syncState }) => syncState !== 'pendingDelete').map(({ id }) => id));
  const left = idsOf(after);
  return new Set([...idsOf(before)].filter((id) => !left.has(id)));
}

/** One that still stands in the list comes from an earlier version, or a record written since. */
function withPassword(record: SourceRecord, password: string | undefined): SourceRecord {
  if (password === undefined || 'password' in record.configValues) return record;
  return { ...record, configValues: { ...record.configValues, password } };
}

function withoutPassword(record: SourceRecord): SourceRecord {
  const { password: _, ...configValues } = record.configValues;
  return { ...record, configValues };
}
