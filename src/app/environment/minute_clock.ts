/*
 * Emits the time on a timer that each tick starts anew.
 */
import { streamProvider } from '../../platform/providers/providers.ts';
import { clockProvider } from './clock.ts';
import { timerProvider } from './timer.ts';

const MINUTE_MS = 60_000;

/** The current time, at once and then every minute. */
export const minuteClockProvider = streamProvider<Date>((ref, emit) => {
  const now = ref.watch(clockProvider);
  const startTimer = ref.watch(timerProvider);
  let cancel = (): void => undefined;
  const tick = (): void => {
    cancel = startTimer(MINUTE_MS, tick);
    emit(now());
  };
  tick();
  // Wrapped in a function to call the newest `cancel`; passing `cancel` itself would keep the
  // first timer's.
  ref.onDispose(() => cancel());
});
