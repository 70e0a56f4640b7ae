import { type Clock, isWithin } from '../../core/environment/clock.ts';

const CEILINGS_MS = { first: 5_000, last: 15 * 60_000 };

/** How long nobody asks after so many failures in a row: any time up to a ceiling that doubles. */
export function syncBackoffDelay(failureCount: number, random?: () => number): number {
  return failureCount < 1 ? 0 : randomBackoffMs(failureCount, CEILINGS_MS, random);
}

/** `attempt` counts from 1. */
export function randomBackoffMs(
  attempt: number,
  { first, last }: typeof CEILINGS_MS,
  random: () => number = Math.random,
): number {
  return Math.floor(random() * (Math.min(first * 2 ** (attempt - 1), last) + 1));
}

/** Spares a backend that fails: all devices of all people would ask it again at once. */
export class SyncBackoff {
  private failureCount = 0;
  private failedAt?: Date;
  private delayMs = 0;

  constructor(
    private readonly clock: Clock,
    private readonly random?: () => number,
  ) {}

  get isWaiting(): boolean {
    return this.failedAt !== undefined && isWithin(this.delayMs, this.failedAt, this.clock());
  }

  recordFailure(): void {
    this.failedAt = this.clock();
    this.delayMs = syncBackoffDelay(++this.failureCount, this.random);
  }

  reset(): void {
    this.failureCount = 0;
    this.failedAt = undefined;
  }
}
