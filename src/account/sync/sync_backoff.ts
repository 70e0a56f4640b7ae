import type { Clock } from '../../core/environment/clock.ts';

const FIRST_CEILING_MS = 5_000;
const LAST_CEILING_MS = 15 * 60_000;

/** How long nobody asks after so many failures in a row: any time up to a ceiling that doubles. */
export function syncBackoffDelay(failureCount: number, random: () => number = Math.random): number {
  if (failureCount < 1) return 0;
  const ceilingMs = Math.min(FIRST_CEILING_MS * 2 ** (failureCount - 1), LAST_CEILING_MS);
  return Math.floor(random() * (ceilingMs + 1));
}

/** Spares a backend that fails: all devices of all people would ask it again at once. */
export class SyncBackoff {
  private failureCount = 0;
  private nextAllowedAt?: Date;

  constructor(
    private readonly clock: Clock,
    private readonly random?: () => number,
  ) {}

  get isWaiting(): boolean {
    return this.nextAllowedAt !== undefined && this.clock() < this.nextAllowedAt;
  }

  recordFailure(): void {
    const delayMs = syncBackoffDelay(++this.failureCount, this.random);
    this.nextAllowedAt = new Date(this.clock().getTime() + delayMs);
  }

  reset(): void {
    this.failureCount = 0;
    this.nextAllowedAt = undefined;
  }
}
