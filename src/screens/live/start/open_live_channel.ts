import { currentPlaybackProvider } from '../../../catalog/playback/current_playback.ts';
import { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { appSurfaceOf } from '../../../core/environment/surface_detection.ts';
import { liveSearchQueryProvider } from '../../../live/channels/live_search_query.ts';
import { captureRailAvatar } from '../../../native_player/rail_avatar.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import {
  type LaunchPage,
  showPlaybackLaunchError,
} from '../../../player/launch/playback_launcher.tsx';
import { leavePlayback } from '../../../player/page/leave_playback.ts';
import { type LiveStart, liveStartsProvider, startLiveChannelPlayback } from './live_starts.ts';

export interface LiveOpening extends LiveStart {
  /** Says nothing when the channel can't start. */
  readonly isSilent?: boolean;
  /** To be waited for before a TV shows its player. */
  readonly minimumDelay?: () => Promise<void>;
  readonly startHeld?: boolean;
}

/**
 * Starts a channel and leads to where it is seen; of several on their way only the newest does. True
 * only on a TV, once its player was shown and closed again.
 */
export async function openLiveChannel(
  providers: Reader,
  page: LaunchPage,
  { isSilent = false, minimumDelay, startHeld = false, ...start }: LiveOpening,
): Promise<boolean> {
  // Its player may have opened already.
  if (!page.isMounted()) return false;
  // What was searched there before would lie over the channel.
  providers.read(liveSearchQueryProvider.notifier).set('');
  const { request, error } = await startLiveChannelPlayback(providers, start);
  if (!request) {
    if (error !== undefined && !isSilent && page.isMounted())
      await showPlaybackLaunchError(page.router, error);
    return false;
  }
  const isTv = appSurfaceOf(providers) === 'tv';
  if (isTv) {
    await captureRailAvatar(providers);
    await minimumDelay?.();
  }
  const isNewest =
    providers.read(liveStartsProvider) === 0 && providers.read(currentPlaybackProvider) === request;
  if (!isNewest) return false;
  if (!page.isMounted()) {
    leavePlayback(providers);
    return false;
  }
  if (!isTv) {
    page.router.go('/live');
    return false;
  }
  const played = startHeld ? PlaybackRequest.copyWith(request, { startHeld }) : request;
  await page.router.push('/player', played);
  return true;
}
