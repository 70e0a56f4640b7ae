export const LOOK_EVERY_MS = 2000;
const START_LIMIT_MS = 15_000;
const STALL_LIMIT_MS = 8000;

/** Whether the picture still moves; all times are milliseconds. */
export class DecodeProgress {
  private lastPosition: number | undefined;
  private hasMoved = false;
  /** Since one look before it was seen so, however long ago that was: the device may have slept. */
  private standsSince: number | undefined;

  /** False when the position is that of the last time. */
  advance(position: number, now: number): boolean {
    if (position === this.lastPosition) {
      this.standsSince ??= now - LOOK_EVERY_MS;
      return false;
    }
    if (this.lastPosition !== undefined) this.hasMoved = true;
    this.lastPosition = position;
    this.rest();
    return true;
  }

  /** What stands still on purpose is no stall. */
  rest(): void {
    this.standsSince = undefined;
  }

  /** The limit that was passed, if one was. */
  stalledFor(now: number): number | undefined {
    const limit = this.hasMoved ? STALL_LIMIT_MS : START_LIMIT_MS;
    return now - (this.standsSince ?? now) >= limit ? limit : undefined;
  }
}
