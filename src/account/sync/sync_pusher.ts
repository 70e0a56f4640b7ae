import type { Clock } from '../../core/environment/clock.ts';
import { SyncServerFailure } from '../../core/errors/sync_failure.ts';
import { SyncEntity } from '../../core/outbox/sync_entity.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import type { SyncQueueStore } from '../../core/outbox/sync_queue_store.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import type { ConfirmedProfile } from '../profiles/confirmed_profile.ts';
import type { SyncKindHandler } from './handlers/sync_kind_handler.ts';
import type { SourceOutbox } from './source_outbox.ts';
import type { SyncApi } from './sync_api.ts';
import { SyncChangeRecord } from './sync_change_record.ts';
import type { SyncCycle } from './sync_cycle.ts';
import type { AnsweredOp } from './sync_mutation_result.ts';

const BATCH_SIZE = 200;
const ALL_BUT_SOURCES = SyncEntity.values.filter((kind) => kind !== 'source');

export interface SyncPushResult {
  /** Kinds of which the backend knew better. */
  readonly changedKinds: ReadonlySet<SyncEntity>;
  readonly rejected: readonly SyncOp[];
  readonly hasAnswers: boolean;
}

interface SyncPusherOptions {
  readonly api: SyncApi;
  readonly confirmed: ConfirmedProfile;
  readonly queue: SyncQueueStore;
  readonly handlers: readonly SyncKindHandler[];
  readonly sourceOutbox: SourceOutbox;
  readonly clock: Clock;
}

/** Sends what waits on this device. What the answer doesn't mention is sent again. */
export class SyncPusher {
  constructor(private readonly options: SyncPusherOptions) {}

  /** All but changes of sources and of the kinds that are held back. */
  push(cycle: SyncCycle, heldBack: readonly SyncEntity[] = []): Promise<SyncPushResult> {
    const { queue } = this.options;
    return failingAsPush(async () => {
      const kinds = ALL_BUT_SOURCES.filter((kind) => !heldBack.includes(kind));
      const ops = await queue.outboxBatch(cycle.scope, BATCH_SIZE, kinds);
      return this.settle(await this.send(ops, cycle), cycle);
    });
  }

  /**
   * One change of each source. To be called when the sources are up to date: what other devices changed
   * of the same one stays.
   */
  pushSources(cycle: SyncCycle): Promise<SyncPushResult> {
    const { sourceOutbox } = this.options;
    return failingAsPush(async () => {
      const ops = await sourceOutbox.take(cycle.scope, BATCH_SIZE);
      const answers = await this.send(ops, cycle);
      await sourceOutbox.settle(cycle.scope, answers);
      return this.settle(answers, cycle);
    });
  }

  private async send(ops: readonly SyncOp[], cycle: SyncCycle): Promise<readonly AnsweredOp[]> {
    if (ops.length === 0) return [];
    cycle.requireCurrent();
    const { api, confirmed } = this.options;
    const post = (life: AbortSignal) => api.postMutations(ops, life);
    const results = await confirmed.send(cycle.scope.profileId, post, cycle.signal);
    cycle.requireCurrent();
    const sent = new Map(ops.map((op) => [op.opId, op]));
    return results.flatMap((result) => {
      const op = sent.get(result.opId);
      return op ? [{ op, result }] : [];
    });
  }

  private async settle(answered: readonly AnsweredOp[], cycle: SyncCycle): Promise<SyncPushResult> {
    const { queue } = this.options;
    const rejected = answered.filter(({ result }) => result.status === 'rejected');
    for (const { op, result } of rejected) {
      await queue.quarantine(cycle.scope, op, result.reason ?? 'rejected by server');
    }
    const accepted = answered.filter(({ result }) => result.status !== 'rejected');
    await queue.deleteAccepted(
      cycle.scope,
      accepted.map(({ op }) => op.opId),
    );
    const changedKinds = new Set<SyncEntity>();
    for (const each of accepted.filter(isToAdopt)) {
      if (await this.adopt(each, cycle)) changedKinds.add(each.op.entity);
    }
    return {
      changedKinds,
      rejected: rejected.map(({ op }) => op),
      hasAnswers: answered.length > 0,
    };
  }

  /** Takes over what the backend knows better, unless the record was changed here again since. */
  private async adopt({ op, result }: AnsweredOp, cycle: SyncCycle): Promise<boolean> {
    const handler = this.options.handlers.find(({ kind }) => kind === op.entity);
    if (!handler) return false;
    const known = result.status === 'superseded' ? result : { ...result, data: undefined };
    const change = SyncChangeRecord.fromSupersededResult(op, known, this.options.clock());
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

/**
 * Of a title that went with all its episodes the backend names the episodes alone, so its own row goes
 * now. A source is read again instead: it may have been added anew since.
 */
function isToAdopt({ op, result }: AnsweredOp): boolean {
  return result.status === 'superseded' || (op.action === 'delete' && op.entity !== 'source');
}

async function failingAsPush<Result>(push: () => Promise<Result>): Promise<Result> {
  try {
    return await push();
  } catch (error) {
    throw new SyncServerFailure('sync push failed', error);
  }
}
