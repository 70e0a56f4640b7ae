import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import { provider } from '../../platform/providers/providers.ts';
import { liveStartsProvider } from '../../screens/live/start/live_starts.ts';

/** Whether somebody watches something, also while one channel gives way to the next. */
export const isPlayingProvider = provider(
  (ref) =>
    ref.watch(currentPlaybackProvider) !== undefined ||
    ref.watch(liveStartsProvider, (count) => count > 0),
);
