/*
 * Starts live channels one at a time and turns each into a claimed lease, a current playback and a
 * current channel. A start notes the profile and the launcher's film when it is asked for, and
 * ends without an error if the profile or film has changed against it. What played before is ended
 * first, then the lease is claimed, and only a claimed start that is still wanted is published.
 * The notifier's number lets other code show that a start is under way, or tell whether a newer
 * one is still coming.
 */
import { playbackLeaseProvider } from '../../../account/leases/playback_lease_notifier.ts';
import { releaseLease } from '../../../account/leases/release_lease.ts';
import { currentPlaybackProvider } from '../../../catalog/playback/current_playback.ts';
import { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { trackBootstrapPlaybackFailure } from '../../../core/analytics/track_bootstrap_playback_failure.ts';
import { reportHandledError } from '../../../core/reporting/report_handled_error.ts';
import { selectedProfileIdProvider } from '../../../core/session/selected_profile_id.ts';
import { createWorkQueue } from '../../../core/storage/work_queue.ts';
import { currentLiveChannelProvider } from '../../../live/channels/current_live_channel.ts';
import { watchLiveChannel } from '../../../live/channels/watch_live_channel.ts';
import { Notifier, notifierProvider, type Reader } from '../../../platform/providers/providers.ts';
import { playbackLauncherProvider } from '../../../player/launch/playback_launcher.tsx';
import { sourceRequestOptionsProvider } from '../../../sources/adapters/source_request_options_provider.ts';
import { LiveChannel } from '../../../sources/offer/live_channel.ts';

export interface LiveStart {
  readonly channel: LiveChannel;
  /** Where it is played from, when that isn't the channel's own source. */
  readonly sourceId?: string;
  readonly sourceName?: string;
  /** The list it was picked from. */
  readonly channelIds?: readonly string[];
}

/** What plays now, or why it doesn't; neither when another profile or a film came into play meanwhile. */
export interface LiveStartResult {
  readonly request?: PlaybackRequest;
  readonly error?: unknown;
}

/** Starts live channels, whichever screen asks: one after the other, or the older one may win. Its state is how many are on their way. */
export class LiveStartsNotifier extends Notifier<number> {
  /**
   * Shared by all callers of the notifier, so a start looks at what is playing only after the one
   * before it has published or given up.
   */
  private readonly runInTurn = createWorkQueue();

  build(): number {
    return 0;
  }

  /**
   * Profile and film are noted before the start queues, so a change during the wait counts against
   * it as well.
   */
  async start(start: LiveStart): Promise<LiveStartResult> {
    const { ref } = this;
    const profileId = ref.read(selectedProfileIdProvider);
    const olderFilm = ref.read(playbackLauncherProvider);
    // A film that was in the launcher already doesn't stop the start. If X was there at first,
    // finding X or nothing later is fine, while finding Y drops the channel.
    const isWanted = (): boolean => {
      const film = ref.read(playbackLauncherProvider);
      return ref.read(selectedProfileIdProvider) === profileId && (!film || film === olderFilm);
    };
    // Counted from the request on, not from its turn: two starts at once make it 2, then 1, then
    // 0. openLiveChannel reads 0 as a sign that no newer start is pending.
    this.state++;
    try {
      return await this.runInTurn(() => this.startNow(start, isWanted));
    } finally {
      this.state--;
    }
  }

  /**
   * Asks isWanted at its turn, after ending the old playback and after the claim, because profile
   * or film can change during each of these waits. A start that is dropped midway doesn't bring
   * back what it has ended.
   */
  private async startNow(start: LiveStart, isWanted: () => boolean): Promise<LiveStartResult> {
    if (!isWanted()) return {};
    const { ref } = this;
    // Has to be read before endCurrentPlayback clears it, since the claim is told whether it
    // replaces something.
    const wasPlaying = ref.read(currentPlaybackProvider) !== undefined;
    try {
      if (wasPlaying) await endCurrentPlayback(ref);
      if (!isWanted()) return {};
      const request = await claim(ref, start, wasPlaying);
      if (!request) return {};
      // From here on the lease is held, so a dropped start has to give it back; at the earlier
      // checks there was no claim yet.
      if (!isWanted()) {
        await releaseLease(ref);
        return {};
      }
      publish(ref, start, request);
      return { request };
    } catch (error) {
      // The old playback was released with pauseOnly and no new one takes its place, so its
      // tracking is ended here.
      if (wasPlaying) ref.read(playbackLeaseProvider.notifier).endTracking();
      reportFailure(ref, error);
      return { error };
    }
  }
}

export const liveStartsProvider = notifierProvider(LiveStartsNotifier);

/** Every live channel that starts outside of a player goes through here. Never fails: the answer says why. */
export function startLiveChannelPlayback(
  providers: Reader,
  start: LiveStart,
): Promise<LiveStartResult> {
  return providers.read(liveStartsProvider.notifier).start(start);
}

/**
 * Once both are cleared, the live page has no player to show and displays its busy state until the
 * next start is published.
 */
async function endCurrentPlayback(providers: Reader): Promise<void> {
  await releaseLease(providers, { pauseOnly: true });
  providers.read(currentPlaybackProvider.notifier).clear();
  providers.read(currentLiveChannelProvider.notifier).clear();
}

/** What plays the channel, once the account lets it. */
async function claim(
  providers: Reader,
  start: LiveStart,
  switching: boolean,
): Promise<PlaybackRequest | undefined> {
  const source = playedSource(start);
  // If the options fail to load, the await throws and startNow answers with that error, before a
  // lease was asked for.
  const options = await providers.read(sourceRequestOptionsProvider.future);
  const request = PlaybackRequest.forLiveChannel(start.channel, options, source);
  const isClaimed = await providers.read(playbackLeaseProvider.notifier).beginMainPlayback({
    kind: 'live',
    sourceId: source.sourceId,
    contentKey: PlaybackRequest.sessionKey(request),
    switching,
  });
  // A claim answered with false is no failure: the start ends with an empty result and nothing is
  // reported.
  return isClaimed ? request : undefined;
}

/**
 * Runs without an await, so neither profile nor film can change between the last isWanted and the
 * playback becoming current.
 */
function publish(providers: Reader, start: LiveStart, request: PlaybackRequest): void {
  const { channel, channelIds } = start;
  const { sourceId, sourceName } = playedSource(start);
  providers.read(currentPlaybackProvider.notifier).open(request);
  // Only a channel without a source takes on the one it is started with. A channel of 's1' that is
  // started from 's2' stays a channel of 's1', and 's2' is passed beside it.
  const isSourceNew = !channel.sourceId && sourceId;
  const played = isSourceNew ? LiveChannel.withSource(channel, sourceId, sourceName) : channel;
  watchLiveChannel(providers, { channel: played, sourceId, sourceName }, channelIds);
}

/**
 * Serves both the claim and the publishing, so the lease and the current channel name the same
 * source.
 */
function playedSource({ channel, sourceId, sourceName }: LiveStart) {
  return {
    sourceId: sourceId ?? channel.sourceId,
    sourceName: sourceName ?? channel.sourceName,
  };
}

/**
 * Takes the error to analytics and to reporting; the caller still gets it in the result and
 * decides whether the viewer is told.
 */
function reportFailure(providers: Reader, error: unknown): void {
  trackBootstrapPlaybackFailure(providers, error);
  reportHandledError(error, {
    message: 'Live channel playback failed',
    fingerprint: ['playback', 'live'],
    tags: { error_origin: 'playback', playback_kind: 'live' },
  });
}
