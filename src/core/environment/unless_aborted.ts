/** The result, or the signal's reason when that comes first; the work itself goes on. */
export function unlessAborted<Result>(
  result: Promise<Result>,
  signal: AbortSignal | undefined,
): Promise<Result> {
  if (!signal) return result;
  return new Promise((resolve, reject) => {
    const giveUp = (): void => reject(signal.reason as Error);
    if (signal.aborted) giveUp();
    else signal.addEventListener('abort', giveUp, { once: true });
    const stop = (): void => signal.removeEventListener('abort', giveUp);
    result.then(resolve, reject).finally(stop);
  });
}
