import { Notifier, notifierProvider, provider } from '../../platform/providers/providers.ts';
import { Broadcast } from '../../platform/streams/broadcast.ts';

/** Whether the live page shows nothing but its player. */
export class LiveFullscreenNotifier extends Notifier<boolean> {
  build(): boolean {
    return false;
  }

  set(fullscreen: boolean): void {
    this.state = fullscreen;
  }
}

export const liveFullscreenProvider = notifierProvider(LiveFullscreenNotifier);

/** Asks the live player to leave the full screen. */
export const liveFullscreenExitProvider = provider(() => new Broadcast());
