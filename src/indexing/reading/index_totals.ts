/*
 * Keeps running counts of the titles and channels a run has found, and passes them on at a limited
 * rate. Counting replaces `counts` with a new object instead of changing it, so an earlier one
 * stays a true snapshot: `replaceLists` holds one while it reads a list and puts it back if that
 * list fails. Counting tells nobody anything; `sendProgress` has to be called for that.
 */
import type { LiveChannel } from '../../sources/offer/live_channel.ts';
import type { SearchIndexEntry } from '../../sources/offer/search_index_entry.ts';

const PROGRESS_INTERVAL_MS = 300;

/** What a run has found so far. */
export interface IndexingProgressMessage {
  readonly sourceId: string;
  readonly titles: number;
  readonly liveChannels: number;
}

export interface IndexCounts {
  /** All that was written of them, whatever the kind. */
  readonly titles: number;
  readonly movies: number;
  readonly series: number;
  readonly liveChannels: number;
}

/** Counts what a run finds, and tells it now and then. */
export class IndexTotals {
  counts: IndexCounts = { titles: 0, movies: 0, series: 0, liveChannels: 0 };
  private toldAtMs = 0;

  constructor(
    private readonly sourceId: string,
    private readonly tell: (message: IndexingProgressMessage) => void,
  ) {}

  get hasAny(): boolean {
    return this.counts.titles + this.counts.liveChannels > 0;
  }

  countEntries(entries: readonly SearchIndexEntry[]): void {
    const { titles, movies, series } = this.counts;
    const countOf = (kind: string): number =>
      entries.filter(({ mediaKind }) => mediaKind === kind).length;
    // Another kind raises only `titles`: a movie, a series and an episode add 3 titles, 1 movie
    // and 1 series.
    this.counts = {
      ...this.counts,
      titles: titles + entries.length,
      movies: movies + countOf('movie'),
      series: series + countOf('series'),
    };
  }

  countChannels(channels: readonly LiveChannel[]): void {
    const liveChannels = this.counts.liveChannels + channels.length;
    this.counts = { ...this.counts, liveChannels };
  }

  sendProgress(): void {
    const nowMs = Date.now();
    // A skipped call loses nothing for the next message, which carries totals and not differences.
    if (nowMs - this.toldAtMs < PROGRESS_INTERVAL_MS) return;
    this.toldAtMs = nowMs;
    const { sourceId } = this;
    const { titles, liveChannels } = this.counts;
    this.tell({ sourceId, titles, liveChannels });
  }
}
