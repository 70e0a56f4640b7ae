import { provider } from '../../platform/providers/providers.ts';
import { clockProvider } from '../environment/clock.ts';
import { analyticsServiceProvider } from './analytics_service.ts';
import { PlaybackAnalyticsTracker } from './playback_analytics_tracker.ts';

/** One for all playbacks, since only one plays at a time. */
export const playbackAnalyticsTrackerProvider = provider((ref) => {
  const tracker = new PlaybackAnalyticsTracker(
    ref.watch(analyticsServiceProvider),
    ref.watch(clockProvider),
  );
  ref.onDispose(() => tracker.dispose());
  return tracker;
});
