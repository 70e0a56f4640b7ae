/*
 * Keeps the latest counts of each source in a map that is replaced by a changed copy, so that a
 * map read earlier stays as it was.
 */
import { Notifier, notifierProvider } from '../../platform/providers/providers.ts';

export interface IndexingProgress {
  readonly channels: number;
  readonly titles: number;
}

type ProgressBySource = ReadonlyMap<string, IndexingProgress>;

/** What the running jobs have found so far, by source id. */
export class IndexProgressNotifier extends Notifier<ProgressBySource> {
  build(): ProgressBySource {
    return new Map();
  }

  set(sourceId: string, progress: IndexingProgress): void {
    // The former counts of the source are replaced, not added to: callers give totals.
    this.state = new Map(this.state).set(sourceId, progress);
  }

  clearSource(sourceId: string): void {
    if (!this.state.has(sourceId)) return;
    this.state = new Map([...this.state].filter(([id]) => id !== sourceId));
  }
}

export const indexingProgressProvider = notifierProvider(IndexProgressNotifier);
