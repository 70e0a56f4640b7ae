import type { Clock } from '../../../core/environment/clock.ts';
import { syncOpCoalesceKey } from '../../../core/outbox/sync_op.ts';
import { readRemoteSource } from '../../../sources/records/read_remote_source.ts';
import { SourceRecord } from '../../../sources/records/source_record.ts';
import { sourceDelete } from '../../../sources/records/source_sync_change.ts';
import { sourceChangesOf } from '../../../sources/store/source_change.ts';
import type { SourcesRepository } from '../../../sources/store/sources_repository.ts';
import { documentOf, type RecordForm, settleChanges } from './settle_changes.ts';
import type { SyncKindHandler } from './sync_kind_handler.ts';

const FORM: RecordForm<SourceRecord> = {
  read(change) {
    const { source_id: id } = change.identity.values;
    if (typeof id !== 'string' || id === '' || !(change.data || change.deleted)) return undefined;
    return readRemoteSource(documentOf(change));
  },
  keyOf: ({ id }) => syncOpCoalesceKey(sourceDelete(id)),
};

/** The account's sources. What this device found out about them stays. */
export function sourceHandler(sources: SourcesRepository, clock: Clock): SyncKindHandler {
  return {
    kind: 'source',
    async applyChanges(changes, cycle) {
      const pendingKeys = await cycle.readPendingKeys();
      const isPending = (record: SourceRecord) => pendingKeys.has(FORM.keyOf(record));
      await sources.replaceRecords(cycle.scope.accountId, (records) => {
        const known = new Map(records.map((record) => [record.id, record]));
        // What was changed here and is not sent yet may be unknown to the backend.
        const synced = records.filter(({ syncState }) => syncState === 'synced');
        const { written, removed } = settleChanges(changes, new Set(), FORM, synced);
        const gone = removed.filter((record) => known.has(record.id) && !isPending(record));
        const lastPushedAt = clock().toISOString();
        const taken = written.flatMap((remote) => {
          const newer = { ...remote, lastPushedAt };
          return takeOver(known.get(remote.id), newer, isPending(remote)) ?? [];
        });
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

/** The backend's copy, with what waits here to be sent; none where that is all of it. */
function takeOver(
  own: SourceRecord | undefined,
  remote: SourceRecord,
  isPending: boolean,
): SourceRecord | undefined {
  if (!own) return remote;
  const newer = SourceRecord.withRuntimeFacts(remote, own);
  if (own.syncState === 'synced') return newer;
  if (own.syncState === 'pendingDelete') return undefined;
  if (!isPending) return newer;
  return own.changedFields && SourceRecord.renewed(own, newer);
}
