interface RunningRead {
  readonly ended: Promise<unknown>;
  readonly abort: AbortController;
}

/** Either a source is read into the catalogues, or they are changed: what is read meanwhile would be lost. */
export class CatalogueTurns {
  /** Ends when nobody changes them. */
  private changes: Promise<unknown> = Promise.resolve();
  private reading?: RunningRead;

  /** Reads when no change is under way, and begins anew when one broke it off. */
  async read(work: (signal: AbortSignal) => Promise<void>): Promise<void> {
    await this.untilUnchanged();
    const abort = new AbortController();
    const ended = work(abort.signal);
    this.reading = { ended, abort };
    try {
      await ended;
    } catch (error) {
      if (!abort.signal.aborted) throw error;
    } finally {
      this.reading = undefined;
    }
    if (abort.signal.aborted) await this.read(work);
  }

  /** Ends the running read; it looks anew whether there is anything to read. */
  breakOff(): void {
    this.reading?.abort.abort();
  }

  /** Holds reads back until the change, which has begun, is over. */
  holdFor(change: Promise<unknown>): void {
    this.changes = Promise.allSettled([this.changes, change]);
  }

  /** The same for a change that no running read would survive. */
  changeAlone<Result>(change: () => Promise<Result>): Promise<Result> {
    const { reading } = this;
    this.breakOff();
    const result = Promise.allSettled([reading?.ended]).then(change);
    this.holdFor(result);
    return result;
  }

  private async untilUnchanged(): Promise<void> {
    for (let seen: unknown; seen !== this.changes;) {
      seen = this.changes;
      await seen;
    }
  }
}
