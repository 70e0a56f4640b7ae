import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';

const PROGRESS_INTERVAL_MS = 300;

/** What a run has found so far. */
export interface IndexingProgressMessage {
  readonly sourceId: string;
  readonly titles: number;
  readonly liveChannels: number;
}

/** Counts what a run finds, and tells it now and then. */
export class IndexTotals {
  titles = 0;
  movies = 0;
  series = 0;
  liveChannels = 0;
  private toldAtMs = 0;

  constructor(
    private readonly sourceId: string,
    private readonly tell: (message: IndexingProgressMessage) => void,
  ) {}

  countEntries(entries: readonly SearchIndexEntry[]): void {
    this.titles += entries.length;
    for (const { mediaKind } of entries) {
      if (mediaKind === 'movie') this.movies++;
      if (mediaKind === 'series') this.series++;
    }
  }

  sendProgress(): void {
    const nowMs = Date.now();
    if (nowMs - this.toldAtMs < PROGRESS_INTERVAL_MS) return;
    this.toldAtMs = nowMs;
    const { sourceId, titles, liveChannels } = this;
    this.tell({ sourceId, titles, liveChannels });
  }
}
