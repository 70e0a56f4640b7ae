const LONGEST_TIMER_MS = 2 ** 31 - 1;

export class TimeoutError extends Error {
  override readonly name = 'TimeoutError';
  readonly code = 'TIMEOUT';
}

/** Ends a step that takes too long; the answer is called when the step is done. */
export function startLimit(
  ms: number | undefined,
  step: string,
  end: (error: TimeoutError) => void,
): () => void {
  // Node takes a longer time for one millisecond.
  if (ms === undefined || ms > LONGEST_TIMER_MS) return () => {};
  const timer = setTimeout(() => end(new TimeoutError(`${step} took longer than ${ms} ms.`)), ms);
  return () => clearTimeout(timer);
}
