import type { Clock } from '../../core/environment/clock.ts';

interface KeptAnswer {
  readonly answer: unknown;
  readonly untilMs: number;
}

/**
 * Requests under way and answers of late, by what was asked: whoever asks the same gets the same one.
 * A key stands for answers of one type only.
 */
export class RecentAnswers {
  private readonly requests = new Map<string, Promise<unknown>>();
  private readonly kept = new Map<string, KeptAnswer>();

  constructor(private readonly clock: Clock = () => new Date()) {}

  /** The answer that is kept, or a new one, kept as long as it deserves. A failure isn't kept. */
  async get<Answer>(
    key: string,
    ask: () => Promise<Answer>,
    keepMs: (answer: Answer) => number,
  ): Promise<Answer> {
    this.forgetOld();
    const kept = this.kept.get(key);
    if (kept) return kept.answer as Answer;
    return this.join(key, async () => {
      const answer = await ask();
      this.kept.set(key, { answer, untilMs: this.clock().getTime() + keepMs(answer) });
      return answer;
    });
  }

  /** Always a new answer, which isn't kept, or that of a request under way. */
  async join<Answer>(key: string, ask: () => Promise<Answer>): Promise<Answer> {
    this.kept.delete(key);
    const running = this.requests.get(key);
    if (running) return running as Promise<Answer>;
    const request = ask();
    this.requests.set(key, request);
    try {
      return await request;
    } finally {
      this.requests.delete(key);
    }
  }

  private forgetOld(): void {
    const nowMs = this.clock().getTime();
    for (const [key, { untilMs }] of this.kept) {
      if (nowMs >= untilMs) this.kept.delete(key);
    }
  }
}
