import type { Ref } from '../../platform/providers/providers.ts';
import { connectivityProvider } from './connectivity.ts';
import { timerProvider } from './timer.ts';

const FIRST_PAUSE_MS = 15_000;

/** Has a provider that failed begin anew: after ever longer pauses, and when the device changes its network. */
export class Retries {
  private pauseMs = FIRST_PAUSE_MS;

  constructor(private readonly longestPauseMs: number) {}

  /** As long as nobody listens to the provider, it waits for that as well. */
  planNext(ref: Ref): void {
    const goOn = () => {
      // Only a pause that has passed makes the next one longer: people also reload by hand.
      this.pauseMs = Math.min(2 * this.pauseMs, this.longestPauseMs);
      ref.invalidateSelf();
    };
    ref.onDispose(ref.read(timerProvider)(this.pauseMs, goOn));
    ref.listenTo(
      connectivityProvider,
      ({ value }) => value,
      (_, before) => {
        if (!before) return;
        this.reset();
        ref.invalidateSelf();
      },
    );
  }

  reset(): void {
    this.pauseMs = FIRST_PAUSE_MS;
  }
}
