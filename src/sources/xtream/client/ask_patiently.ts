import { SourceHttpStatusError } from '../../../core/errors/source_exception.ts';

const MAX_ATTEMPTS = 3;
const FIRST_DELAY_MS = 300;
const LONGEST_DELAY_MS = 5_000;

export type Wait = (ms: number) => Promise<void>;

/** Asks again while the panel says "later", and gives its last answer. */
export async function askPatiently<Answer>(
  ask: () => Promise<Answer>,
  wait: Wait = pause,
): Promise<Answer> {
  for (let attempt = 1; ; attempt++) {
    try {
      return await ask();
    } catch (error) {
      if (!saysLater(error) || attempt === MAX_ATTEMPTS) throw error;
      const delayMs = error.retryAfterMs ?? FIRST_DELAY_MS * 2 ** (attempt - 1);
      // Panels ask for minutes; people wait seconds.
      await wait(Math.min(delayMs, LONGEST_DELAY_MS));
    }
  }
}

function pause(ms: number): Promise<void> {
  return new Promise((resolve) => void setTimeout(resolve, ms));
}

export function saysLater(error: unknown): error is SourceHttpStatusError {
  return error instanceof SourceHttpStatusError && [429, 503].includes(error.status);
}
