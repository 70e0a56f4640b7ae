interface Download<Value> {
  readonly result: Promise<Value>;
  readonly controller: AbortController;
  waiting: number;
}

/**
 * One download for all who want the same thing, a few at a time. It ends when nobody waits for it any
 * more, so that pictures scrolled past don't keep the next ones waiting.
 */
export class SharedDownloads<Value> {
  private readonly downloads = new Map<string, Download<Value>>();
  private readonly queue: (() => void)[] = [];
  private running = 0;

  constructor(private readonly maxRunning: number) {}

  async get(
    key: string,
    start: (signal: AbortSignal) => Promise<Value>,
    signal: AbortSignal,
  ): Promise<Value> {
    signal.throwIfAborted();
    const download = this.downloads.get(key) ?? this.begin(key, start);
    download.waiting++;
    const leave = (): void => {
      download.waiting--;
      if (download.waiting > 0) return;
      this.forget(key, download);
      download.controller.abort();
    };
    signal.addEventListener('abort', leave);
    try {
      return await download.result;
    } finally {
      signal.removeEventListener('abort', leave);
    }
  }

  private begin(key: string, start: (signal: AbortSignal) => Promise<Value>): Download<Value> {
    const controller = new AbortController();
    const result = this.inTurn(() => start(controller.signal), controller.signal);
    const download = { result, controller, waiting: 0 };
    this.downloads.set(key, download);
    const forget = (): void => this.forget(key, download);
    result.then(forget, forget);
    return download;
  }

  private forget(key: string, download: Download<Value>): void {
    if (this.downloads.get(key) === download) this.downloads.delete(key);
  }

  private async inTurn(start: () => Promise<Value>, signal: AbortSignal): Promise<Value> {
    if (this.running >= this.maxRunning) await new Promise<void>((go) => this.queue.push(go));
    else this.running++;
    try {
      signal.throwIfAborted();
      return await start();
    } finally {
      // The place goes to the next one, or becomes free.
      const next = this.queue.shift();
      if (next) next();
      else this.running--;
    }
  }
}
