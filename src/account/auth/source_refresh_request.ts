import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

/** How often somebody signed in anew since the account was read: then the sources are to be read again. */
export class SourceRefreshRequestNotifier extends Notifier<number> {
  build(): number {
    return 0;
  }

  add(): void {
    this.state++;
  }

  /** One reading serves all who signed in before it. */
  consume(): void {
    this.state = 0;
  }
}

export const sourceRefreshRequestProvider = notifierProvider(SourceRefreshRequestNotifier);
