const BATCH_SIZE = 500;

/** Hands items on in lists of at most 500, each taken before the next is made. */
export class Batches<Item> {
  private waiting: Item[] = [];

  constructor(private readonly deliver: (items: readonly Item[]) => Promise<void>) {}

  async add(items: Iterable<Item>): Promise<void> {
    for (const item of items) {
      this.waiting.push(item);
      if (this.waiting.length === BATCH_SIZE) await this.flush();
    }
  }

  /** Delivers the shorter rest, if there is one. */
  async end(): Promise<void> {
    if (this.waiting.length > 0) await this.flush();
  }

  private async flush(): Promise<void> {
    const items = this.waiting;
    this.waiting = [];
    await this.deliver(items);
  }
}
