/*
 * Brings the group preferences in line with the backend, one source after another, the removed
 * ones first. Stored sources enter settleChanges with their id alone, which is all that a snapshot
 * needs to tell which of them are gone.
 */
import {
  decodeGroupPreferences,
  type GroupPreferences,
  type LiveGroupPreferencesRepository,
} from '../../../live/groups/live_group_preferences_repository.ts';
import { isJsonObject } from '../../../platform/json/json_object.ts';
import { type RecordForm, recordKey, settleChanges } from './settle_changes.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';

interface SourceGroups {
  readonly sourceId: string;
  readonly preferences?: GroupPreferences;
}

const FORM: RecordForm<SourceGroups> = {
  read({ identity, data, deleted }) {
    const { source_id: sourceId } = identity.values;
    if (typeof sourceId !== 'string' || sourceId === '') return undefined;
    if (deleted) return { sourceId };
    // Preferences that are no object yield no record, so nothing is decoded or written from them.
    if (!isJsonObject(data?.preferences)) return undefined;
    return { sourceId, preferences: decodeGroupPreferences(data.preferences) };
  },
  keyOf: ({ sourceId }) => recordKey('liveGroup', { source_id: sourceId }),
};

/** Which groups of live channels a profile sees. */
export function liveGroupHandler(groups: LiveGroupPreferencesRepository): SyncKindHandler {
  return {
    kind: 'liveGroup',
    async applyChanges(changes, cycle) {
      const stored = await groups.storedSources(cycle.scope);
      const pendingKeys = await cycle.readPendingKeys();
      const { written, removed } = settleChanges(
        changes,
        pendingKeys,
        FORM,
        stored.map((sourceId): SourceGroups => ({ sourceId })),
      );
      const gone = removed.map(({ sourceId }): SourceGroups => ({ sourceId }));
      // Each source is a write of its own that is awaited, so the cycle is asked again before
      // every one. A removed source has no preferences, and replace gets undefined for it.
      for (const { sourceId, preferences } of [...gone, ...written]) {
        cycle.requireCurrent();
        await groups.replace(cycle.scope, sourceId, preferences);
      }
    },
  };
}
