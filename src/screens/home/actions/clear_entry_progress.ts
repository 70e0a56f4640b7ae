import { confirmClearProgress } from '../../../account/watching/confirm_clear_progress.ts';
import { uiLocaleProvider } from '../../../core/texts/app_locale.ts';
import { lookupOrvyL10n } from '../../../core/texts/orvy_l10n.ts';
import type { Router } from '../../../platform/navigator/router.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import { clearTitleProgressProvider } from '../../../watch_state/change_progress.ts';
import type { ContinueWatchingEntry } from '../data/home_lists.ts';

/** Forgets a film, or a series with all its episodes, on every device: that is why it asks first. */
export function clearContinueEntryProgress(
  providers: Reader,
  router: Router,
  { progress }: ContinueWatchingEntry,
): Promise<void> {
  const texts = lookupOrvyL10n(providers.read(uiLocaleProvider));
  return confirmClearProgress(router, texts, () =>
    providers.read(clearTitleProgressProvider).call(progress.identity),
  );
}
