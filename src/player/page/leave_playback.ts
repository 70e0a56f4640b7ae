/*
 * Empties all that says something is playing, and gives the account's lease back. The check tells
 * beforehand whether anything is left to clear, so a caller can avoid doing it twice.
 */
import { releaseLease } from '../../account/leases/release_lease.ts';
import { episodeCandidateCacheProvider } from '../../catalog/episodes/episode_candidate_cache.ts';
import { currentPlaybackProvider } from '../../catalog/playback/current_playback.ts';
import { streamCandidatesProvider } from '../../catalog/ranking/stream_candidates.ts';
import { currentLiveChannelProvider } from '../../live/channels/current_live_channel.ts';
import type { Reader } from '../../platform/providers/providers.ts';

/**
 * One of the three is enough. The cached episode candidates do not count, though they are cleared
 * with the rest.
 */
export function isAnythingCurrent(providers: Reader): boolean {
  return (
    providers.read(currentPlaybackProvider) !== undefined ||
    providers.read(currentLiveChannelProvider) !== undefined ||
    providers.read(streamCandidatesProvider).length > 0
  );
}

/** Nothing plays any more. What the account must know follows by itself. */
export function leavePlayback(providers: Reader): void {
  // Not waited for, so the clearing below does not depend on how long the release takes.
  void releaseLease(providers);
  providers.read(currentPlaybackProvider.notifier).clear();
  providers.read(currentLiveChannelProvider.notifier).clear();
  providers.read(streamCandidatesProvider.notifier).clear();
  providers.read(episodeCandidateCacheProvider).clear();
}
