/*
 * Keeps a chain of single timeouts going while the app is used. An interaction starts the chain if
 * none is running, and otherwise just renews the time of last use. When a timeout fires, it sends
 * a heartbeat and starts the next, or lets the chain end.
 */
import type { Clock } from '../environment/clock.ts';
import type { AnalyticsService } from './analytics_service.ts';

const HEARTBEAT_INTERVAL_MS = 300_000;
/**
 * As long as the interval: a single touch is exactly 300,000 ms old when the timer fires, counts
 * as idle and sends nothing.
 */
const IDLE_WINDOW_MS = 300_000;

export interface ActivityTrackerOptions {
  readonly analytics: Pick<AnalyticsService, 'heartbeat'>;
  readonly isPlaybackTracked: () => boolean;
  readonly clock: Clock;
}

/** Sends heartbeats while somebody uses the app without playing anything. */
export class ActivityTracker {
  private isActive = true;
  private lastInteraction: Date | undefined;
  private timer: ReturnType<typeof setTimeout> | undefined;

  constructor(private readonly options: ActivityTrackerOptions) {}

  markInteraction(): void {
    this.lastInteraction = this.options.clock();
    if (this.timer === undefined && this.shouldRun) this.startTimer();
  }

  /** Whether the app is in front of somebody. */
  setActive(isActive: boolean): void {
    if (isActive === this.isActive) return;
    this.isActive = isActive;
    // Coming back starts no timer; that waits for the next interaction.
    if (!isActive) this.stop();
  }

  stop(): void {
    clearTimeout(this.timer);
    // markInteraction starts a timer only when this is undefined.
    this.timer = undefined;
  }

  private get shouldRun(): boolean {
    return this.isActive && !this.options.isPlaybackTracked();
  }

  private get isIdle(): boolean {
    const { lastInteraction } = this;
    if (!lastInteraction) return true;
    return this.options.clock().getTime() - lastInteraction.getTime() >= IDLE_WINDOW_MS;
  }

  private startTimer(): void {
    this.timer = setTimeout(() => this.beat(), HEARTBEAT_INTERVAL_MS);
  }

  private beat(): void {
    // Cleared before the checks, since a spent timer left here would keep markInteraction from
    // starting a new one.
    this.timer = undefined;
    // The next interaction starts it again.
    if (!this.shouldRun || this.isIdle) return;
    this.options.analytics.heartbeat();
    this.startTimer();
  }
}
