import type { StartTimer } from './timer.ts';

/** Does the work again and again, for the first time after one interval; the answer ends it. */
export function repeatEvery(
  startTimer: StartTimer,
  intervalMs: number,
  work: () => void,
): () => void {
  let cancel = (): void => undefined;
  const wait = (): void => {
    cancel = startTimer(intervalMs, () => {
      wait();
      work();
    });
  };
  wait();
  return () => cancel();
}
