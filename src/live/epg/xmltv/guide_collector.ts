import type { GuideChannelEntry, GuideProgramme, GuideSnapshot } from './guide_snapshot.ts';

export const MAX_PROGRAMMES = 500_000;
const WINDOW_MS = 7 * 24 * 3_600_000;

/** A programme as a document describes it. */
export interface FoundProgramme {
  channelKey: string;
  /** None when the document names no time. */
  startMs?: number;
  endMs?: number;
  title: string;
  description?: string;
  genre?: string;
  episode?: string;
  rating?: string;
}

/** Keeps what a guide is read for: its channels, and the programmes of a week before and after a time. */
export class GuideCollector {
  private readonly channels: GuideChannelEntry[] = [];
  private readonly programmes: GuideProgramme[] = [];
  private droppedCount = 0;
  private readonly windowStartMs: number;
  private readonly windowEndMs: number;

  constructor(
    private readonly fetchedAt: Date,
    private readonly maxProgrammes = MAX_PROGRAMMES,
  ) {
    this.windowStartMs = fetchedAt.getTime() - WINDOW_MS;
    this.windowEndMs = fetchedAt.getTime() + WINDOW_MS;
  }

  get programmeCount(): number {
    return this.programmes.length;
  }

  /** Whether it can be kept at all, so that nobody reads the texts of others. */
  hasPlaceFor({ channelKey, startMs, endMs }: FoundProgramme): boolean {
    return (
      this.programmes.length < this.maxProgrammes &&
      channelKey !== '' &&
      startMs !== undefined &&
      endMs !== undefined &&
      endMs > startMs &&
      endMs > this.windowStartMs &&
      startMs < this.windowEndMs
    );
  }

  addChannel(id: string, names: readonly string[]): void {
    const channelId = id.trim();
    if (channelId === '') return;
    const displayNames = new Set(names.map((name) => name.trim()).filter((name) => name !== ''));
    this.channels.push({ channelId, displayNames: [...displayNames] });
  }

  /** Once the guide is full, every further one counts as dropped, whatever it is. */
  addProgramme(found: FoundProgramme): void {
    if (this.programmes.length >= this.maxProgrammes) this.droppedCount++;
    else if (found.title !== '' && this.hasPlaceFor(found)) {
      // `hasPlaceFor` has seen both times.
      this.programmes.push(found as GuideProgramme);
    }
  }

  snapshot(): GuideSnapshot {
    const { fetchedAt, channels, programmes, droppedCount } = this;
    return {
      fetchedAt,
      channels,
      programmes: programmes.toSorted(byChannelAndStart),
      droppedCount,
    };
  }
}

function byChannelAndStart(a: GuideProgramme, b: GuideProgramme): number {
  if (a.channelKey === b.channelKey) return a.startMs - b.startMs;
  return a.channelKey < b.channelKey ? -1 : 1;
}
