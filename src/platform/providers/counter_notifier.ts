import { Notifier } from './notifier.ts';

/** Counts changes of something that is too big to compare: whoever watches it reads again. */
export class CounterNotifier extends Notifier<number> {
  build(): number {
    return 0;
  }

  /** Answers the count before. */
  increment(): number {
    return this.state++;
  }
}
