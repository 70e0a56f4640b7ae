import type { PreferenceValue } from '../../platform/host/preferences.ts';
import { isJsonObject, type JsonObject } from '../../platform/json/json_object.ts';
import type { UserScope } from '../session/user_scope.ts';
import type { KeyValueStore, PreferenceChange } from '../storage/key_value_store.ts';
import { NEWER_KEY } from './newer_settings.ts';
import { settingFields } from './setting_fields.ts';
import { syncedSettings } from './synced_settings.ts';

/** Whose values lie under the keys of the settings: none for a guest's. */
const OWNER_KEY = 'settings.profile';
/** A change was broken off: they are nobody's. */
const NOBODY = '';
/** Those of the profiles that are not in use. */
const KEPT_PREFIX = 'settings.ofProfile.v1.';
const PROFILE_KEYS = [
  ...[...syncedSettings.values()].map((name) => settingFields[name].key),
  NEWER_KEY,
];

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
  const values =
    (await keptValues(preferences, next)) ??
    (owner === undefined ? forNewcomer(present) : DEFAULTS);
  // A profile opens also on a full disk, and never with the settings of another one.
  await preferences.changeWhetherStoredOrNot([
    ...keeping(owner, present),
    ...replacing(present, next, values),
  ]);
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
    const present = await presentValues(preferences);
    await preferences.changeWhetherStoredOrNot([
      ...keeping(owner, present),
      ...replacing(present, undefined, DEFAULTS),
    ]);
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

function keeping(owner: string | undefined, values: Values): PreferenceChange[] {
  return owner ? [[KEPT_PREFIX + owner, JSON.stringify(Object.fromEntries(values))]] : [];
}

/** In this order, so that values are nobody's while they change hands. */
function replacing(present: Values, owner: string | undefined, values: Values): PreferenceChange[] {
  const changed = PROFILE_KEYS.filter((key) => values.get(key) !== present.get(key));
  return [
    [OWNER_KEY, NOBODY],
    ...changed.map((key): PreferenceChange => [key, values.get(key)]),
    [OWNER_KEY, owner],
  ];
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
  // An earlier version leaves the note of what is newer behind when somebody signs out.
  const left = [settingFields.showAdultContent.key, NEWER_KEY];
  return new Map([...present].filter(([key]) => !left.includes(key)));
}
