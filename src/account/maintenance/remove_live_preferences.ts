import type { KeyValueStore } from '../../core/storage/key_value_store.ts';
import { LIVE_HISTORY_PREFIXES } from '../../live/history/live_history_repository.ts';

const GROUPS = ['live.groupPreferences.v1.', 'live.groupPreferences.dirty.v1.'];

/** Removes which live groups were hidden or ordered, by whomever. */
export function removeGroupPreferences(preferences: KeyValueStore): Promise<void> {
  return removeKeys(preferences, GROUPS);
}

/**
 * Removes what an account chose and watched of live television, and what guests watched before it: the id
 * of a playlist's channel is its address, password included.
 */
export function removeLivePreferences(
  preferences: KeyValueStore,
  accountId: string,
): Promise<void> {
  const ofAccount = [...GROUPS, ...LIVE_HISTORY_PREFIXES].map((prefix) => `${prefix}${accountId}.`);
  const ofGuests = LIVE_HISTORY_PREFIXES.map((prefix) => `${prefix}unscoped`);
  return removeKeys(preferences, [...ofAccount, ...ofGuests]);
}

async function removeKeys(preferences: KeyValueStore, prefixes: readonly string[]): Promise<void> {
  for (const key of await preferences.storedKeys()) {
    if (prefixes.some((prefix) => key.startsWith(prefix))) await preferences.removeStoredKey(key);
  }
}
