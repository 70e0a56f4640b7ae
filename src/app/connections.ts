/*
 * Fills providers declared in lower modules with implementations from account, indexing, live and
 * player code, so that those modules need not import upwards. Two overrides watch their source and
 * pass on its current value. The others hand out functions or an object of functions, which do
 * their reading when called and so see the state of that moment.
 */
import { accountSessionProvider } from '../account/auth/account_session.ts';
import { accountDevicesBucketProvider } from '../account/auth/devices_bucket.ts';
import { reportLegalAcceptance } from '../account/auth/report_legal_acceptance.ts';
import { forgetLeasesProvider } from '../account/leases/forget_leases.ts';
import { playbackLeaseProvider } from '../account/leases/playback_lease_notifier.ts';
import { endPlaybackProvider } from '../account/profiles/end_playback.ts';
import { profileSettingsCopyProvider } from '../account/profiles/profile_settings_copy.ts';
import { audienceDevicesProvider } from '../core/analytics/audience_dimensions.ts';
import { waitUntilHomeReadyProvider } from '../core/environment/wait_until_home_ready.ts';
import { reportFailureUnawaited } from '../core/reporting/report_failure_unawaited.ts';
import { signedInSessionProvider } from '../core/session/account_session.ts';
import { selectedProfileIdProvider } from '../core/session/selected_profile_id.ts';
import { settingsFollowersProvider } from '../core/settings/settings_followers.ts';
import { guideRefreshCoordinatorProvider } from '../indexing/guides/guide_refresh_coordinator.ts';
import { invalidateGuideProviders } from '../live/epg/epg_now_next_provider.ts';
import { override, type Override, provider } from '../platform/providers/providers.ts';
import { leavePlayback } from '../player/page/leave_playback.ts';
import { waitUntilHomeReady } from './root/home_ready.ts';

/** What lower floors need from above. */
export const connections: readonly Override[] = [
  override(
    signedInSessionProvider,
    provider((ref) => ref.watch(accountSessionProvider)),
  ),
  override(
    audienceDevicesProvider,
    provider((ref) => ref.watch(accountDevicesBucketProvider)),
  ),
  override(
    forgetLeasesProvider,
    provider((ref) => () => ref.read(playbackLeaseProvider.notifier).reset()),
  ),
  override(
    endPlaybackProvider,
    provider((ref) => () => leavePlayback(ref)),
  ),
  override(
    waitUntilHomeReadyProvider,
    provider((ref) => () => waitUntilHomeReady(ref)),
  ),
  override(
    settingsFollowersProvider,
    provider((ref) => ({
      // The inner call reaches the imported function, not this method: a method's name is not in
      // scope in its own body.
      async reportLegalAcceptance() {
        const session = ref.read(accountSessionProvider).value;
        // Without a signed-in session there is no user id to report for, so the call ends quietly.
        if (session) await reportLegalAcceptance(ref, session.user.id, true);
      },
      pushProfileSettings(changes) {
        const profileId = ref.read(selectedProfileIdProvider);
        // With no profile selected the change has no owner, so nothing is noted.
        if (profileId === undefined) return;
        // Passes on the names of the changed settings, not their values: `{ a: 1, b: 2 }` is noted
        // as `['a', 'b']`.
        ref.read(profileSettingsCopyProvider).noteChange(profileId, Object.keys(changes));
      },
      async refreshGuides() {
        // Invalidated before the forced refresh starts, and without waiting for its result.
        invalidateGuideProviders(ref);
        const refresh = ref.read(guideRefreshCoordinatorProvider).refreshAll({ force: true });
        // Not awaited: the returned promise resolves while guides may still be loading, and a
        // failed refresh is reported as `epg_refresh` instead of rejecting to the caller.
        reportFailureUnawaited(refresh, 'epg_refresh');
      },
    })),
  ),
];
