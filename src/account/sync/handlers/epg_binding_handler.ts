/*
 * Brings the guide bindings of channels in line with what the backend sent. Records are read into
 * stored bindings, settled against the waiting keys and, for a snapshot, against the bindings kept
 * here, and the outcome goes to the repository in one call.
 */
import { syncOpCoalesceKey } from '../../../core/outbox/sync_op.ts';
import { optionalText } from '../../../platform/json/json_object.ts';
import {
  type EpgBindingRepository,
  epgBindingSyncIdentity,
  type StoredEpgBinding,
} from '../../../watch_state/epg_binding_repository.ts';
import type { SyncChangeRecord } from '../sync_change_record.ts';
import { type RecordForm, settleChanges } from './settle_changes.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';

const FORM: RecordForm<StoredEpgBinding> = {
  read: readBinding,
  // Uses the binding's own sync identity, so that the key equals that of a queued change to the
  // same binding. A missing source counts as empty text, just as readBinding gives it.
  keyOf: ({ sourceId = '', channelId }) =>
    syncOpCoalesceKey({
      entity: 'epgBinding',
      identity: epgBindingSyncIdentity(sourceId, channelId),
    }),
};

export function epgBindingHandler(bindings: EpgBindingRepository): SyncKindHandler {
  return {
    kind: 'epgBinding',
    async applyChanges(changes, cycle) {
      // Only a snapshot can tell by absence that a binding is gone, so the stored ones are read
      // just for that. Otherwise the list is empty.
      const stored = changes.isSnapshot ? await bindings.listStored(cycle.scope) : [];
      // Without a source a binding never left this device.
      const shared = stored.filter(({ sourceId }) => sourceId !== undefined);
      const pendingKeys = await cycle.readPendingKeys();
      const { written, removed } = settleChanges(changes, pendingKeys, FORM, shared);
      await bindings.store(
        cycle.scope,
        written,
        removed.map(({ channelId }) => channelId),
      );
    },
  };
}

function readBinding(change: SyncChangeRecord): StoredEpgBinding | undefined {
  const { identity, data = {}, deleted, updatedAt } = change;
  const { channel_id: channelId, source_id: sourceId } = identity.values;
  const guideChannelKey = data.epg_channel_id;
  if (typeof channelId !== 'string' || channelId === '') return undefined;
  const isBound = typeof guideChannelKey === 'string' && guideChannelKey !== '';
  // A deletion needs no guide channel, since the identity says what to remove: a deleted record
  // with channel "c1" and no data gives a binding with an empty guideChannelKey. A record that
  // isn't deleted is dropped without one.
  if (!isBound && !deleted) return undefined;
  return {
    channelId,
    sourceId: typeof sourceId === 'string' ? sourceId : '',
    guideId: optionalText(data, 'epg_guide_id') ?? '',
    guideChannelKey: isBound ? guideChannelKey : '',
    updatedAt,
  };
}
