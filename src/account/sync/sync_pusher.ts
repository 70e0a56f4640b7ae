import type { Clock } from '../../core/environment/clock.ts';
import { SyncServerFailure } from '../../core/errors/sync_failure.ts';
import { randomHexId } from '../../core/outbox/random_hex_id.ts';
import { SyncEntity } from '../../core/outbox/sync_entity.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import type { SyncQueueStore } from '../../core/outbox/sync_queue_store.ts';
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { sourceDataToSend } from '../../sources/records/source_sync_change.ts';
import type { SourceStorage } from '../../sources/store/source_storage.ts';
import { storageKeyOf } from '../../sources/store/storage_keys.ts';
import type { SyncKindHandler } from './handlers/sync_kind_handler.ts';
import type { SyncApi } from './sync_api.ts';
import { SyncChangeRecord } from './sync_change_record.ts';
import type { SyncCycle } from './sync_cycle.ts';
import type { SyncMutationResult } from './sync_mutation_result.ts';

const BATCH_SIZE = 200;
const SOURCES: readonly SyncEntity[] = ['source'];
const OTHERS = SyncEntity.values.filter((kind) => !SOURCES.includes(kind));

export interface SyncPushResult {
  /** Kinds of which the backend knew better. */
  readonly changedKinds: ReadonlySet<SyncEntity>;
  readonly rejected: readonly SyncOp[];
}

/** A change as it waits, and as the backend is told of it. */
interface Sent {
  readonly queued: SyncOp;
  readonly op: SyncOp;
}

interface Answered extends Sent {
  readonly result: SyncMutationResult;
}

interface SyncPusherOptions {
  readonly api: SyncApi;
  readonly queue: SyncQueueStore;
  readonly handlers: readonly SyncKindHandler[];
  readonly sources: SourceStorage;
  readonly clock: Clock;
}

/** Sends what waits on this device. What the answer doesn't mention is sent again. */
export class SyncPusher {
  constructor(private readonly options: SyncPusherOptions) {}

  /** All but changes of sources. */
  push(cycle: SyncCycle): Promise<SyncPushResult> {
    return this.send(cycle, OTHERS, async (waiting) => waiting.map((op) => ({ queued: op, op })));
  }

  /** To be called when the sources are up to date: what other devices changed of the same one stays. */
  pushSources(cycle: SyncCycle): Promise<SyncPushResult> {
    return this.send(cycle, SOURCES, async (waiting) => {
      // Read after the outbox, or a change that was made in between would count as sent.
      const stored = await this.options.sources.readOwn(storageKeyOf(cycle.scope.accountId));
      const known = new Map(stored.map((record) => [record.id, record]));
      return waiting.map((queued) => {
        const { data, identity } = queued;
        const record = known.get(String(identity.values.source_id));
        // The last try may have arrived, and this is another change.
        const opId = randomHexId();
        return { queued, op: { ...queued, opId, data: data && sourceDataToSend(data, record) } };
      });
    });
  }

  private async send(
    cycle: SyncCycle,
    kinds: readonly SyncEntity[],
    complete: (waiting: readonly SyncOp[]) => Promise<readonly Sent[]>,
  ): Promise<SyncPushResult> {
    const { api, queue } = this.options;
    try {
      const waiting = await queue.outboxBatch(cycle.scope, BATCH_SIZE, kinds);
      if (waiting.length === 0) return { changedKinds: new Set(), rejected: [] };
      const ops = await complete(waiting);
      cycle.requireCurrent();
      const results = await api.postMutations(
        ops.map(({ op }) => op),
        cycle.signal,
      );
      cycle.requireCurrent();
      const sent = new Map(ops.map((each) => [each.op.opId, each]));
      return await this.settle(
        results.flatMap((result) => {
          const each = sent.get(result.opId);
          return each ? [{ ...each, result }] : [];
        }),
        cycle,
      );
    } catch (error) {
      throw new SyncServerFailure('sync push failed', error);
    }
  }

  private async settle(answered: readonly Answered[], cycle: SyncCycle): Promise<SyncPushResult> {
    const { queue } = this.options;
    const rejected = answered.filter(({ result }) => result.status === 'rejected');
    for (const { queued, result } of rejected) {
      await queue.quarantine(cycle.scope, queued, result.reason ?? 'rejected by server');
    }
    const accepted = answered.filter(({ result }) => result.status !== 'rejected');
    await queue.deleteAccepted(
      cycle.scope,
      accepted.map(({ queued }) => queued.opId),
    );
    const changedKinds = new Set<SyncEntity>();
    for (const each of accepted.filter(isToAdopt)) {
      if (await this.adopt(each, cycle)) changedKinds.add(each.op.entity);
    }
    return { changedKinds, rejected: rejected.map(({ queued }) => queued) };
  }

  /** Takes over what the backend has now, unless the record was changed here again since. */
  private async adopt({ op, result }: Answered, cycle: SyncCycle): Promise<boolean> {
    const handler = this.options.handlers.find(({ kind }) => kind === op.entity);
    if (!handler) return false;
    const known = result.status === 'superseded' ? result : { ...result, data: op.data };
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
 * now. A source is in step now, and not when it has been read back: changes may come in between.
 */
function isToAdopt({ op, result }: Answered): boolean {
  return result.status === 'superseded' || op.action === 'delete' || op.entity === 'source';
}
