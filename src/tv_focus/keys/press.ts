const LONG_PRESS_MS = 550;

/** Tells a short press from a long one. */
export class Press {
  private timer: ReturnType<typeof setTimeout> | undefined;
  private isShort = false;

  begin(onLongPress: () => void): void {
    this.cancel();
    this.isShort = true;
    this.timer = setTimeout(() => {
      this.isShort = false;
      onLongPress();
    }, LONG_PRESS_MS);
  }

  /** From here on it can't get long any more. */
  release(): void {
    clearTimeout(this.timer);
  }

  /** Whether a short press ends here: one that began here and did not get long. */
  end(): boolean {
    const { isShort } = this;
    this.cancel();
    return isShort;
  }

  cancel(): void {
    this.release();
    this.isShort = false;
  }
}
