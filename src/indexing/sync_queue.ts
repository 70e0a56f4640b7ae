import type { IdSetNotifier } from '../platform/providers/id_set_notifier.ts';

type RunSync = (sourceId: string, force: boolean) => Promise<void>;

/** Runs one sync at a time, in the order of the requests; those for a source that waits are joined. */
export class SyncQueue {
  private readonly inFlight = new Map<string, Promise<void>>();
  /** Sources whose running sync doesn't know yet what it is asked for. */
  private readonly reruns = new Set<string>();
  private tail = Promise.resolve();

  constructor(
    private readonly run: RunSync,
    private readonly pending: Pick<IdSetNotifier, 'add' | 'remove'>,
  ) {}

  has(sourceId: string): boolean {
    return this.inFlight.has(sourceId);
  }

  request(sourceId: string, force: boolean): Promise<void> {
    const running = this.inFlight.get(sourceId);
    if (running) {
      if (force) this.reruns.add(sourceId);
      return running;
    }
    const sync = this.tail.then(() => this.syncLoop(sourceId, force));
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
  private async syncLoop(sourceId: string, force: boolean): Promise<void> {
    let run = this.run(sourceId, force);
    await Promise.allSettled([run]);
    while (this.reruns.delete(sourceId)) {
      run = this.run(sourceId, true);
      await Promise.allSettled([run]);
    }
    // In the same turn as the last look at the reruns, so that no request gets lost.
    this.inFlight.delete(sourceId);
    this.pending.remove(sourceId);
    return run;
  }
}
