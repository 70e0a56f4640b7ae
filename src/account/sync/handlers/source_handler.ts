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
      await sources.replaceRecords(cycle.scope.accountId, (records) => {
        const known = new Map(records.map((record) => [record.id, record]));
        // What was changed here and is not sent yet may be unknown to the backend.
        const synced = records.filter(({ syncState }) => syncState === 'synced');
        const { written, removed } = settleChanges(changes, pendingKeys, FORM, synced);
        const gone = removed.filter(({ id }) => known.has(id));
        if (written.length + gone.length === 0) return { records, changes: [] };

        const changed = new Set([...written, ...gone].map(({ id }) => id));
        const lastPushedAt = clock().toISOString();
        const taken = written.map((remote) => ({
          ...SourceRecord.withRuntimeFacts(remote, known.get(remote.id) ?? remote),
          lastPushedAt,
        }));
        return {
          records: [...records.filter(({ id }) => !changed.has(id)), ...taken],
          changes: [
            ...written.flatMap((remote) => sourceChangesOf(known.get(remote.id), remote)),
            ...gone.map(({ id }) => ({ type: 'deleted', sourceId: id }) as const),
          ],
        };
      });
    },
  };
}
