/*
 * Starts the last channel by itself on a TV and takes care of what follows once its player closes.
 * A resumed and a picked channel share one way of opening; only the resumed one waits for the
 * launch delay. When the player closes and the live page is uncovered, the entry goes on to the
 * return route. Otherwise it calls `settle`, after which the page shows its own content. An entry
 * serves a single visit: once ended it does not become active again.
 */
import { currentPlaybackProvider } from '../../../catalog/playback/current_playback.ts';
import { clockProvider } from '../../../core/environment/clock.ts';
import { surfaceDetectionProvider } from '../../../core/environment/surface_detection.ts';
import { timerProvider } from '../../../core/environment/timer.ts';
import { liveChannelFailureProvider } from '../../../live/channels/live_channel_failure.ts';
import { liveReturnRouteProvider } from '../../../live/channels/live_return_route.ts';
import { liveStartChannelProvider } from '../../../live/channels/live_start_channel.ts';
import type { Router } from '../../../platform/navigator/router.ts';
import type { Reader } from '../../../platform/providers/providers.ts';
import type { LiveChannel } from '../../../sources/offer/live_channel.ts';
import { type LiveOpening, openLiveChannel } from '../start/open_live_channel.ts';

/** A player that comes at once would cut off the way into the page. */
const MINIMUM_LAUNCH_DELAY_MS = 300;

/** What a TV does on entering live television: the last channel plays, and Back leads to where people came from. */
export class TvLiveEntry {
  private isMounted = true;
  /**
   * Taken at construction, so the time spent on finding the surface and the channel counts towards
   * the launch delay.
   */
  private readonly createdAt: number;

  constructor(
    private readonly providers: Reader,
    private readonly router: Router,
    /** Nothing starts by itself any more. */
    private readonly settle: () => void,
  ) {
    this.createdAt = this.now;
  }

  async autoResumeLastChannel(): Promise<void> {
    const { providers } = this;
    try {
      const surface = await providers.read(surfaceDetectionProvider.future);
      // The channel is not even looked for on another surface or while something plays.
      const channel =
        surface === 'tv' && !this.isPlaying
          ? await providers.read(liveStartChannelProvider.future)
          : undefined;
      // People may have left during the waits above; there is no page left to settle then.
      if (!this.isMounted) return;
      // Playback is checked a second time because it may have begun while the channel was looked
      // for.
      if (!channel || this.isPlaying) {
        this.settle();
        return;
      }
      await this.open(channel, {
        isSilent: true,
        // Handed over as a function, so the remaining time is worked out when the delay is asked
        // for and not now.
        minimumDelay: () => this.waitMinimumLiveLaunchDelay(),
        startHeld: providers.read(liveChannelFailureProvider) === channel.id,
      });
    } catch (error) {
      // Nobody asked for this start, so a failure is only logged, and the page shows itself
      // instead of staying on its placeholder.
      console.warn('[Orvy][live-entry] auto-resume failed:', error);
      this.settle();
    }
  }

  openPickedChannel(channel: LiveChannel, channelIds?: readonly string[]): Promise<void> {
    return this.open(channel, { channelIds });
  }

  /** The page is gone. */
  end(): void {
    this.isMounted = false;
  }

  private async open(
    channel: LiveChannel,
    options: Omit<LiveOpening, 'channel' | 'sourceId' | 'sourceName'>,
  ): Promise<void> {
    // Asked afresh whenever it is called. A page that still exists but is covered by another route
    // counts as gone too, so a late start cannot push a player over it.
    const isMounted = (): boolean => this.isMounted && this.router.state.path === '/live';
    const page = { router: this.router, isMounted };
    const sourceName = channel.sourceName ?? channel.name;
    const opening = { channel, sourceId: channel.sourceId, sourceName, ...options };
    // Comes back only when the opening is over, which for a shown player means that it has been
    // left.
    const wasShown = await openLiveChannel(this.providers, page, opening);
    // The order matters: the return route is tried only if a player was shown. A start that failed
    // has to leave people on the live page.
    if (!wasShown || !this.leaveLiveTab()) this.settle();
  }

  /** Whoever leaves the player leaves live television; no when the player led elsewhere already. */
  private leaveLiveTab(): boolean {
    // Back from the player ends on '/live'. Another path means that the player led elsewhere, and
    // going to the return route would pull people away from there.
    if (!this.isMounted || this.router.state.path !== '/live') return false;
    this.router.go(this.providers.read(liveReturnRouteProvider));
    return true;
  }

  private waitMinimumLiveLaunchDelay(): Promise<void> {
    // Created at 1000 and asked at 1180, 120 ms are left; from 1300 on nothing is left and the
    // player may come at once.
    const left = this.createdAt + MINIMUM_LAUNCH_DELAY_MS - this.now;
    if (left <= 0) return Promise.resolve();
    return new Promise((resolve) => void this.providers.read(timerProvider)(left, resolve));
  }

  private get now(): number {
    return this.providers.read(clockProvider)().getTime();
  }

  private get isPlaying(): boolean {
    return this.providers.read(currentPlaybackProvider) !== undefined;
  }
}
