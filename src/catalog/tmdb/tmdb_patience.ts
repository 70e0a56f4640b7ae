import { type StartTimer, timerProvider } from '../../core/environment/timer.ts';
import { provider } from '../../platform/providers/providers.ts';

/** Who gives up earlier has proved nothing. */
const SILENCE_MS = 3000;

/** The film database may still tell of titles while it finds none. */
type Question = 'title' | 'search';

/** Ends waits for the film database: after one in vain the next ones end at once, until it answers again. */
export class TmdbPatience {
  private readonly silent = new Set<Question>();

  constructor(private readonly startTimer: StartTimer) {}

  /** For the end of a wait, which the answer must cancel. What is known already comes in time. */
  timerFor(question: Question): StartTimer {
    return (delayMs, giveUp) => {
      if (this.silent.has(question) || this.silent.has('title')) return this.startTimer(0, giveUp);
      return this.startTimer(delayMs, () => {
        if (delayMs >= SILENCE_MS) this.noteSilence(question);
        giveUp();
      });
    };
  }

  noteSilence(question: Question): void {
    this.silent.add(question);
  }

  hearAnswer(path: string): void {
    const question = path.startsWith('search/') ? 'search' : 'title';
    // Who was silent on everything is back.
    if (this.silent.has('title')) this.silent.clear();
    else this.silent.delete(question);
  }
}

export const tmdbPatienceProvider = provider((ref) => new TmdbPatience(ref.watch(timerProvider)));
