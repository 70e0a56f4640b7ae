const MIN_JUMP_MS = 1000;
const MAX_JUMP_MS = 90_000;
const SETTLE_MS = 5000;
const MIN_GAP_MS = 8000;

/** Notices that a server repeats what it has already sent, as many do after a reconnection. */
export class LiveRewindDetector {
  private openedAt = -Infinity;
  private lastDetection = -Infinity;
  private lastPosition: number | undefined;

  reset(now: number): void {
    this.openedAt = now;
    this.lastPosition = undefined;
  }

  /** How far the channel jumped back. */
  observe(position: number, now: number): number | undefined {
    const jump = (this.lastPosition ?? position) - position;
    this.lastPosition = position;
    if (now - this.openedAt < SETTLE_MS || now - this.lastDetection < MIN_GAP_MS) return undefined;
    if (jump < MIN_JUMP_MS || jump > MAX_JUMP_MS) return undefined;
    this.lastDetection = now;
    return jump;
  }
}
