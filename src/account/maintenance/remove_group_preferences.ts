import type { KeyValueStore } from '../../core/storage/key_value_store.ts';

const PREFIXES = ['live.groupPreferences.v1.', 'live.groupPreferences.dirty.v1.'];

/** Removes which live groups were hidden or ordered; `owner` is what their keys begin with. */
export async function removeGroupPreferences(
  preferences: KeyValueStore,
  owner = '',
): Promise<void> {
  for (const key of await preferences.storedKeys()) {
    if (PREFIXES.some((prefix) => key.startsWith(prefix + owner))) {
      await preferences.removeStoredKey(key);
    }
  }
}
