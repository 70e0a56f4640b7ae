/*
 * Writes the synced settings into the local store field by field, first those that are gone, then
 * those with a value. Both loops ask before each write whether the cycle is still current.
 */
import type { LocalSettingsStore } from '../../../core/settings/local_settings_store.ts';
import { syncedSettings } from '../../../core/settings/synced_settings.ts';
import { type RecordForm, recordKey, settleChanges } from './settle_changes.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';

interface Field {
  readonly fieldKey: string;
  readonly value?: unknown;
}

/**
 * A snapshot is compared with all synced fields instead of the stored ones, so each field it lacks
 * is reset, unless a change of it is pending.
 */
const ALL_FIELDS: readonly Field[] = [...syncedSettings.keys()].map((fieldKey) => ({ fieldKey }));

const FORM: RecordForm<Field> = {
  read({ identity, data }) {
    const { field_key: fieldKey } = identity.values;
    return typeof fieldKey === 'string' ? { fieldKey, value: data?.value } : undefined;
  },
  keyOf: ({ fieldKey }) => recordKey('setting', { field_key: fieldKey }),
};

/** The settings that follow a profile to its devices. One that is gone is back at its default. */
export function settingHandler(settings: LocalSettingsStore): SyncKindHandler {
  return {
    kind: 'setting',
    async applyChanges(changes, cycle) {
      const pendingKeys = await cycle.readPendingKeys();
      const { written, removed } = settleChanges(changes, pendingKeys, FORM, ALL_FIELDS);
      for (const { fieldKey } of removed) {
        // They are those of the profile in use.
        cycle.requireCurrent();
        // In a snapshot the field is merely absent and may never have been set, so it is no news.
        // Otherwise the backend did send a deletion.
        await settings.writeRemoteField(fieldKey, undefined, { isNews: !changes.isSnapshot });
      }
      for (const { fieldKey, value } of written) {
        cycle.requireCurrent();
        await settings.writeRemoteField(fieldKey, value);
      }
    },
  };
}
