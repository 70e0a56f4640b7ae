import { Address } from '../../platform/address/address.ts';
import type { PreferenceValue } from '../../platform/host/preferences.ts';
import { provider } from '../../platform/providers/providers.ts';
import { sameValue } from '../../platform/providers/same_value.ts';
import { type Clock, clockProvider } from '../environment/clock.ts';
import { type QueueSyncOp, queueSyncOpProvider } from '../outbox/queue_sync_op.ts';
import { AppErrorReporter } from '../reporting/report_handled_error.ts';
import { selectedProfileIdProvider } from '../session/selected_profile_id.ts';
import type { UserScope } from '../session/user_scope.ts';
import { type KeyValueStore, keyValueStoreProvider } from '../storage/key_value_store.ts';
import { createWorkQueue } from '../storage/work_queue.ts';
import type { AppSettings } from './app_settings.ts';
import { EpgGuide } from './epg_guide.ts';
import { changeNewerSettings, readNewerSettings } from './newer_settings.ts';
import type { SettingField, SettingJson } from './setting_field.ts';
import { settingFields, type SettingName, settingNames } from './setting_fields.ts';
import {
  areSettingsOf,
  changeSettingsProfile,
  forgetSettingsProfiles,
  settingsOfOtherProfiles,
} from './settings_of_profile.ts';
import { syncChangeOf, syncedSettings } from './synced_settings.ts';

/** Earlier versions had one guide address for all sources. */
const SINGLE_GUIDE_KEY = 'settings.globalEpgUrlOverride';
const SINGLE_GUIDE_ADOPTED_KEY = 'settings.epgGuides.migratedFromOverride';

/** Only what it names is changed, so nobody writes back what another device changed meanwhile. */
export type SettingChanges = Partial<AppSettings>;

type Stored = ReadonlyMap<string, PreferenceValue>;

/** The settings in the preferences. Its operations run one after the other. */
export class LocalSettingsStore {
  private readonly runSerialised = createWorkQueue();
  private readonly reported = new Set<SettingName>();

  constructor(
    private readonly preferences: KeyValueStore,
    private readonly clock: Clock,
    private readonly queueSyncOp: QueueSyncOp,
    private readonly isProfileInUse: () => boolean,
  ) {}

  load(): Promise<AppSettings> {
    return this.runSerialised(() => this.read());
  }

  /** Answers the settings as they are then. */
  save(changes: SettingChanges): Promise<AppSettings> {
    return this.runSerialised(async () => {
      await this.write(changes);
      return this.read();
    });
  }

  /** For changes by the user: other devices get them too. */
  saveAndQueueSync(changes: SettingChanges): Promise<AppSettings> {
    return this.runSerialised(async () => {
      for (const [name, value] of await this.write(changes, { areNewer: true })) {
        const change = syncChangeOf(name, value);
        if (change) await this.queueSyncOp(change);
      }
      return this.read();
    });
  }

  /**
   * For the backend's copy of a profile's settings: what is newer here stays, and so does everything once
   * another profile is in use. Answers the settings as they are then, if they are this profile's.
   */
  saveKeepingPendingFields(
    scope: UserScope,
    changes: SettingChanges,
    pendingFieldKeys: Iterable<string>,
  ): Promise<AppSettings | undefined> {
    const pending = [...pendingFieldKeys].map((key) => syncedSettings.get(key));
    return this.runSerialised(async () => {
      if (!(await areSettingsOf(this.preferences, scope))) return undefined;
      const kept = new Set([...pending, ...(await readNewerSettings(this.preferences))]);
      const entries = Object.entries(changes) as [SettingName, unknown][];
      await this.write(Object.fromEntries(entries.filter(([name]) => !kept.has(name))));
      return this.compareWithCopy(changes);
    });
  }

  /** For what that copy was told. What was changed since is still newer here. */
  async noteCopied(scope: UserScope, copy: AppSettings): Promise<void> {
    await this.runSerialised(async () => {
      if (await areSettingsOf(this.preferences, scope)) await this.compareWithCopy(copy);
    });
  }

  /**
   * One synchronised setting, as another device sent it. No value puts it back to its default. What the
   * backend just doesn't name is no news: its copy may have it.
   */
  async writeRemoteField(fieldKey: string, value: unknown, { isNews = true } = {}): Promise<void> {
    const name = syncedSettings.get(fieldKey);
    const json = value ?? undefined;
    if (!name || (json !== undefined && !isSettingJson(json))) return;
    await this.runSerialised(async () => {
      // The other device may tell the copy much later.
      if (isNews) await this.noteNewer([name]);
      await this.put(settingFields[name].key, json);
    });
  }

  /** To be awaited before another profile comes into use. Answers whether other settings came with it. */
  changeProfile(scope: UserScope): Promise<boolean> {
    return this.runSerialised(() => changeSettingsProfile(this.preferences, scope));
  }

