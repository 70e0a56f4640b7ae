/*
 * Holds the list of sources for the app and replaces it when told to reload or reorder. Changes go
 * through the repository, and the list is then read again from there, so what is stored has the
 * last word.
 */
import {
  AsyncNotifier,
  asyncNotifierProvider,
  AsyncValue,
} from '../../platform/providers/providers.ts';
import { SourceRecord } from '../records/source_record.ts';
import { sourcesRepositoryProvider } from './sources_repository.ts';

/** The user's sources as the app shows them, in the user's order. */
export class SourcesNotifier extends AsyncNotifier<readonly SourceRecord[]> {
  private reloads = 0;

  build(): Promise<readonly SourceRecord[]> {
    return this.ref.watch(sourcesRepositoryProvider).listSources();
  }

  async reloadList(): Promise<void> {
    const reload = ++this.reloads;
    const sources = await this.ref.read(sourcesRepositoryProvider).listSources();
    // Of overlapping reloads only the one started last may set the state; a slower, earlier one
    // would bring back an older list.
    if (reload === this.reloads) this.state = AsyncValue.data(sources);
  }

  /** Shows the new order at once, then stores it. */
  async reorder(sources: readonly SourceRecord[]): Promise<void> {
    this.state = AsyncValue.data(
      sources.map((source, sortOrder) => SourceRecord.copyWith(source, { sortOrder })),
    );
    try {
      await this.ref.read(sourcesRepositoryProvider).reorderSources(sources.map(({ id }) => id));
    } finally {
      // Also after a failure, so that an order that was not stored does not stay on show.
      await this.reloadList();
    }
  }
}

export const sourcesNotifierProvider = asyncNotifierProvider(SourcesNotifier);
