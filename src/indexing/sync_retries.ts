import type { Clock } from '../core/environment/clock.ts';
import type { NamedTimers } from '../core/environment/named_timers.ts';
import type { SourceIndexWaitNotifier } from '../sources/progress/source_index_waits.ts';

const MINUTE_MS = 60_000;
const ERROR_DELAYS_MS = [MINUTE_MS / 2, 2 * MINUTE_MS, 10 * MINUTE_MS];
/** Providers free a connection late, and count every try. */
const CONNECTION_LIMIT_DELAYS_MIN = [2, 5, 15, 30, 60];

export interface SyncRetriesOptions {
  readonly timers: NamedTimers;
  readonly clock: Clock;
  readonly statuses: Pick<SourceIndexWaitNotifier, 'set' | 'clear'>;
  readonly sync: (sourceId: string) => void;
}

/** When the indexing of a source is tried again; all counts are of failures in a row. */
export class SyncRetries {
  private readonly errors = new Map<string, number>();
  private readonly connectionLimits = new Map<string, number>();

  constructor(private readonly options: SyncRetriesOptions) {}

  /**
   * After a run that failed, or did so in part. Answers whether people should hear of it, which they do once: at the
   * first failure, or when a provider that allows no more connections was given all its time.
   */
  schedule(sourceId: string, code: string): boolean {
    return code === 'CONNECTION_LIMIT'
      ? this.scheduleConnectionLimitRetry(sourceId)
      : this.scheduleErrorRetry(sourceId);
  }

  clear(sourceId: string): void {
    this.options.timers.cancel(sourceId);
    this.errors.delete(sourceId);
    this.connectionLimits.delete(sourceId);
    this.options.statuses.clear(sourceId, 'connectionLimit');
  }

  private scheduleErrorRetry(sourceId: string): boolean {
    const failures = count(this.errors, sourceId);
    const delayMs = ERROR_DELAYS_MS[failures - 1];
    if (delayMs !== undefined) this.start(sourceId, delayMs);
    return failures === 1;
  }

  private scheduleConnectionLimitRetry(sourceId: string): boolean {
    const { clock, statuses } = this.options;
    const failures = count(this.connectionLimits, sourceId);
    const minutes = CONNECTION_LIMIT_DELAYS_MIN[failures - 1];
    if (minutes === undefined) {
      statuses.clear(sourceId, 'connectionLimit');
      return failures === CONNECTION_LIMIT_DELAYS_MIN.length + 1;
    }
    const since = clock();
    const retryAt = new Date(since.getTime() + minutes * MINUTE_MS);
    statuses.set(sourceId, { reason: 'connectionLimit', since, retryAt });
    console.log(
      `[Orvy][index] ${sourceId}: provider connection limit, retry ${failures} in ${minutes} min`,
    );
    this.start(sourceId, minutes * MINUTE_MS);
    return false;
  }

  private start(sourceId: string, delayMs: number): void {
    this.options.timers.start(sourceId, delayMs, () => this.options.sync(sourceId));
  }
}

function count(failures: Map<string, number>, sourceId: string): number {
  const next = (failures.get(sourceId) ?? 0) + 1;
  failures.set(sourceId, next);
  return next;
}
