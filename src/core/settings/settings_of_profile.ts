import type { PreferenceValue } from '../../platform/host/preferences.ts';
import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';
import type { UserScope } from '../session/user_scope.ts';
import type { KeyValueStore } from '../storage/key_value_store.ts';
import { settingFields } from './setting_fields.ts';
import { syncedSettings } from './synced_settings.ts';

/** Whose values lie under the keys of the settings: none for a guest's. */
const OWNER_KEY = 'settings.profile';
/** A change was broken off: they are nobody's. */
const NOBODY = '';
/** Those of the profiles that are not in use. */
const KEPT_PREFIX = 'settings.ofProfile.v1.';
const PROFILE_KEYS = [...syncedSettings.values()].map((name) => settingFields[name].key);

type Values = ReadonlyMap<string, PreferenceValue>;
const DEFAULTS: Values = new Map();

/** Whether the settings are those of this profile. */
export async function areSettingsOf(
  preferences: KeyValueStore,
  scope: UserScope,
): Promise<boolean> {
  return (await preferences.readStoredString(OWNER_KEY)) === ownerOf(scope);
}

/** Puts the settings that follow a profile in the place of the last one's. Answers whether they changed hands. */
export async function changeSettingsProfile(
  preferences: KeyValueStore,
  scope: UserScope,
): Promise<boolean> {
  const next = ownerOf(scope);
  const owner = await preferences.readStoredString(OWNER_KEY);
  if (owner === next) return false;
  const present = await presentValues(preferences);
  await keepValues(preferences, owner, present);
  const values =
    (await keptValues(preferences, next)) ??
    (owner === undefined ? forNewcomer(present) : DEFAULTS);
  await replaceValues(preferences, next, values);
  return true;
}

/** As they are stored, for each profile on this device that is not in use. */
export async function settingsOfOtherProfiles(preferences: KeyValueStore): Promise<Values[]> {
  const owner = await preferences.readStoredString(OWNER_KEY);
  const keys = [...(await preferences.storedKeys())].filter((key) => key.startsWith(KEPT_PREFIX));
  const others = keys
    .map((key) => key.slice(KEPT_PREFIX.length))
    .filter((profile) => profile !== owner)
    .map((profile) => keptValues(preferences, profile));
  return (await Promise.all(others)).filter((values) => values !== undefined);
}

/** A guest begins with the defaults; what one set before anybody signed in stays. */
export async function forgetSettingsProfiles(
  preferences: KeyValueStore,
  accountId: string,
): Promise<void> {
  const owner = await preferences.readStoredString(OWNER_KEY);
  if (owner !== undefined) {
    await keepValues(preferences, owner, await presentValues(preferences));
    await replaceValues(preferences, NOBODY, DEFAULTS);
    await preferences.removeStoredKey(OWNER_KEY);
  }
  for (const key of await preferences.storedKeys()) {
    if (key.startsWith(`${KEPT_PREFIX}${accountId}.`)) await preferences.removeStoredKey(key);
  }
}

function ownerOf({ accountId, profileId }: UserScope): string {
  return `${accountId}.${profileId}`;
}

async function presentValues(preferences: KeyValueStore): Promise<Values> {
  const stored = await preferences.loadSharedPreferences();
  return new Map([...stored].filter(([key]) => PROFILE_KEYS.includes(key)));
}

async function keepValues(
  preferences: KeyValueStore,
  owner: string | undefined,
  values: Values,
): Promise<void> {
  if (!owner) return;
  const text = JSON.stringify(Object.fromEntries(values));
  await preferences.writeStoredString(KEPT_PREFIX + owner, text);
}

async function replaceValues(
  preferences: KeyValueStore,
  owner: string,
  values: Values,
): Promise<void> {
  await preferences.writeStoredString(OWNER_KEY, NOBODY);
  for (const key of PROFILE_KEYS) await put(preferences, key, values.get(key));
  await preferences.writeStoredString(OWNER_KEY, owner);
}

async function keptValues(preferences: KeyValueStore, owner: string): Promise<Values | undefined> {
  const text = await preferences.readStoredString(KEPT_PREFIX + owner);
  if (text === undefined) return undefined;
  const values = Object.entries(parsed(text)).filter(
    (entry): entry is [string, string | boolean] =>
      typeof entry[1] === 'string' || typeof entry[1] === 'boolean',
  );
  return new Map(values);
}

function parsed(text: string): JsonObject {
  try {
    const json: unknown = JSON.parse(text);
    return isJsonObject(json) ? json : {};
  } catch {
    // The backend has them too; a profile must open.
    return {};
  }
}

/** Whoever signs in keeps what was set before, but for what adults allowed themselves. */
function forNewcomer(present: Values): Values {
  const { key } = settingFields.showAdultContent;
  return new Map([...present].filter(([name]) => name !== key));
}

async function put(
  preferences: KeyValueStore,
  key: string,
  value: PreferenceValue | undefined,
): Promise<void> {
  const stored = (await preferences.loadSharedPreferences()).get(key);
  if (value === stored) return;
  if (value === undefined) await preferences.removeStoredKey(key);
  else if (typeof value === 'boolean') await preferences.writeStoredBool(key, value);
  else await preferences.writeStoredString(key, String(value));
}
