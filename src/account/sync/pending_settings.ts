import type { SyncQueueStore } from '../../core/outbox/sync_queue_store.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import type { SettingName } from '../../core/settings/setting_fields.ts';
import { syncedSettings } from '../../core/settings/synced_settings.ts';
import { recordKey } from './handlers/settle_changes.ts';

/** The settings that were changed here and wait to be sent, by their names at the backend. */
export async function pendingSettings(
  queue: SyncQueueStore,
  scope: UserScope,
): Promise<ReadonlyMap<string, SettingName>> {
  const pendingKeys = await queue.pendingKeys(scope);
  const isPending = (fieldKey: string): boolean =>
    pendingKeys.has(recordKey('setting', { field_key: fieldKey }));
  return new Map([...syncedSettings].filter(([fieldKey]) => isPending(fieldKey)));
}
