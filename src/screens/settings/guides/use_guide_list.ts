import { useEffect, useRef, useState } from 'react';
import { timerProvider } from '../../../core/environment/timer.ts';
import { reportFailureUnawaited } from '../../../core/reporting/report_failure_unawaited.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { appSettingsProvider } from '../../../core/settings/app_settings_notifier.ts';
import type { EpgGuide } from '../../../core/settings/epg_guide.ts';
import { deriveGuideList } from '../../../live/epg/guides/derive_guide_list.ts';
import { useErrorSnackBar } from '../../../orvy_design/pages/use_error_snack_bar.ts';
import { useProvider, useProviders } from '../../../platform/providers/react.tsx';
import { activeSourcesProvider } from '../../../sources/store/active_sources.ts';
import { useAppSettings } from '../use_app_settings.ts';
import { withShownGuides } from './change_guide_list.ts';

/** Each change that the app hears of has all guides downloaded anew, so it's told of quick ones together. */
const TELL_AFTER_MS = 1000;

type Change = (stored: readonly EpgGuide[]) => readonly EpgGuide[];

/** The guides in the order in which they are asked, and ways to change the list. */
export function useGuideList() {
  const providers = useProviders();
  const showErrorSnackBar = useErrorSnackBar();
  const { epgGuides = [] } = useAppSettings();
  const sources = useProvider(activeSourcesProvider, ({ value }) => value ?? []);
  const [changed, setChanged] = useState<readonly EpgGuide[]>();
  const untold = useRef<{ guides: readonly EpgGuide[]; profileId?: string }>(undefined);
  const stopTimer = useRef(() => {});

  const [tell] = useState(() => async (): Promise<void> => {
    stopTimer.current();
    if (!untold.current) return;
    const { guides, profileId } = untold.current;
    untold.current = undefined;
    // Another profile, which may be chosen over this page, has its own. These are kept.
    if (profileId === providers.read(selectedProfileIdProvider)) {
      await providers.read(appSettingsProvider.notifier).setEpgGuides(guides);
    }
    if (!untold.current) setChanged(undefined);
  });
  // Whoever leaves the page has finished.
  useEffect(() => () => reportFailureUnawaited(tell(), 'save_guides'), [tell]);

  const stored = changed ?? epgGuides;
  const guides = deriveGuideList(sources, stored);
  return {
    guides,
    change: (change: Change): void => {
      const next = change(withShownGuides(stored, guides));
      untold.current = { guides: next, profileId: providers.read(selectedProfileIdProvider) };
      setChanged(next);
      stopTimer.current();
      const tellNow = () => tell().catch(showErrorSnackBar);
      // The app may be closed until then. What fails now fails again, and is shown.
      const kept = providers.read(appSettingsProvider.notifier).keep({ epgGuides: next });
      kept.catch(() => undefined);
      stopTimer.current = providers.read(timerProvider)(TELL_AFTER_MS, () => void tellNow());
    },
  };
}
