import type { Clock } from '../../core/environment/clock.ts';
import { SyncServerFailure } from '../../core/errors/sync_failure.ts';
import type { SyncEntity } from '../../core/outbox/sync_entity.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import type { SyncQueueStore } from '../../core/outbox/sync_queue_store.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import type { SyncKindHandler } from './handlers/sync_kind_handler.ts';
import type { SyncApi } from './sync_api.ts';
import { SyncChangeRecord } from './sync_change_record.ts';
import type { SyncCycle } from './sync_cycle.ts';
import type { SyncMutationResult } from './sync_mutation_result.ts';

const BATCH_SIZE = 200;

export interface SyncPushResult {
  /** Kinds of which the backend knew better. */
  readonly changedKinds: ReadonlySet<SyncEntity>;
  readonly rejected: readonly SyncOp[];
}

interface Answered {
  readonly op: SyncOp;
  readonly result: SyncMutationResult;
}

/** Sends what waits on this device. What the answer doesn't mention is sent again. */
export class SyncPusher {
  constructor(
    private readonly api: SyncApi,
    private readonly queue: SyncQueueStore,
    private readonly handlers: readonly SyncKindHandler[],
    private readonly clock: Clock,
  ) {}

  async push(cycle: SyncCycle): Promise<SyncPushResult> {
    try {
      const ops = await this.queue.outboxBatch(cycle.scope, BATCH_SIZE);
      if (ops.length === 0) return { changedKinds: new Set(), rejected: [] };
      const results = await this.api.postMutations(ops, cycle.signal);
      cycle.requireCurrent();
      const sent = new Map(ops.map((op) => [op.opId, op]));
      return await this.settle(
        results.flatMap((result) => {
          const op = sent.get(result.opId);
          return op ? [{ op, result }] : [];
        }),
        cycle,
      );
    } catch (error) {
      throw new SyncServerFailure('sync push failed', error);
    }
  }

  private async settle(answered: readonly Answered[], cycle: SyncCycle): Promise<SyncPushResult> {
    const rejected = answered.filter(({ result }) => result.status === 'rejected');
    for (const { op, result } of rejected) {
      await this.queue.quarantine(cycle.scope, op, result.reason ?? 'rejected by server');
    }
    const accepted = answered.filter(({ result }) => result.status !== 'rejected');
    await this.queue.deleteAccepted(
      cycle.scope,
      accepted.map(({ op }) => op.opId),
    );
    const changedKinds = new Set<SyncEntity>();
    for (const each of accepted.filter(isToAdopt)) {
      if (await this.adopt(each, cycle)) changedKinds.add(each.op.entity);
    }
    return { changedKinds, rejected: rejected.map(({ op }) => op) };
  }

  /** Takes over what the backend knows better, unless the record was changed here again since. */
  private async adopt({ op, result }: Answered, cycle: SyncCycle): Promise<boolean> {
    const handler = this.handlers.find(({ kind }) => kind === op.entity);
    if (!handler) return false;
    const known = result.status === 'superseded' ? result : { ...result, data: undefined };
    const change = SyncChangeRecord.fromSupersededResult(op, known, this.clock());
    try {
      await handler.applyChanges({ items: [change], isSnapshot: false }, cycle);
      return true;
    } catch (error) {
      if (cycle.isCurrent) {
        reportHandledError(error, { message: 'Failed to adopt a superseded sync result' });
      }
      return false;
    }
  }
}

/** Of a title that went with all its episodes the backend names the episodes alone, so its own row goes now. */
function isToAdopt({ op, result }: Answered): boolean {
  return result.status === 'superseded' || op.action === 'delete';
}
