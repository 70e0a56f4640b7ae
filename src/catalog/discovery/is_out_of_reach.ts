import { isTimeout } from '../../core/errors/is_timeout.ts';
import { isNetworkFailure } from '../../core/reporting/network_failure.ts';

/** A refusal is an answer: nobody asks for another one. */
export function isOutOfReach(error: unknown): boolean {
  const cause = error instanceof Error && error.cause !== undefined ? error.cause : error;
  return isTimeout(cause) || isNetworkFailure(cause);
}
