import { isWithin } from '../../../core/environment/clock.ts';

const DELAYS_MS = [250, 2000, 4000];
const WINDOW_MS = 120_000;

/** How often a channel that ends is opened again before it is given up. */
export class LiveRestartBudget {
  private attempts = 0;
  private lastRestart = -Infinity;

  /** None when the budget is spent; a quiet time restores it. */
  nextDelay(now: number): number | undefined {
    if (!isWithin(WINDOW_MS, this.lastRestart, now)) this.attempts = 0;
    const delay = DELAYS_MS[this.attempts];
    if (delay === undefined) return undefined;
    this.attempts++;
    this.lastRestart = now;
    return delay;
  }
}
