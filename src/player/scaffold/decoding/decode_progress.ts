const START_LIMIT_MS = 15_000;
const STALL_LIMIT_MS = 8000;

/** Whether the picture still moves; all times are milliseconds. */
export class DecodeProgress {
  private lastPosition: number | undefined;
  private hasMoved = false;

  constructor(private lastChange: number) {}

  /** False when the position is that of the last time. */
  advance(position: number, now: number): boolean {
    if (position === this.lastPosition) return false;
    if (this.lastPosition !== undefined) this.hasMoved = true;
    this.lastPosition = position;
    this.lastChange = now;
    return true;
  }

  /** What stands still on purpose is no stall. */
  rest(now: number): void {
    this.lastChange = now;
  }

  /** The limit that was passed, if one was. */
  stalledFor(now: number): number | undefined {
    const limit = this.hasMoved ? STALL_LIMIT_MS : START_LIMIT_MS;
    return now - this.lastChange >= limit ? limit : undefined;
  }
}
