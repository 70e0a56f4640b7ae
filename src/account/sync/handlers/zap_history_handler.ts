/*
 * Merges the backend's zap history into the one kept here, inside the replace callback of the
 * repository. Entries without a source are withheld from settleChanges, so a snapshot can't remove
 * them for being absent. Changed channels leave the list, and the written ones are added at its
 * end.
 */
import type { LiveHistoryRepository } from '../../../live/history/live_history_repository.ts';
import type { ZapHistoryEntry } from '../../../live/history/watched_channel.ts';
import { textMember } from '../../../platform/json/json_object.ts';
import { parseIsoTime } from '../../../platform/time/iso_time.ts';
import { type RecordForm, recordKey, settleChanges } from './settle_changes.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';

const FORM: RecordForm<ZapHistoryEntry> = {
  read({ identity, data = {}, updatedAt }) {
    const { channel_id: channelId, source_id: sourceId } = identity.values;
    if (typeof channelId !== 'string' || channelId === '') return undefined;
    return {
      channelId,
      channelName: textMember(data, 'channel_name', ''),
      sourceId: typeof sourceId === 'string' ? sourceId : undefined,
      watchedAt: parseIsoTime(textMember(data, 'watched_at', '')) ?? updatedAt,
    };
  },
  // Trimmed, so that ' s1 ' and 's1' lead to the same key.
  keyOf: ({ channelId, sourceId }) =>
    recordKey('zapHistory', { source_id: sourceId?.trim(), channel_id: channelId }),
};

/** The channels that a profile watched lately. */
export function zapHistoryHandler(history: LiveHistoryRepository): SyncKindHandler {
  return {
    kind: 'zapHistory',
    async applyChanges(changes, cycle) {
      const pendingKeys = await cycle.readPendingKeys();
      await history.replaceZapHistory(cycle.scope, (entries) => {
        // Without a source an entry never left this device.
        const shared = entries.filter(({ sourceId }) => sourceId?.trim());
        const { written, removed } = settleChanges(changes, pendingKeys, FORM, shared);
        // Looked up by channel id alone, as is the set of changed ones below, so a written entry
        // replaces any entry of its channel whatever the source. Its own fields win, and the known
        // entry fills in the rest.
        const known = new Map(entries.map((entry) => [entry.channelId, entry]));
        const changed = new Set([...removed, ...written].map(({ channelId }) => channelId));
        return [
          ...entries.filter(({ channelId }) => !changed.has(channelId)),
          // The backend knows neither its logo nor its group.
          ...written.map((entry) => ({ ...known.get(entry.channelId), ...entry })),
        ];
      });
    },
  };
}
