import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

/** The id of the live channel that failed last, until it plays. */
export class LiveChannelFailureNotifier extends Notifier<string | undefined> {
  build(): string | undefined {
    return undefined;
  }

  mark(channelId: string): void {
    this.state = channelId;
  }

  clear(channelId: string): void {
    if (this.state === channelId) this.state = undefined;
  }
}

export const liveChannelFailureProvider = notifierProvider<
  string | undefined,
  LiveChannelFailureNotifier
>(LiveChannelFailureNotifier);
