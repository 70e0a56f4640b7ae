import type { SyncEntity } from '../../core/outbox/sync_entity.ts';
import type { SyncOp } from '../../core/outbox/sync_op.ts';
import type { UserScope } from '../../core/session/user_scope.ts';
import type { SyncCycle } from './sync_cycle.ts';
import type { SyncPuller, SyncPullOptions } from './sync_puller.ts';
import type { SyncPusher, SyncPushResult } from './sync_pusher.ts';

/** Somebody may go on changing sources. */
const MOST_ROUNDS = 5;

interface SourcePushSteps {
  readonly queueForgottenOps: (scope: UserScope) => Promise<void>;
  readonly pusher: SyncPusher;
  readonly puller: SyncPuller;
}

/**
 * Sends what was changed here of the account's sources, the oldest change of each first. An answer doesn't
 * tell what the backend has now: the change may have arrived long ago, and others may have changed the
 * same since. So all is read again before the next change goes.
 */
export async function pushSources(
  { queueForgottenOps, pusher, puller }: SourcePushSteps,
  cycle: SyncCycle,
  options: SyncPullOptions,
): Promise<SyncPushResult> {
  const changedKinds = new Set<SyncEntity>();
  const rejected: SyncOp[] = [];
  for (let round = 0; round < MOST_ROUNDS; round++) {
    await queueForgottenOps(cycle.scope);
    const pushed = await pusher.pushSources(cycle);
    if (!pushed.hasAnswers) break;
    const pulled = await puller.pull(cycle, options);
    rejected.push(...pushed.rejected);
    for (const kind of [...pushed.changedKinds, ...pulled.changedKinds]) changedKinds.add(kind);
    if (!pulled.isUpToDate) break;
  }
  return { changedKinds, rejected };
}
