/*
 * Keeps the last channel of each source in step with the backend. The pending keys are read first.
 * Then, inside the replace callback of the repository, the stored map is turned into a list for
 * settleChanges, and the outcome is worked into a copy of that map.
 */
import type { LiveHistoryRepository } from '../../../live/history/live_history_repository.ts';
import { type JsonObject, optionalText, textMember } from '../../../platform/json/json_object.ts';
import { type RecordForm, recordKey, settleChanges } from './settle_changes.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';

interface SourceChannel {
  readonly sourceId: string;
  /** As it is stored. */
  readonly channel: JsonObject;
}

const FORM: RecordForm<SourceChannel> = {
  read({ identity, data = {}, deleted, updatedAt }) {
    const { source_id: sourceId } = identity.values;
    const { channel_id: channelId } = data;
    if (typeof sourceId !== 'string' || sourceId === '') return undefined;
    // A deletion needs nothing but the source for its key. This comes before the check of the
    // channel id, which would otherwise reject a deletion that has no data.
    if (deleted) return { sourceId, channel: {} };
    if (typeof channelId !== 'string' || channelId === '') return undefined;
    const channelName = textMember(data, 'channel_name', '');
    const watchedAt = optionalText(data, 'watched_at') ?? updatedAt.toISOString();
    return { sourceId, channel: { channelId, channelName, watchedAt } };
  },
  keyOf: ({ sourceId }) => recordKey('liveLastChannel', { source_id: sourceId }),
};

/** The channel that a profile watched last on each source. */
export function lastChannelHandler(history: LiveHistoryRepository): SyncKindHandler {
  return {
    kind: 'liveLastChannel',
    async applyChanges(changes, cycle) {
      const pendingKeys = await cycle.readPendingKeys();
      await history.replaceLastChannels(cycle.scope, (channels) => {
        const stored = [...channels].map(([sourceId, channel]) => ({ sourceId, channel }));
        const { written, removed } = settleChanges(changes, pendingKeys, FORM, stored);
        // With nothing to write or remove, say when the only change of a plain sync is still
        // pending here, the same map goes back untouched.
        if (written.length + removed.length === 0) return channels;
        const next = new Map(channels);
        for (const { sourceId } of removed) next.delete(sourceId);
        for (const { sourceId, channel } of written) next.set(sourceId, channel);
        return next;
      });
    },
  };
}
