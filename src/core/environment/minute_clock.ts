import { streamProvider } from '../../platform/providers/providers.ts';
import { clockProvider, isWithin } from './clock.ts';
import { repeatEvery } from './repeat_every.ts';
import { timerProvider } from './timer.ts';

const MINUTE_MS = 60_000;
/** In standby timers stand still, and the time doesn't. */
const LOOK_EVERY_MS = 1000;

/** The current time, at once and then every minute. */
export const minuteClockProvider = streamProvider<Date>((ref, emit) => {
  const readTime = ref.watch(clockProvider);
  let told = readTime();
  const look = (): void => {
    const now = readTime();
    if (isWithin(MINUTE_MS, told, now)) return;
    told = now;
    emit(now);
  };
  ref.onDispose(repeatEvery(ref.watch(timerProvider), LOOK_EVERY_MS, look));
  emit(told);
});
