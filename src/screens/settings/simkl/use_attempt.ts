import { useState } from 'react';

/** Does what a row asks for. */
export type Attempt = (work: () => Promise<void>) => Promise<void>;

/** Several rows share one place that says what went wrong last. */
export function useAttempt(): { readonly attempt: Attempt; readonly error: unknown } {
  const [error, setError] = useState<unknown>();
  const attempt: Attempt = async (work) => {
    setError(undefined);
    await work().catch(setError);
  };
  return { attempt, error };
}
