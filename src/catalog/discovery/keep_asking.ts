import { repeatEvery } from '../../core/environment/repeat_every.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { isTimeout } from '../../core/errors/is_timeout.ts';
import { isNetworkFailure } from '../../core/reporting/network_failure.ts';
import type { Ref } from '../../platform/providers/providers.ts';

const AGAIN_MS = 15_000;

/** A page that was opened without a network fills by itself once there is one. */
export function keepAsking(ref: Ref, ask: () => void): void {
  ref.onDispose(repeatEvery(ref.read(timerProvider), AGAIN_MS, ask));
}

/** A refusal is an answer: nobody asks for another one. */
export function isOutOfReach(error: unknown): boolean {
  const cause = error instanceof Error && error.cause !== undefined ? error.cause : error;
  return isTimeout(cause) || isNetworkFailure(cause);
}
