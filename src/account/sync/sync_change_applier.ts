/*
 * Splits one batch of remote changes by kind and gives each handler its own part, one handler
 * after the other. A handler whose stored data can't be read is reported and passed over, while
 * other errors end the batch.
 */
import { reportHandledError } from '../../core/reporting/report_handled_error.ts';
import { provider } from '../../platform/providers/providers.ts';
import type { RemoteChanges, SyncKindHandler } from './handlers/sync_kind_handler.ts';
import { syncKindHandlersProvider } from './handlers/sync_kind_handlers.ts';
import type { SyncCycle } from './sync_cycle.ts';

/** Hands what the backend sends to those who keep it. */
export class SyncChangeApplier {
  constructor(private readonly handlers: readonly SyncKindHandler[]) {}

  async applyRemoteChanges({ items, isSnapshot }: RemoteChanges, cycle: SyncCycle): Promise<void> {
    const kinds = new Set(items.map(({ kind }) => kind));
    for (const handler of this.handlers) {
      // A snapshot also goes to handlers without items, for an empty list tells them that the
      // backend holds none of their kind.
      if (!isSnapshot && !kinds.has(handler.kind)) continue;
      const own = items.filter(({ kind }) => kind === handler.kind);
      await this.apply(handler, { items: own, isSnapshot }, cycle);
    }
  }

  private async apply(
    handler: SyncKindHandler,
    changes: RemoteChanges,
    cycle: SyncCycle,
  ): Promise<void> {
    try {
      cycle.requireCurrent();
      await handler.applyChanges(changes, cycle);
    } catch (error) {
      // A switched profile makes `requireCurrent` throw as well. That is no fault worth a report,
      // but it is thrown on and stops the remaining handlers.
      if (cycle.isCurrent) {
        reportHandledError(error, { message: 'Failed to apply a sync change' });
      }
      if (!isUnreadable(error)) throw error;
    }
  }
}

export const syncChangeApplierProvider = provider(
  (ref) => new SyncChangeApplier(ref.watch(syncKindHandlersProvider)),
);

/** Stored text that is damaged stays so: it must not keep all other kinds from this device for ever. */
function isUnreadable(error: unknown): boolean {
  return error instanceof TypeError || error instanceof SyntaxError;
}
