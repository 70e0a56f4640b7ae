import type { JsonObject } from '../../platform/json/json_object.ts';
import { askPatiently, type Wait } from './ask_patiently.ts';

const LONGEST_KEPT_MS = 600_000;
const MOST_KEPT = 100;

export type ObjectList = readonly JsonObject[];

interface KeptList {
  readonly objects: ObjectList;
  readonly readAtMs: number;
}

/** What the answers need of time. */
export interface AnswerTime {
  nowMs(): number;
  readonly wait: Wait;
}

const realTime: AnswerTime = {
  nowMs: () => Date.now(),
  wait: (ms) => new Promise((resolve) => void setTimeout(resolve, ms)),
};

/** Requests under way and recent lists. Equal requests share one answer, whichever client asks. */
export class SharedAnswers {
  private readonly requests = new Map<string, Promise<unknown>>();
  private readonly lists = new Map<string, KeptList>();

  constructor(private readonly time: AnswerTime = realTime) {}

  /** A key stands for answers of one type only. */
  async join<Answer>(key: string, ask: () => Promise<Answer>): Promise<Answer> {
    const running = this.requests.get(key);
    if (running) return running as Promise<Answer>;
    const request = askPatiently(ask, this.time.wait);
    this.requests.set(key, request);
    try {
      return await request;
    } finally {
      this.requests.delete(key);
    }
  }

  /** A list that is not older than `keepMs`; without it always a new one, which isn't kept. */
  async list(
    key: string,
    keepMs: number | undefined,
    ask: () => Promise<ObjectList>,
  ): Promise<ObjectList> {
    const kept = this.lists.get(key);
    const ageMs = kept ? this.time.nowMs() - kept.readAtMs : 0;
    if (kept && keepMs !== undefined && ageMs <= keepMs) return kept.objects;
    if (ageMs > (keepMs ?? 0)) this.lists.delete(key);
    return this.join(key, async () => {
      const objects = await ask();
      if (keepMs !== undefined) this.keep(key, objects);
      return objects;
    });
  }

  private keep(key: string, objects: ObjectList): void {
    const nowMs = this.time.nowMs();
    // The oldest come first, since a list that is read again moves to the end.
    this.lists.delete(key);
    for (const [oldKey, { readAtMs }] of this.lists) {
      if (nowMs - readAtMs > LONGEST_KEPT_MS || this.lists.size > MOST_KEPT) {
        this.lists.delete(oldKey);
      }
    }
    this.lists.set(key, { objects, readAtMs: nowMs });
  }
}

export const sharedAnswers = new SharedAnswers();
