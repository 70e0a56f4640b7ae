/*
 * Hands out growing waits between tries until a reset starts them over.
 */
import { provider } from '../../platform/providers/providers.ts';

const BASE_DELAY_MS = 5000;
const MAX_DELAY_MS = 30_000;
const MAX_DOUBLINGS = 3;

/** How long to wait before the backend is tried again. */
export class ReconnectBackoff {
  private attempts = 0;

  nextDelayMs(): number {
    // Successive calls give 5, 10, 20 and 30 s, since 40 s exceeds the maximum.
    const doublings = Math.min(this.attempts++, MAX_DOUBLINGS);
    return Math.min(BASE_DELAY_MS * 2 ** doublings, MAX_DELAY_MS);
  }

  reset(): void {
    this.attempts = 0;
  }
}

export const reconnectBackoffProvider = provider(() => new ReconnectBackoff());
