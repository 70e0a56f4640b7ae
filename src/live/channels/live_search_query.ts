import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

/** The text by which the live page filters its channels. */
export class LiveSearchQueryNotifier extends Notifier<string> {
  build(): string {
    return '';
  }

  set(query: string): void {
    this.state = query;
  }
}

export const liveSearchQueryProvider = notifierProvider(LiveSearchQueryNotifier);
