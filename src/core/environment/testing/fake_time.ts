import { overrideValue } from '../../../platform/providers/providers.ts';
import { clockProvider } from '../clock.ts';
import { type StartTimer, timerProvider } from '../timer.ts';

interface Timer {
  dueMs: number;
  readonly work: () => void;
}

/** Time that passes when the test says so: put its `overrides` into the container. */
export class FakeTime {
  private nowMs: number;
  private readonly timers = new Set<Timer>();

  constructor(start = '2026-12-24T20:00:00Z') {
    this.nowMs = Date.parse(start);
  }

  get now(): Date {
    return new Date(this.nowMs);
  }

  readonly startTimer: StartTimer = (delayMs, work) => {
    const timer = { dueMs: this.nowMs + delayMs, work };
    this.timers.add(timer);
    return () => this.timers.delete(timer);
  };

  /** How long it is until each running timer falls due. */
  get delaysMs(): number[] {
    return [...this.timers].map(({ dueMs }) => dueMs - this.nowMs);
  }

  readonly overrides = [
    overrideValue(clockProvider, () => this.now),
    overrideValue(timerProvider, this.startTimer),
  ];

  /** Runs what falls due on the way, each at its own time, and lets promises settle in between. */
  async pass(durationMs: number): Promise<void> {
    const endMs = this.nowMs + durationMs;
    for (let timer = this.next(endMs); timer; timer = this.next(endMs)) {
      this.timers.delete(timer);
      this.nowMs = Math.max(this.nowMs, timer.dueMs);
      timer.work();
      await settle();
    }
    this.nowMs = endMs;
    await settle();
  }

  /** Nothing runs meanwhile: what fell due is late. */
  sleep(durationMs: number): void {
    this.nowMs += durationMs;
  }

  /** As a device does: its timers stand still meanwhile. */
  standBy(durationMs: number): void {
    this.nowMs += durationMs;
    for (const timer of this.timers) timer.dueMs += durationMs;
  }

  private next(endMs: number): Timer | undefined {
    const due = [...this.timers].filter(({ dueMs }) => dueMs <= endMs);
    return due.toSorted((a, b) => a.dueMs - b.dueMs)[0];
  }
}

function settle(): Promise<void> {
  return new Promise((resolve) => {
    setTimeout(resolve, 0);
  });
}
