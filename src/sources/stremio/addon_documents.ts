/*
 * Keeps JSON documents by address for 30 seconds and lets readers who overlap share one request.
 * `read` first drops what is too old, then looks among the kept documents, then among the running
 * requests, and only then calls `ask`. A failure reaches everyone who waits on that request but is
 * not kept, so the next read asks again.
 */
import type { Clock } from '../../app/environment/clock.ts';
import type { JsonObject } from '../../platform/json/json_object.ts';

const FRESH_MS = 30_000;

interface KeptDocument {
  readonly document: JsonObject;
  readonly readAtMs: number;
}

/** What addons answered lately. Whoever asks for the same address meanwhile shares one request. */
export class AddonDocuments {
  private readonly requests = new Map<string, Promise<JsonObject>>();
  private readonly kept = new Map<string, KeptDocument>();

  constructor(private readonly clock: Clock = () => new Date()) {}

  async read(url: string, ask: () => Promise<JsonObject>): Promise<JsonObject> {
    this.dropOld();
    const kept = this.kept.get(url);
    if (kept) return kept.document;
    const running = this.requests.get(url);
    if (running) return running;
    const request = ask();
    // Nothing is awaited between the lookup and this line, so two callers cannot both start a
    // request.
    this.requests.set(url, request);
    try {
      const document = await request;
      // The age counts from the arrival of the answer, not from the start of the request.
      this.kept.set(url, { document, readAtMs: this.clock().getTime() });
      return document;
    } finally {
      this.requests.delete(url);
    }
  }

  private dropOld(): void {
    const nowMs = this.clock().getTime();
    for (const [url, { readAtMs }] of this.kept) {
      if (nowMs - readAtMs >= FRESH_MS) this.kept.delete(url);
    }
  }
}

export const addonDocuments = new AddonDocuments();
