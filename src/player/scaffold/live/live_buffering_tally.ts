const BEHIND_AFTER_MS = 15_000;

/** How much a channel has stood still since it was opened, and so lags behind. */
export class LiveBufferingTally {
  private accumulated = 0;
  private stallStart: number | undefined;

  stallStarted(now: number): void {
    this.stallStart ??= now;
  }

  stallEnded(now: number): void {
    this.accumulated = this.total(now);
    this.stallStart = undefined;
  }

  /** What the server sent twice counts like a stall. */
  addDrift(duration: number): void {
    this.accumulated += Math.max(0, duration);
  }

  total(now: number): number {
    return this.accumulated + (this.stallStart === undefined ? 0 : now - this.stallStart);
  }

  isBehind(now: number): boolean {
    return this.total(now) >= BEHIND_AFTER_MS;
  }

  /** How long a stall that runs must still last. */
  untilBehind(now: number): number {
    return Math.max(0, BEHIND_AFTER_MS - this.total(now));
  }
}
