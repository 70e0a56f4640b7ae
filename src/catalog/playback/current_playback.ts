import { privateName } from '../../core/reporting/redaction/private_name.ts';
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import type { PlaybackRequest } from './playback_request.ts';

/** What plays now, on whichever player. */
export class CurrentPlaybackNotifier extends Notifier<PlaybackRequest | undefined> {
  build(): PlaybackRequest | undefined {
    return undefined;
  }

  open(request: PlaybackRequest): void {
    const { title, isLive, url } = request;
    const what = `title=${privateName(title)} live=${isLive} url=${privateName(String(url))}`;
    console.log(`[Orvy][session] open ${what}`);
    this.state = request;
  }

  clear(): void {
    console.log(`[Orvy][session] clear (was ${this.state ? privateName(this.state.title) : null})`);
    this.clearSilently();
  }

  clearSilently(): void {
    this.state = undefined;
  }
}

export const currentPlaybackProvider = notifierProvider<
  PlaybackRequest | undefined,
  CurrentPlaybackNotifier
>(CurrentPlaybackNotifier);
