import { type StartTimer, timerProvider } from '../../core/environment/timer.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { homeListsLoadingProvider } from '../../screens/home/data/home_lists.ts';

/** How long background work leaves the first home screen alone. */
export const startupTimingProvider = provider(() => ({
  minimumWaitMs: 2000,
  maximumWaitMs: 15_000,
}));

/** Ends when the home has its data for the first time. */
export const homeReadyProvider = provider(
  (ref) =>
    new Promise<void>((resolve) => {
      ref.listen(homeListsLoadingProvider, (isBusy) => !isBusy && resolve(), { immediate: true });
    }),
);

/** Waits until background work no longer competes with the first home screen. */
export async function waitUntilHomeReady(providers: Reader): Promise<void> {
  const startTimer = providers.read(timerProvider);
  const homeReady = providers.read(homeReadyProvider);
  const { minimumWaitMs, maximumWaitMs } = providers.read(startupTimingProvider);
  await Promise.all([
    pass(startTimer, minimumWaitMs),
    Promise.race([homeReady, pass(startTimer, maximumWaitMs)]),
  ]);
}

function pass(startTimer: StartTimer, ms: number): Promise<void> {
  return new Promise((resolve) => void startTimer(ms, resolve));
}
