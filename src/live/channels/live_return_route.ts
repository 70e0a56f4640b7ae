import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

/** The tab from which the live page was opened, and to which it leads back. */
export class LiveReturnRouteNotifier extends Notifier<string> {
  build(): string {
    return '/home';
  }

  set(location: string): void {
    this.state = location;
  }
}

export const liveReturnRouteProvider = notifierProvider(LiveReturnRouteNotifier);
