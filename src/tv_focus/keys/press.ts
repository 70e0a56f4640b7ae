const LONG_PRESS_MS = 550;

/** Tells a short press from a long one. */
export class Press {
  private timer: ReturnType<typeof setTimeout> | undefined;

  begin(onLongPress: () => void): void {
    this.cancel();
    this.timer = setTimeout(() => {
      this.timer = undefined;
      onLongPress();
    }, LONG_PRESS_MS);
  }

  /** Whether a short press ends here: one that began here and did not get long. */
  end(): boolean {
    const isShort = this.timer !== undefined;
    this.cancel();
    return isShort;
  }

  cancel(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
  }
}
