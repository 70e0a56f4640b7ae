import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

/** How often somebody signed in anew: each time the sources are to be read again. */
export class SourceRefreshRequestNotifier extends Notifier<number> {
  build(): number {
    return 0;
  }

  add(): void {
    this.state++;
  }

  /** Answers whether there was one. */
  consume(): boolean {
    if (this.state === 0) return false;
    this.state--;
    return true;
  }
}

export const sourceRefreshRequestProvider = notifierProvider(SourceRefreshRequestNotifier);
