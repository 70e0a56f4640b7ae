/*
 * Limits how often picks from a list become playback requests. A pick outside a window is
 * requested at once and opens one; picks within it overwrite a single pending slot, which is
 * played when the timer ends. The throttle is kept in a provider, so the window outlasts the call
 * that opened it.
 */
import type { PlaybackRequest } from '../../catalog/playback/playback_request.ts';
import { timerProvider } from '../../core/environment/timer.ts';
import type { LiveChannelSelection } from '../../live/picker/live_channel_selection.ts';
import { provider, type Reader } from '../../platform/providers/providers.ts';
import { liveChannelRequest } from './live_channel_request.ts';

const WINDOW_MS = 350;

interface LivePick extends LiveChannelSelection {
  /** Whether the player is still there. */
  readonly isWanted: () => boolean;
  readonly onPick: (request: PlaybackRequest) => void;
}

/** For people who tap through a list: the first pick plays at once, of those that follow soon the last. */
class LivePickThrottle {
  private isOpen = false;
  private pending: LivePick | undefined;

  constructor(private readonly providers: Reader) {}

  play(pick: LivePick): void {
    if (this.isOpen) {
      // With picks at 0, 100 and 200 ms, the first is requested at 0, the second is overwritten,
      // and the third follows at 350.
      this.pending = pick;
      return;
    }
    this.isOpen = true;
    this.providers.read(timerProvider)(WINDOW_MS, () => this.flush());
    void this.request(pick);
  }

  private flush(): void {
    const { pending } = this;
    // Has to be reset before `play`, which would otherwise put the pick back into the slot instead
    // of requesting it. Playing it opens the next window.
    this.isOpen = false;
    this.pending = undefined;
    // Asked only of picks that had to wait, since the player may have gone in the meantime.
    if (pending?.isWanted()) this.play(pending);
  }

  private async request({ channel, channelIds, onPick }: LivePick): Promise<void> {
    try {
      onPick(await liveChannelRequest(this.providers, channel, channelIds));
    } catch (error) {
      // Nobody awaits this promise, so a failure has to end here or it would become an unhandled
      // rejection.
      console.warn('[Orvy][live] a picked channel could not be played:', error);
    }
  }
}

const livePickThrottleProvider = provider((ref) => new LivePickThrottle(ref));

export function playLiveChannelThrottled(providers: Reader, pick: LivePick): void {
  providers.read(livePickThrottleProvider).play(pick);
}
