import { streamProvider } from '../../platform/providers/providers.ts';
import { clockProvider } from './clock.ts';
import { repeatEvery } from './repeat_every.ts';
import { timerProvider } from './timer.ts';

const MINUTE_MS = 60_000;

/** The current time, at once and then every minute. */
export const minuteClockProvider = streamProvider<Date>((ref, emit) => {
  const now = ref.watch(clockProvider);
  ref.onDispose(repeatEvery(ref.watch(timerProvider), MINUTE_MS, () => emit(now())));
  emit(now());
});
