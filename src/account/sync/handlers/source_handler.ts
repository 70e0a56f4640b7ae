/*
 * Merges the backend's sources into the account's list and works out which changes to announce.
 * Both happen in the callback of replaceRecords, which gets the current records and returns the
 * new list together with its changes. Sources with unsent edits are not skipped as in the other
 * handlers that settle by pending keys, but merged by takeOver.
 */
import type { Clock } from '../../../core/environment/clock.ts';
import { syncOpCoalesceKey } from '../../../core/outbox/sync_op.ts';
import { readRemoteSource } from '../../../sources/records/read_remote_source.ts';
import { SourceRecord } from '../../../sources/records/source_record.ts';
import { hasLostPassword, sourceDelete } from '../../../sources/records/source_sync_change.ts';
import { sourceChangesOf } from '../../../sources/store/source_change.ts';
import type { SourcesRepository } from '../../../sources/store/sources_repository.ts';
import { documentOf, type RecordForm, settleChanges } from './settle_changes.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';

const FORM: RecordForm<SourceRecord> = {
  read(change) {
    const { source_id: id } = change.identity.values;
    // A change with neither data nor a deletion says nothing about the source and is passed over.
    if (typeof id !== 'string' || id === '' || !(change.data || change.deleted)) return undefined;
    return readRemoteSource(documentOf(change));
  },
  keyOf: ({ id }) => syncOpCoalesceKey(sourceDelete(id)),
};

/** The account's sources. What this device found out about them stays, and what it has yet to tell. */
export function sourceHandler(sources: SourcesRepository, clock: Clock): SyncKindHandler {
  return {
    kind: 'source',
    async applyChanges(changes, cycle) {
      const pendingKeys = await cycle.readPendingKeys();
      // A source may go only if it is stored, the backend has been told of it and no change of it
      // is pending. Otherwise its absence from a snapshot proves nothing.
      const isRemovable = (own?: SourceRecord): boolean =>
        own !== undefined && !SourceRecord.isUntold(own) && !pendingKeys.has(FORM.keyOf(own));
      await sources.replaceRecords(cycle.scope.accountId, (records) => {
        // Asked when nobody else writes the list.
        cycle.requireCurrent();
        const known = new Map(records.map((record) => [record.id, record]));
        const removable = records.filter((record) => isRemovable(record));
        // Given an empty set, settleChanges holds nothing back, so pending sources reach takeOver
        // as well. In return, deletions sent by the backend may name sources that must stay, which
        // is why the removed ones are filtered once more.
        const { written, removed } = settleChanges(changes, new Set(), FORM, removable);
        const gone = removed.filter(({ id }) => isRemovable(known.get(id)));
        const lastPushedAt = clock().toISOString();
        const taken = written.flatMap(
          (remote) => takeOver(known.get(remote.id), { ...remote, lastPushedAt }) ?? [],
        );
        if (taken.length + gone.length === 0) return { records, changes: [] };

        const changed = new Set([...taken, ...gone].map(({ id }) => id));
        return {
          records: [...records.filter(({ id }) => !changed.has(id)), ...taken],
          changes: [
            ...taken.flatMap((record) => sourceChangesOf(known.get(record.id), record)),
            ...gone.map(({ id }) => ({ type: 'deleted', sourceId: id }) as const),
          ],
        };
      });
    },
  };
}

/** The backend's copy, with what was changed here and has yet to be taken there; none where that is all of it. */
function takeOver(own: SourceRecord | undefined, remote: SourceRecord): SourceRecord | undefined {
  if (!own) return remote;
  if (own.syncState === 'pendingDelete') return undefined;
  const newer = SourceRecord.withRuntimeFacts(remote, own);
  // One that lost its password here is sent to nobody.
  if (own.syncState === 'synced' || hasLostPassword(own)) return newer;
  // Without changed fields there is nothing to carry over. The result is then undefined, and
  // applyChanges leaves the stored record in place.
  return own.changedFields && SourceRecord.renewed(own, newer);
}
