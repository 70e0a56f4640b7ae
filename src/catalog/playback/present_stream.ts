import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';
import { currentPlaybackProvider } from './current_playback.ts';
import type { PlaybackRequest } from './playback_request.ts';

/** What the present playback has come to: players change streams and episodes by themselves. */
export class PresentStreamNotifier extends Notifier<PlaybackRequest | undefined> {
  build(): PlaybackRequest | undefined {
    return this.ref.watch(currentPlaybackProvider);
  }

  changeTo(request: PlaybackRequest): void {
    this.state = request;
  }
}

export const presentStreamProvider = notifierProvider<
  PlaybackRequest | undefined,
  PresentStreamNotifier
>(PresentStreamNotifier);
