import type { KeyValueStore } from '../storage/key_value_store.ts';
import type { SettingName } from './setting_fields.ts';
import { syncedSettings } from './synced_settings.ts';

/** Lies among the settings of a profile, and comes and goes with them. */
export const NEWER_KEY = 'settings.newerThanCopy';
const SYNCED = [...syncedSettings.values()];

type Names = readonly SettingName[];

/** The settings that are newer here than in the copy that the backend keeps of them all. */
export async function readNewerSettings(preferences: KeyValueStore): Promise<Names> {
  const names = (await preferences.readStoredString(NEWER_KEY))?.split(' ') ?? [];
  return SYNCED.filter((name) => names.includes(name));
}

export async function changeNewerSettings(
  preferences: KeyValueStore,
  change: (names: Names) => Names,
): Promise<void> {
  const names = change(await readNewerSettings(preferences));
  const text = SYNCED.filter((name) => names.includes(name)).join(' ') || undefined;
  await preferences.changeWhetherStoredOrNot([[NEWER_KEY, text]]);
}
