import { playbackLeaseProvider } from '../../account/leases/playback_lease_notifier.ts';
import { streamCandidatesProvider } from '../../catalog/candidates/stream_candidates.ts';
import { episodeCandidateCacheProvider } from '../../catalog/episodes/episode_candidate_cache.ts';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { currentLiveChannelProvider } from '../../live/providers/current_live_channel.ts';
import type { Reader } from '../../platform/providers/providers.ts';

export function isAnythingCurrent(providers: Reader): boolean {
  return (
    providers.read(currentPlaybackProvider) !== undefined ||
    providers.read(currentLiveChannelProvider) !== undefined ||
    providers.read(streamCandidatesProvider).length > 0
  );
}

/** Nothing plays any more. What the account must know follows by itself. */
export function leavePlayback(providers: Reader): void {
  const released = providers.read(playbackLeaseProvider.notifier).releaseMainPlayback();
  reportFailureUnawaited(released, 'player_release_lease');
  providers.read(currentPlaybackProvider.notifier).clear();
  providers.read(currentLiveChannelProvider.notifier).clear();
  providers.read(streamCandidatesProvider.notifier).clear();
  providers.read(episodeCandidateCacheProvider).clear();
}
