import type { SyncQueueStore } from '../../core/outbox/sync_queue_store.ts';
import type { UserScope } from '../../core/session/user_scope.ts';

/** One push and pull: for the profile that it began with, until another one is about to take its place. */
export class SyncCycle {
  private readonly request = new AbortController();
  private isOver = false;

  constructor(
    readonly scope: UserScope,
    private readonly queue: Pick<SyncQueueStore, 'pendingKeys'>,
    private readonly isInUse: (scope: UserScope) => boolean,
  ) {}

  /** For all that it asks of the backend. */
  get signal(): AbortSignal {
    return this.request.signal;
  }

  get isCurrent(): boolean {
    return !this.isOver && this.isInUse(this.scope);
  }

  /** To be called right before each write. */
  requireCurrent(): void {
    if (!this.isCurrent) throw new Error('profile switched under this sync cycle');
  }

  /** The keys of the records that this device changed last. To be asked when nobody else writes them. */
  async readPendingKeys(): Promise<ReadonlySet<string>> {
    const keys = await this.queue.pendingKeys(this.scope);
    this.requireCurrent();
    return keys;
  }

  /** From now on it writes nothing. */
  end(): void {
    this.isOver = true;
  }

  abort(): void {
    this.request.abort();
  }
}
