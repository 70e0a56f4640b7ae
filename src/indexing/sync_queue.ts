import type { IdSetNotifier } from '../platform/providers/id_set_notifier.ts';

type RunSync = (sourceId: string, force: boolean) => Promise<void>;

/** Runs one sync at a time, in the order of the requests; those for a source that waits are joined. */
export class SyncQueue {
  private readonly inFlight = new Map<string, Promise<void>>();
  /** Sources that were asked for with force since their last run began. */
  private readonly forced = new Set<string>();
  private tail = Promise.resolve();

  constructor(
    private readonly run: RunSync,
    private readonly pending: Pick<IdSetNotifier, 'add' | 'remove'>,
  ) {}

  has(sourceId: string): boolean {
    return this.inFlight.has(sourceId);
  }

  request(sourceId: string, force: boolean): Promise<void> {
    if (force) this.forced.add(sourceId);
    const known = this.inFlight.get(sourceId);
    if (known) return known;
    const sync = this.tail.then(() => this.syncLoop(sourceId));
    this.inFlight.set(sourceId, sync);
    this.pending.add(sourceId);
    this.tail = sync.catch(() => undefined);
    return sync;
  }

  /** Waits until nothing is queued or running. */
  async idle(): Promise<void> {
    while (this.inFlight.size > 0) await this.tail;
  }

  /** The last run decides how it ended. */
  private async syncLoop(sourceId: string): Promise<void> {
    let run: Promise<void>;
    do {
      run = this.run(sourceId, this.forced.delete(sourceId));
      await Promise.allSettled([run]);
    } while (this.forced.has(sourceId));
    // In the same turn as the last look at the requests, so that none gets lost.
    this.inFlight.delete(sourceId);
    this.pending.remove(sourceId);
    return run;
  }
}
