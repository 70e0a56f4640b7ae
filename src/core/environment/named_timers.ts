import type { StartTimer } from './timer.ts';

/** At most one timer for each name. */
export class NamedTimers<Name extends string = string> {
  private readonly cancels = new Map<Name, () => void>();

  constructor(private readonly startTimer: StartTimer) {}

  /** Takes the place of the timer that had the name. */
  start(name: Name, delayMs: number, work: () => void): void {
    this.cancel(name);
    const cancel = this.startTimer(delayMs, () => {
      this.cancels.delete(name);
      work();
    });
    this.cancels.set(name, cancel);
  }

  has(name: Name): boolean {
    return this.cancels.has(name);
  }

  cancel(name: Name): void {
    this.cancels.get(name)?.();
    this.cancels.delete(name);
  }

  cancelAll(): void {
    for (const name of this.cancels.keys()) this.cancel(name);
  }
}
