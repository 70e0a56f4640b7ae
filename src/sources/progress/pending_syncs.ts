import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

/** The ids of the sources whose indexing is queued or running. */
export class PendingSyncsNotifier extends Notifier<ReadonlySet<string>> {
  build(): ReadonlySet<string> {
    return new Set();
  }

  add(sourceId: string): void {
    this.state = new Set(this.state).add(sourceId);
  }

  remove(sourceId: string): void {
    this.state = new Set([...this.state].filter((id) => id !== sourceId));
  }
}

export const pendingSyncsProvider = notifierProvider(PendingSyncsNotifier);
