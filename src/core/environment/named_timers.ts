import type { StartTimer } from './timer.ts';

/** At most one timer for each name. */
export class NamedTimers {
  private readonly cancels = new Map<string, () => void>();

  constructor(private readonly startTimer: StartTimer) {}

  /** Takes the place of the timer that had the name. */
  start(name: string, delayMs: number, work: () => void): void {
    this.cancel(name);
    const cancel = this.startTimer(delayMs, () => {
      this.cancels.delete(name);
      work();
    });
    this.cancels.set(name, cancel);
  }

  has(name: string): boolean {
    return this.cancels.has(name);
  }

  cancel(name: string): void {
    this.cancels.get(name)?.();
    this.cancels.delete(name);
  }

  cancelAll(): void {
    for (const name of this.cancels.keys()) this.cancel(name);
  }
}