  /** The guide lists of the profiles on this device that are not in use; none for a list never made. */
  guidesOfOtherProfiles(): Promise<readonly AppSettings['epgGuides'][]> {
    return this.runSerialised(async () => {
      const others = await settingsOfOtherProfiles(this.preferences);
      return others.map((stored) => this.readSetting('epgGuides', stored));
    });
  }

  /** For an account that leaves this device. */
  forgetProfiles(accountId: string): Promise<void> {
    return this.runSerialised(() => forgetSettingsProfiles(this.preferences, accountId));
  }

  private async read(): Promise<AppSettings> {
    const stored = await this.preferences.loadSharedPreferences();
    await this.adoptSingleGuide(stored);
    const entries = settingNames.map((name) => [name, this.readSetting(name, stored)]);
    return Object.fromEntries(entries) as AppSettings;
  }

  /** A damaged value costs its own setting only. */
  private readSetting<Name extends SettingName>(name: Name, stored: Stored): AppSettings[Name] {
    const field: SettingField<AppSettings[Name]> = settingFields[name];
    try {
      return field.read(stored.get(field.key));
    } catch (error) {
      if (!this.reported.has(name)) {
        this.reported.add(name);
        AppErrorReporter.report(error, `local_settings_decode_${toSnakeCase(name)}`);
      }
      return field.read(undefined);
    }
  }

  /** Answers what became different, in its stored form. */
  private async write(
    changes: SettingChanges,
    { areNewer = false } = {},
  ): Promise<[SettingName, SettingJson | undefined][]> {
    const stored = await this.preferences.loadSharedPreferences();
    const changed = settingNames.flatMap((name) => this.changeOf(name, changes, stored));
    // First: a kill must leave no change that the copy would undo.
    if (areNewer) await this.noteNewer(changed.map(([name]) => name));
    for (const [name, value] of changed) await this.put(settingFields[name].key, value);
    return changed;
  }

  private changeOf<Name extends SettingName>(
    name: Name,
    changes: SettingChanges,
    stored: Stored,
  ): [Name, SettingJson | undefined][] {
    if (!Object.hasOwn(changes, name)) return [];
    const field: SettingField<AppSettings[Name]> = settingFields[name];
    const value = field.write(changes[name] as AppSettings[Name]);
    return sameValue(value, field.write(this.readSetting(name, stored))) ? [] : [[name, value]];
  }

  private put(key: string, value: SettingJson | undefined): Promise<void> {
    if (value === undefined) return this.preferences.removeStoredKey(key);
    if (typeof value === 'boolean') return this.preferences.writeStoredBool(key, value);
    const text = typeof value === 'string' ? value : JSON.stringify(value);
    return this.preferences.writeStoredString(key, text);
  }

  private async noteNewer(names: readonly SettingName[]): Promise<void> {
    await changeNewerSettings(this.preferences, (known) => [
      ...known.filter((name) => !names.includes(name)),
      // What a guest sets gives way to what the account has, also where its session ended by itself.
      ...(this.isProfileInUse() ? names : []),
    ]);
  }

  /** What both say is no longer newer here. */
  private async compareWithCopy(copy: SettingChanges): Promise<AppSettings> {
    const settings = await this.read();
    const isCopied = (name: SettingName): boolean =>
      Object.hasOwn(copy, name) && sameValue(copy[name], settings[name]);
    await changeNewerSettings(this.preferences, (known) => known.filter((name) => !isCopied(name)));
    return settings;
  }

  private async adoptSingleGuide(stored: Stored): Promise<void> {
    const { epgGuides } = settingFields;
    const url = stored.get(SINGLE_GUIDE_KEY);
    if (stored.has(epgGuides.key) || stored.get(SINGLE_GUIDE_ADOPTED_KEY) === true) return;
    if (typeof url !== 'string' || url.trim() === '') return;
    const address = Address.parse(url.trim());
    if (address) {
      const id = `usr_${this.clock().getTime() * 1000}`;
      await this.put(
        epgGuides.key,
        epgGuides.write([EpgGuide.custom({ id, url, label: address.host })]),
      );
    }
    await this.preferences.writeStoredBool(SINGLE_GUIDE_ADOPTED_KEY, true);
  }
}

export const localSettingsStoreProvider = provider(
  (ref) =>
    new LocalSettingsStore(
      ref.watch(keyValueStoreProvider),
      ref.watch(clockProvider),
      ref.watch(queueSyncOpProvider),
      () => ref.read(selectedProfileIdProvider) !== undefined,
    ),
);

function isSettingJson(value: unknown): value is SettingJson {
  return typeof value === 'boolean' || typeof value === 'string' || Array.isArray(value);
}

function toSnakeCase(name: string): string {
  return name.replaceAll(/[A-Z]/g, (letter) => `_${letter.toLowerCase()}`);
}
