import { type Clock, clockProvider, isWithin } from '../../core/environment/clock.ts';
import { type StartTimer, timerProvider } from '../../core/environment/timer.ts';
import { provider } from '../../platform/providers/providers.ts';

/** Who gives up earlier has proved nothing. */
const SILENCE_MS = 3000;
/** Later it may well be back: nobody need have asked meanwhile. */
const BELIEVED_MS = 10 * 60 * 1000;
/** Only an answer tells that it is back, so each title gives it that long. */
const LEAST_WAIT_MS = 500;
/** A title has several questions, one after the other. */
const ONE_TITLE_MS = 2000;

/** The film database may still tell of titles while it finds none. */
type Question = 'title' | 'search';

/** Waits for the film database count from when it fell silent: people wait once, until it answers again. */
export class TmdbPatience {
  /** When the first wait in vain began. */
  private readonly silences = new Map<Question, number>();
  /** When somebody last waited in vain. */
  private gaveUpAt = -Infinity;

  constructor(
    private readonly clock: Clock,
    private readonly startTimer: StartTimer,
  ) {}

  /** For the end of a wait, which the answer must cancel. What is known already comes in time. */
  timerFor(question: Question): StartTimer {
    return (delayMs, giveUp) => {
      const since = Math.min(this.silentSince(question), this.silentSince('title'));
      const now = Number(this.clock());
      const hasJustWaited = isWithin(ONE_TITLE_MS, this.gaveUpAt, now);
      const leastMs = hasJustWaited ? 0 : Math.min(delayMs, LEAST_WAIT_MS);
      return this.startTimer(Math.max(leastMs, since + delayMs - now), () => {
        this.gaveUpAt = Number(this.clock());
        if (delayMs >= SILENCE_MS) this.silences.set(question, since);
        giveUp();
      });
    };
  }

  /** For who has waited that long by another timer. */
  noteSilence(question: Question): void {
    const now = Number(this.clock());
    this.gaveUpAt = now;
    this.silences.set(question, Math.min(this.silentSince(question), now - SILENCE_MS));
  }

  hearAnswer(path: string): void {
    const question = path.startsWith('search/') ? 'search' : 'title';
    // Who was silent on everything is back.
    if (this.silences.has('title')) this.silences.clear();
    else this.silences.delete(question);
  }

  private silentSince(question: Question): number {
    const now = Number(this.clock());
    const since = this.silences.get(question) ?? now;
    return isWithin(BELIEVED_MS, since, now) ? since : now;
  }
}

export const tmdbPatienceProvider = provider(
  (ref) => new TmdbPatience(ref.watch(clockProvider), ref.watch(timerProvider)),
);
