import { timerProvider } from '../../../core/environment/timer.ts';
import { Notifier, notifierProvider } from '../../../platform/providers/providers.ts';

const PATIENCE_MS = 3000;

/** Whether the start still waits for the first word on updates: offline it would never come. */
class UpdatePatienceNotifier extends Notifier<boolean> {
  build(): boolean {
    const startTimer = this.ref.watch(timerProvider);
    this.ref.onDispose(
      startTimer(PATIENCE_MS, () => {
        this.state = false;
      }),
    );
    return true;
  }
}

export const updatePatienceProvider = notifierProvider(UpdatePatienceNotifier);
