import type { PlaybackFailureKind } from '../../catalog/playback/playback_failure_kind.ts';
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import type { PlaybackAnalyticsTracker } from '../../core/analytics/playback_analytics_tracker.ts';
import { playbackAnalyticsTrackerProvider } from '../../core/analytics/playback_analytics_tracker_provider.ts';
import { OrvyApiException } from '../../core/backend/orvy_api_exception.ts';
import { limitWait } from '../../core/environment/limit_wait.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import { reportFailureUnawaited } from '../../core/reporting/report_failure_unawaited.ts';
import { selectedProfileIdProvider } from '../../core/session/selected_profile_id.ts';
import { currentLiveChannelProvider } from '../../live/channels/current_live_channel.ts';
import { liveChannelFailureProvider } from '../../live/channels/live_channel_failure.ts';
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import {
  type ActiveSourceMapNotifier,
  activeSourceMapProvider,
  type PlaybackLeaseKind,
} from '../../sources/progress/active_source_map.ts';
import { accountSessionProvider } from '../auth/account_session.ts';
import { isServerAwayError } from '../auth/server_errors.ts';
import { type MainPlayback, trackedContentOf, trackPlaybackFailure } from './playback_events.ts';
import { type PlaybackLease, playbackLeaseApiProvider } from './playback_lease_api.ts';
import { playbackLeaseClientProvider } from './playback_lease_client.ts';

/** People wait for it before anything plays. */
const START_LIMIT_MS = 8000;
const UNKNOWN_LEASE = new Set(['NOT_FOUND', 'UNAUTHENTICATED']);

type Leases = ReadonlyMap<PlaybackLeaseKind, PlaybackLease>;

const NONE: Leases = new Map();

interface BeginOptions extends MainPlayback {
  /** The viewer goes on to something else without having stopped. */
  readonly switching?: boolean;
}

/** The account's leave to play on this device, and how long is played. A backend that is away stops nobody. */
export class PlaybackLeaseNotifier extends Notifier<Leases> {
  private hasToldHeartbeatError = false;
  private newestStart = 0;
  private isStarting = false;

  build(): Leases {
    return NONE;
  }

  /**
   * Fails when the account may play on one device at a time, and another one plays. False when
   * something newer was begun meanwhile: then this may not play.
   */
  async beginMainPlayback({ switching = false, ...playback }: BeginOptions): Promise<boolean> {
    const { kind, sourceId } = playback;
    const { lease, isNewest } = await this.startNewest(sourceId);
    if (!isNewest) {
      if (lease) reportFailureUnawaited(this.endLate(lease), 'playback_late_lease');
      return false;
    }
    if (lease) this.state = new Map([['playerMain', lease]]);
    this.playingSource.setPlayerMainEntry(sourceId);
    const content = trackedContentOf(this.ref, playback);
    if (switching) this.tracker.beginOrSwitch(content, { restartCap: kind === 'live' });
    else this.tracker.start(content);
    return true;
  }

  async releaseMainPlayback({ pauseOnly = false } = {}): Promise<void> {
    if (pauseOnly) this.tracker.pause();
    else this.tracker.end();
    this.playingSource.clearPlayerMainEntry();
    const lease = this.state.get('playerMain');
    if (!lease) return;
    // At once: the next playback may have its own lease before this one is given back.
    this.state = NONE;
    await this.stopLease(lease);
  }

  /** To be called every few seconds while a player is there. Of a row of failures only the first is thrown. */
  async heartbeatMainLease(): Promise<void> {
    const lease = this.state.get('playerMain');
    if (!lease || this.hasLostServer) return;
    try {
      await this.ref.read(playbackLeaseClientProvider).heartbeat(lease.leaseId);
      this.hasToldHeartbeatError = false;
    } catch (error) {
      if (this.isServerAway(error)) return;
      if (isUnknownLease(error)) {
        if (this.state.get('playerMain') === lease) this.state = NONE;
      } else if (!this.hasToldHeartbeatError) {
        this.hasToldHeartbeatError = true;
        throw error;
      }
    }
  }

  /** Another channel of the same source. */
  switchLiveChannel(sourceId: string | undefined, contentKey: string): void {
    this.tracker.pause({ exceptKey: contentKey });
    const content = trackedContentOf(this.ref, { kind: 'live', sourceId, contentKey });
    this.tracker.beginOrSwitch(content, { restartCap: true });
  }

