import { timerProvider } from '../../core/environment/timer.ts';
import { waitUntilHomeReadyProvider } from '../../core/environment/wait_until_home_ready.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { provider } from '../../platform/providers/providers.ts';
import { activeSourcesProvider } from '../../sources/store/active_sources.ts';
import { guideRefreshCoordinatorProvider } from './guide_refresh_coordinator.ts';

/** Several changes often come at once. */
const SETTLE_MS = 250;

/** Refreshes the guides after the start, and after each change of the sources or of the list of guides. */
export const guideRefreshTriggerProvider = provider<void>((ref) => {
  let isStart = true;
  let cancel = (): void => undefined;

  const refresh = async (afterStart: boolean): Promise<void> => {
    if (afterStart) await ref.read(waitUntilHomeReadyProvider)();
    if (ref.isCurrent) await ref.read(guideRefreshCoordinatorProvider).refreshAll();
  };
  const trigger = (): void => {
    const afterStart = isStart;
    isStart = false;
    cancel();
    cancel = ref.read(timerProvider)(SETTLE_MS, () =>
      reportFailureUnawaited(refresh(afterStart), 'epg_refresh'),
    );
  };

  ref.onDispose(() => cancel());
  ref.listenTo(
    activeSourcesProvider,
    ({ value }) => value,
    (sources) => sources && trigger(),
    { immediate: true },
  );
  ref.listenTo(
    appSettingsProvider,
    ({ value }) => value && { guides: value.epgGuides },
    // That they have arrived is no change.
    (_, previous) => previous && trigger(),
  );
});
