/** Passes the first value of a name on at once and then the newest one in each interval. */
export class Throttle<Name, Value> {
  /**
   * A name is added only while its timer runs, and a newer value takes the older one's place.
   */
  private readonly waiting = new Map<Name, Value>();
  private readonly timers = new Map<Name, NodeJS.Timeout>();

  constructor(
    private readonly everyMs: number,
    private readonly pass: (name: Name, value: Value) => void,
  ) {}

  set(name: Name, value: Value): void {
    // With 100 ms, values set at 0, 30 and 60 pass as the first at once and the third at 100.
    if (this.timers.has(name)) this.waiting.set(name, value);
    else this.passOn(name, value);
  }

  flush(): void {
    // The timers run on, so a value set right after this still waits.
    for (const [name, value] of this.waiting) this.pass(name, value);
    this.waiting.clear();
  }

  /** Forgets what waits. */
  clear(): void {
    this.waiting.clear();
    for (const timer of this.timers.values()) clearTimeout(timer);
    this.timers.clear();
  }

  private passOn(name: Name, value: Value): void {
    this.pass(name, value);
    const timer = setTimeout(() => {
      this.timers.delete(name);
      // The interval was quiet: no new timer starts, and the next value passes at once.
      if (!this.waiting.has(name)) return;
      const newest = this.waiting.get(name) as Value;
      this.waiting.delete(name);
      this.passOn(name, newest);
    }, this.everyMs);
    this.timers.set(name, timer);
  }
}
