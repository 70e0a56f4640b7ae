import type { Clock } from '../environment/clock.ts';
import { AnalyticsEvent } from './analytics_event.ts';
import type { AnalyticsService } from './analytics_service.ts';

const MINUTE_MS = 60_000;
const HEARTBEAT_INTERVAL_MS = 5 * MINUTE_MS;
/** Nobody watches longer without touching anything: the device was left on. */
const CAP_MS = 240 * MINUTE_MS;
const MINIMUM_STOP_MS = MINUTE_MS;
const MAX_MINUTES = 240;

type Timer = ReturnType<typeof setTimeout>;

/** What begins to play, as far as measuring is concerned. */
export interface TrackedContent {
  /** Under which the watched time is reported. */
  readonly label: string;
  /** Tells one content from the next. */
  readonly key?: string;
  /** Runs once, when the content really plays. */
  readonly onFirstPlay?: () => void;
}

/** Measures how long people watch. One run may span several contents, as when zapping. */
export class PlaybackAnalyticsTracker {
  private isTracking = false;
  private isPlaying = false;
  private isForeground = true;
  private isCapped = false;
  private content: TrackedContent | undefined;
  private pendingStartCallback: (() => void) | undefined;
  private hasStartCallbackFired = false;
  /** That of the last content that played. */
  private label: string | undefined;
  private hasStartedPlaying = false;
  private watchedTotalMs = 0;
  private playedTowardsCapMs = 0;
  private runningSince: number | undefined;
  private lastHeartbeat: number | undefined;
  private heartbeatTimer: Timer | undefined;
  private capTimer: Timer | undefined;

  constructor(
    private readonly analytics: Pick<AnalyticsService, 'heartbeat' | 'trackEvent'>,
    private readonly clock: Clock,
  ) {}

  get tracking(): boolean {
    return this.isTracking;
  }

  /** Whether a content of this run was announced already, so that the next one is a switch. */
  get startCallbackFired(): boolean {
    return this.hasStartCallbackFired;
  }

  isCurrent(key: string | undefined): boolean {
    return this.isTracking && key !== undefined && key === this.content?.key;
  }

  start(content: TrackedContent): void {
    this.end();
    this.isTracking = true;
    this.isPlaying = false;
    this.isCapped = false;
    this.watchedTotalMs = 0;
    this.playedTowardsCapMs = 0;
    this.lastHeartbeat = this.now();
    this.expect(content);
  }

  /** Goes on with the same run; the watched time of both contents counts together. */
  beginOrSwitch(content: TrackedContent, { restartCap = false } = {}): void {
    if (!this.isTracking) {
      this.start(content);
      return;
    }
    const isSwitch = !this.isCurrent(content.key);
    if (isSwitch) this.expect(content);
    if (restartCap) this.resetCap();
    if (isSwitch) this.fireStartCallback();
  }

  setPlaying(isPlaying: boolean): void {
    if (isPlaying === this.isPlaying) return;
    this.accumulate();
    this.isPlaying = isPlaying;
    if (isPlaying && this.isTracking) {
      this.hasStartedPlaying = true;
      this.fireStartCallback();
    }
    this.reschedule();
  }

  setForeground(isForeground: boolean): void {
    if (isForeground === this.isForeground) return;
    this.accumulate();
    this.isForeground = isForeground;
    if (isForeground) this.restartCap();
    else if (this.isTracking) this.sendStopEvent();
    this.reschedule();
  }

  /** The present content stops for another one; nothing happens when that is the present one. */
  pause({ exceptKey }: { readonly exceptKey?: string } = {}): void {
    if (this.isCurrent(exceptKey)) return;
    this.hasStartedPlaying = false;
    this.setPlaying(false);
  }

  resetCap(): void {
    this.accumulate();
    this.restartCap();
    this.reschedule();
  }

  end(): void {
    if (!this.isTracking) return;
    this.accumulate();
    this.sendStopEvent();
    this.isTracking = false;
    this.content = undefined;
    this.pendingStartCallback = undefined;
    this.label = undefined;
    this.hasStartedPlaying = false;
    this.hasStartCallbackFired = false;
    this.reschedule();
  }

  /** Ends without a word. */
  dispose(): void {
    this.isTracking = false;
    this.cancelTimers();
  }

  private expect(content: TrackedContent): void {
    this.content = content;
    this.pendingStartCallback = content.onFirstPlay;
  }

  private fireStartCallback(): void {
    if (!this.isTracking || !this.hasStartedPlaying) return;
    this.label = this.content?.label;
    const callback = this.pendingStartCallback;
    this.pendingStartCallback = undefined;
    if (!callback) return;
    callback();
    this.hasStartCallbackFired = true;
  }

  private accumulate(): void {
    if (this.runningSince === undefined) return;
    // A clock that was set back must not take watched time away.
    const playedMs = Math.max(0, this.now() - this.runningSince);
    this.watchedTotalMs += playedMs;
    this.playedTowardsCapMs += playedMs;
    this.runningSince = undefined;
  }

  private restartCap(): void {
    this.playedTowardsCapMs = 0;
    this.isCapped = false;
  }

  private reschedule(): void {
    this.cancelTimers();
    if (!this.isTracking || !this.isPlaying || !this.isForeground || this.isCapped) return;
    const now = this.now();
    this.runningSince = now;
    this.scheduleHeartbeat((this.lastHeartbeat ?? now) + HEARTBEAT_INTERVAL_MS - now);
    this.capTimer = setTimeout(() => this.cap(), Math.max(0, CAP_MS - this.playedTowardsCapMs));
  }

  private scheduleHeartbeat(delayMs: number): void {
    this.heartbeatTimer = setTimeout(
      () => {
        this.lastHeartbeat = this.now();
        this.analytics.heartbeat();
        this.scheduleHeartbeat(HEARTBEAT_INTERVAL_MS);
      },
      Math.max(0, delayMs),
    );
  }

  private cap(): void {
    this.accumulate();
    this.playedTowardsCapMs = CAP_MS;
    this.isCapped = true;
    this.reschedule();
  }

  private cancelTimers(): void {
    clearTimeout(this.heartbeatTimer);
    clearTimeout(this.capTimer);
    this.heartbeatTimer = undefined;
    this.capTimer = undefined;
  }

  private sendStopEvent(): void {
    const watchedMs = this.watchedTotalMs;
    this.watchedTotalMs = 0;
    if (watchedMs < MINIMUM_STOP_MS || this.label === undefined) return;
    const minutes = Math.round(Math.floor(watchedMs / 1000) / 60);
    this.lastHeartbeat = this.now();
    this.analytics.trackEvent(
      new AnalyticsEvent('playback', 'stop', this.label, Math.min(minutes, MAX_MINUTES)),
    );
  }

  private now(): number {
    return this.clock().getTime();
  }
}
