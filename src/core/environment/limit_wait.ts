import type { StartTimer } from './timer.ts';

/** The result, or a "TimeoutError" when it takes longer; the work itself goes on. */
export async function limitWait<Result>(
  startTimer: StartTimer,
  limitMs: number,
  result: Promise<Result>,
): Promise<Result> {
  let cancel = (): void => undefined;
  const limit = new Promise<never>((_, reject) => {
    const giveUp = (): void => reject(new DOMException('No answer in time', 'TimeoutError'));
    cancel = startTimer(limitMs, giveUp);
  });
  try {
    return await Promise.race([result, limit]);
  } finally {
    cancel();
  }
}
