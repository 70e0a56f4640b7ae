/*
 * Builds the tracker from the app's services and stops its timer when the provider is disposed of.
 */
import { provider } from '../../platform/providers/providers.ts';
import { clockProvider } from '../environment/clock.ts';
import { ActivityTracker } from './activity_tracker.ts';
import { analyticsServiceProvider } from './analytics_service.ts';
import { playbackAnalyticsTrackerProvider } from './playback_analytics_tracker_provider.ts';

export const activityTrackerProvider = provider((ref) => {
  const tracker = new ActivityTracker({
    analytics: ref.watch(analyticsServiceProvider),
    // Read anew at each check instead of watched, so that a starting playback doesn't replace the
    // tracker and lose its last interaction.
    isPlaybackTracked: () => ref.read(playbackAnalyticsTrackerProvider).tracking,
    clock: ref.watch(clockProvider),
  });
  ref.onDispose(() => tracker.stop());
  return tracker;
});
