import { clockProvider } from '../core/environment/clock.ts';
import { pressesProvider } from '../core/environment/presses.ts';
import { timerProvider } from '../core/environment/timer.ts';
import { reportFailureUnawaited } from '../core/reporting/report_failure_unawaited.ts';
import { provider } from '../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../sources/store/sources_notifier.ts';
import { guideRefreshCoordinatorProvider } from './guides/guide_refresh_coordinator.ts';
import { sourceIndexingCoordinatorProvider } from './source_indexing_coordinator.ts';

const HOUR_MS = 3_600_000;
/** A press may open a channel, whose source is left alone once the account has let it play. */
const SETTLE_MS = 10_000;

/**
 * Brings sources and guides up to date while somebody uses Orvy, at most once an hour: a TV may stay on for weeks,
 * and nothing is read by the clock alone.
 */
export const refreshOnPressProvider = provider<void>((ref) => {
  const readTimeMs = (): number => ref.read(clockProvider)().getTime();
  // The start does as much.
  let lastRefreshMs = readTimeMs();
  let cancel = (): void => undefined;

  const syncSources = async (): Promise<void> => {
    const sources = await ref.read(sourcesNotifierProvider.future);
    for (const source of sources) ref.read(sourceIndexingCoordinatorProvider).syncIfOld(source);
  };
  const refresh = async (): Promise<void> => {
    lastRefreshMs = readTimeMs();
    await Promise.all([syncSources(), ref.read(guideRefreshCoordinatorProvider).refreshDue()]);
  };
  const onPress = (): void => {
    // A clock may also be set back.
    if (Math.abs(readTimeMs() - lastRefreshMs) < HOUR_MS) return;
    cancel();
    cancel = ref.read(timerProvider)(SETTLE_MS, () =>
      reportFailureUnawaited(refresh(), 'refresh_on_press'),
    );
  };

  ref.onDispose(ref.read(pressesProvider).listen(onPress));
  ref.onDispose(() => cancel());
});
