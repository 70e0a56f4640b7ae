/** Answers under way and those of late, by what was asked. Whoever asks the same gets the same one. */
export class RecentAnswers<Answer> {
  private readonly requests = new Map<string, Promise<Answer>>();
  private readonly kept = new Map<string, { readonly answer: Answer; readonly untilMs: number }>();

  constructor(
    private readonly keepMs: (answer: Answer) => number,
    private readonly nowMs = (): number => Date.now(),
  ) {}

  /** A failure isn't kept. */
  async get(key: string, ask: () => Promise<Answer>): Promise<Answer> {
    this.forgetOld();
    const kept = this.kept.get(key);
    if (kept) return kept.answer;
    const running = this.requests.get(key);
    if (running) return running;
    const request = ask();
    this.requests.set(key, request);
    try {
      const answer = await request;
      this.kept.set(key, { answer, untilMs: this.nowMs() + this.keepMs(answer) });
      return answer;
    } finally {
      this.requests.delete(key);
    }
  }

  private forgetOld(): void {
    const nowMs = this.nowMs();
    for (const [key, { untilMs }] of this.kept) {
      if (nowMs >= untilMs) this.kept.delete(key);
    }
  }
}
