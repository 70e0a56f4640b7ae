import type { Clock } from '../../core/environment/clock.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import type { SyncQueueStore } from '../../core/outbox/sync_queue_store.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import { SourceRecord } from '../../sources/records/source_record.ts';
import { sourceDataToSend, whileSent } from '../../sources/records/source_sync_change.ts';
import type { SourceStorage } from '../../sources/store/source_storage.ts';
import type { SourcesRepository } from '../../sources/store/sources_repository.ts';
import { storageKeyOf } from '../../sources/store/storage_keys.ts';
import type { AnsweredOp } from './sync_mutation_result.ts';

interface SourceOutboxOptions {
  readonly queue: SyncQueueStore;
  readonly storage: SourceStorage;
  readonly sources: SourcesRepository;
  readonly clock: Clock;
}

/** Answers the very record where nothing of it changes, and none for one that goes. */
type Edit = (record: SourceRecord) => SourceRecord | undefined;

/** The changes of the account's sources on their way, and what its records know of it. */
export class SourceOutbox {
  constructor(private readonly options: SourceOutboxOptions) {}

  /** The oldest change of each source, as the backend is to have it. */
  async take(scope: UserScope, limit: number): Promise<readonly SyncOp[]> {
    const { queue, storage } = this.options;
    const ops = await queue.takeSourceOps(scope, limit);
    if (ops.length === 0) return [];
    const opOf = new Map(ops.map((op) => [op.identity.values.source_id, op]));
    await this.edit(scope, (record) => {
      const op = opOf.get(record.id);
      return op?.action === 'put' ? whileSent(record, op) : record;
    });
    const records = await storage.readOwn(storageKeyOf(scope.accountId));
    const stored = new Map(records.map((record) => [record.id, record]));
    return ops.map((op) => {
      const record = stored.get(String(op.identity.values.source_id));
      return { ...op, data: op.data && sourceDataToSend(op.data, record) };
    });
  }

  /** To be called while the changes are still in the outbox: after a kill they are only sent again. */
  async settle(scope: UserScope, answers: readonly AnsweredOp[]): Promise<void> {
    if (answers.length === 0) return;
    const time = this.options.clock();
    const answerOf = new Map(answers.map((each) => [each.op.identity.values.source_id, each]));
    await this.edit(scope, (record) => {
      const { op, result } = answerOf.get(record.id) ?? {};
      const isRefused = result?.status === 'rejected';
      if (op && record.sent?.opId === op.opId) {
        return SourceRecord.answered(record, { isRefused, time });
      }
      const isGone = op?.action === 'delete' && record.syncState === 'pendingDelete' && !isRefused;
      return isGone ? undefined : record;
    });
  }

  private async edit({ accountId }: UserScope, edit: Edit): Promise<void> {
    const { storage, sources } = this.options;
    const isToEdit = (record: SourceRecord): boolean => edit(record) !== record;
    // A list that can't be read keeps no change from being sent.
    if (!(await storage.readOwn(storageKeyOf(accountId))).some(isToEdit)) return;
    await sources.replaceRecords(accountId, (records) => ({
      records: records.flatMap((record) => edit(record) ?? []),
      changes: records
        .filter((record) => !edit(record))
        .map(({ id }) => ({ type: 'deleted', sourceId: id })),
    }));
  }
}
