/*
 * Turns the set of record kinds that a sync changed into calls on the providers that show those
 * records, so that the app doesn't go on with old values. Each kind is checked by itself, and one
 * without a branch here causes nothing of its own.
 */
import type { SyncEntity } from '../../core/outbox/sync_entity.ts';
import { appSettingsProvider } from '../../core/settings/app_settings_notifier.ts';
import { invalidateGuideProviders } from '../../live/epg/epg_now_next_provider.ts';
import {
  liveGroupOrderProvider,
  liveGroupVisibilityProvider,
} from '../../live/groups/live_group_preferences.ts';
import type { Reader } from '../../platform/providers/providers.ts';
import { sourcesNotifierProvider } from '../../sources/store/sources_notifier.ts';
import { accountBootstrapProvider } from '../auth/account_bootstrap.ts';
import { onboardingProgressProvider } from '../onboarding/onboarding_progress_notifier.ts';
import { simklConnectionProvider } from '../simkl/simkl_connection_notifier.ts';
import { accountDevicesProvider } from './account_devices.ts';
import { lastSyncTimeProvider } from './last_sync_time.ts';

/** Has the app show what was written behind its back. Favourites and progress tell it themselves. */
export function reloadSyncedState(providers: Reader, kinds: ReadonlySet<SyncEntity>): void {
  // Tied to no kind: these two are invalidated even when the set is empty.
  providers.invalidate(lastSyncTimeProvider);
  providers.invalidate(accountDevicesProvider);
  if (kinds.has('liveGroup')) {
    providers.invalidate(liveGroupVisibilityProvider);
    providers.invalidate(liveGroupOrderProvider);
  }
  if (kinds.has('setting') || kinds.has('accountFlag')) providers.invalidate(appSettingsProvider);
  if (kinds.has('epgBinding')) invalidateGuideProviders(providers);
  if (kinds.has('source')) providers.invalidate(sourcesNotifierProvider);
  if (kinds.has('profile')) providers.invalidate(accountBootstrapProvider);
  // Not awaited, so a caller must not count on the onboarding progress being fresh when this
  // function returns. The same kind has also invalidated the settings above.
  if (kinds.has('accountFlag')) void providers.read(onboardingProgressProvider.notifier).reload();
  if (kinds.has('simklConnection')) providers.invalidate(simklConnectionProvider);
}
