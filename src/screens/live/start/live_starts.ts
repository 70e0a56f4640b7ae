import { playbackLeaseProvider } from '../../../account/leases/playback_lease_notifier.ts';
import { currentPlaybackProvider } from '../../../catalog/playback/current_playback.ts';
import { PlaybackRequest } from '../../../catalog/playback/playback_request.ts';
import { trackBootstrapPlaybackFailure } from '../../../core/analytics/track_bootstrap_playback_failure.ts';
import {
  AppErrorReporter,
  reportHandledError,
} from '../../../core/reporting/report_handled_error.ts';
import { createWorkQueue } from '../../../core/storage/work_queue.ts';
import {
  addZapHistoryEntryProvider,
  saveLastChannelProvider,
} from '../../../live/history/live_history_use_cases.ts';
import { recordLiveChannelWatched } from '../../../live/history/record_live_channel_watched.ts';
import { currentLiveChannelProvider } from '../../../live/providers/current_live_channel.ts';
import { Notifier, notifierProvider, type Reader } from '../../../platform/providers/providers.ts';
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

/** What plays now, or why it doesn't. */
export type LiveStartResult =
  | { readonly request: PlaybackRequest; readonly error?: undefined }
  | { readonly request?: undefined; readonly error: unknown };

/** Starts live channels, whichever screen asks: one after the other, or the older one may win. Its state is how many are on their way. */
export class LiveStartsNotifier extends Notifier<number> {
  private readonly runInTurn = createWorkQueue();

  build(): number {
    return 0;
  }

  async start(start: LiveStart): Promise<LiveStartResult> {
    this.state++;
    try {
      return await this.runInTurn(() => this.startNow(start));
    } finally {
      this.state--;
    }
  }

  private async startNow(start: LiveStart): Promise<LiveStartResult> {
    const { ref } = this;
    const wasPlaying = ref.read(currentPlaybackProvider) !== undefined;
    try {
      if (wasPlaying) await endCurrentPlayback(ref);
      return { request: await begin(ref, start, wasPlaying) };
    } catch (error) {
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

async function endCurrentPlayback(providers: Reader): Promise<void> {
  const leases = providers.read(playbackLeaseProvider.notifier);
  // A lease that can't be given back ends by itself, and must not keep the next channel away.
  await leases.releaseMainPlayback({ pauseOnly: true }).catch((error: unknown) => {
    AppErrorReporter.report(error, 'live_release_lease');
  });
  providers.read(currentPlaybackProvider.notifier).clear();
  providers.read(currentLiveChannelProvider.notifier).clear();
}

async function begin(
  providers: Reader,
  { channel, channelIds, ...named }: LiveStart,
  switching: boolean,
): Promise<PlaybackRequest> {
  const { sourceId = channel.sourceId, sourceName = channel.sourceName } = named;
  const options = await providers.read(sourceRequestOptionsProvider.future);
  const request = PlaybackRequest.forLiveChannel(channel, options, { sourceId, sourceName });
  await providers.read(playbackLeaseProvider.notifier).beginMainPlayback({
    kind: 'live',
    sourceId,
    contentKey: PlaybackRequest.sessionKey(request),
    switching,
  });
  providers.read(currentPlaybackProvider.notifier).open(request);
  const isSourceNew = !channel.sourceId && sourceId;
  const played = isSourceNew ? LiveChannel.withSource(channel, sourceId, sourceName) : channel;
  providers.read(currentLiveChannelProvider.notifier).select(played, channelIds);
  void recordLiveChannelWatched(
    { channel, sourceId, sourceName },
    providers.read(saveLastChannelProvider),
    providers.read(addZapHistoryEntryProvider),
  );
  return request;
}

function reportFailure(providers: Reader, error: unknown): void {
  trackBootstrapPlaybackFailure(providers, error);
  reportHandledError(error, {
    message: 'Live channel playback failed',
    fingerprint: ['playback', 'live'],
    tags: { error_origin: 'playback', playback_kind: 'live' },
  });
}
