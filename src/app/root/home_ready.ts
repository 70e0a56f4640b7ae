import { continueWatchingProvider } from '../../account/watching/continue_watching.ts';
import { type StartTimer, timerProvider } from '../../core/environment/timer.ts';
import { isSignedInProvider } from '../../core/session/is_signed_in.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { type AsyncValue, provider, type Reader } from '../../platform/providers/providers.ts';
import { favoriteRecordsProvider } from '../../watch_state/favorite_records_provider.ts';

/** How long background work leaves the first home screen alone. */
export const startupTimingProvider = provider(() => ({
  minimumWaitMs: 2000,
  maximumWaitMs: 15_000,
}));

/** Whether the first home screen still loads what it shows. */
export const homeBusyProvider = provider(
  (ref) => {
    if (ref.watch(isSignedInProvider) && !ref.watch(selectedProfileIdProvider)) return true;
    const isInProgressLoading = ref.watch(continueWatchingProvider, isFirstLoad);
    const areFavoritesLoading = ref.watch(favoriteRecordsProvider, isFirstLoad);
    return isInProgressLoading || areFavoritesLoading;
  },
  { auto: true },
);

/** Ends when the home has its data for the first time. */
export const homeReadyProvider = provider(
  (ref) =>
    new Promise<void>((resolve) => {
      ref.listen(homeBusyProvider, (isBusy) => !isBusy && resolve(), { immediate: true });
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

function isFirstLoad({ isLoading, hasValue }: AsyncValue<unknown>): boolean {
  return isLoading && !hasValue;
}

function pass(startTimer: StartTimer, ms: number): Promise<void> {
  return new Promise((resolve) => void startTimer(ms, resolve));
}