  setPlaying(isPlaying: boolean): void {
    this.tracker.setPlaying(isPlaying);
    const channel = this.currentChannel;
    if (isPlaying && channel) this.ref.read(liveChannelFailureProvider.notifier).clear(channel.id);
  }

  setForeground(isInForeground: boolean): void {
    this.tracker.setForeground(isInForeground);
  }

  reportFailure(request: PlaybackRequest, kind: PlaybackFailureKind): void {
    const channel = request.isLive ? this.currentChannel : undefined;
    if (channel) this.ref.read(liveChannelFailureProvider.notifier).mark(channel.id);
    trackPlaybackFailure(this.ref, request, kind);
  }

  /** What was paused for another playback doesn't go on. */
  endTracking(): void {
    this.tracker.end();
  }

  /** For the end of the account's session: the backend gives its leases up by itself. */
  reset(): void {
    this.hasToldHeartbeatError = false;
    this.tracker.end();
    this.state = NONE;
    this.playingSource.clearPlayerMainEntry();
  }

  private async stopLease({ leaseId }: PlaybackLease): Promise<void> {
    try {
      await this.ref.read(playbackLeaseClientProvider).stop(leaseId);
    } catch (error) {
      if (!this.isServerAway(error) && !isUnknownLease(error)) throw error;
    }
  }

  private async startNewest(
    sourceId: string | undefined,
  ): Promise<{ readonly lease?: PlaybackLease; readonly isNewest: boolean }> {
    const number = ++this.newestStart;
    const isNewest = (): boolean => number === this.newestStart;
    this.isStarting = true;
    try {
      return { lease: await this.startLease(sourceId), isNewest: isNewest() };
    } catch (error) {
      if (isNewest()) throw error;
      return { isNewest: false };
    } finally {
      if (isNewest()) this.isStarting = false;
    }
  }

  /** A device has one lease: the late one has ended what is held, which is therefore asked for anew. */
  private async endLate(late: PlaybackLease): Promise<void> {
    const held = this.state.get('playerMain');
    if (held && !this.isStarting) {
      const sourceId = this.ref.read(activeSourceMapProvider).get('playerMain');
      const { lease, isNewest } = await this.startNewest(sourceId);
      const isWanted = isNewest && this.state.get('playerMain') === held;
      if (lease && isWanted) this.state = new Map([['playerMain', lease]]);
      else if (lease) await this.endLate(lease);
    }
    await this.stopLease(late);
  }

  /** None where none is needed, or can be had. */
  private async startLease(sourceId: string | undefined): Promise<PlaybackLease | undefined> {
    const { ref } = this;
    const isSignedIn = ref.read(accountSessionProvider).value !== undefined;
    if (!isSignedIn || this.hasLostServer || !ref.read(selectedProfileIdProvider)) return undefined;
    const request = new AbortController();
    const asked = ref.read(playbackLeaseApiProvider).startMainLease(sourceId, request.signal);
    try {
      return await limitWait(ref.read(timerProvider), START_LIMIT_MS, asked);
    } catch (error) {
      request.abort();
      if (!this.isServerAway(error)) throw error;
      console.warn('[Orvy][playback] no lease, server away:', error);
      return undefined;
    }
  }

  /** If so, the session goes on without it. */
  private isServerAway(error: unknown): boolean {
    const isAway = isServerAwayError(error);
    if (isAway) this.ref.read(accountSessionProvider.notifier).markServerLost();
    return isAway;
  }

  /** At the start of the app it isn't known yet. */
  private get hasLostServer(): boolean {
    const { value: session } = this.ref.read(accountSessionProvider);
    return session?.offline === true && !session.restoredFromDevice;
  }

  private get currentChannel(): LiveChannel | undefined {
    return this.ref.read(currentLiveChannelProvider)?.channel;
  }

  private get tracker(): PlaybackAnalyticsTracker {
    return this.ref.read(playbackAnalyticsTrackerProvider);
  }

  private get playingSource(): ActiveSourceMapNotifier {
    return this.ref.read(activeSourceMapProvider.notifier);
  }
}

export const playbackLeaseProvider = notifierProvider<Leases, PlaybackLeaseNotifier>(
  PlaybackLeaseNotifier,
);

/** It ran out, or another one took its place. */
function isUnknownLease(error: unknown): boolean {
  return error instanceof OrvyApiException && UNKNOWN_LEASE.has(error.code);
}
