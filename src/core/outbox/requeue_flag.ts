import type { UserScope } from '../session/user_scope.ts';
import type { KeyValueStore } from '../storage/key_value_store.ts';

const PREFIX = 'sync.v2.legacyRequeued.';

/** Says that all changes in a profile's rows have found their way into the outbox. */
export function requeueFlagKey({ accountId, profileId }: UserScope): string {
  return `${PREFIX}${accountId}.${profileId}`;
}

export async function forgetRequeues(preferences: KeyValueStore): Promise<void> {
  for (const key of await preferences.storedKeys()) {
    if (key.startsWith(PREFIX)) await preferences.removeStoredKey(key);
  }
}
