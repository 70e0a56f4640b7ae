import type { GuideChannelEntry, GuideProgramme, GuideSnapshot } from './guide_snapshot.ts';

export const MAX_PROGRAMMES = 500_000;
/** Large guides have tens of thousands; one without end would fill the memory. */
const MAX_CHANNELS = 500_000;
/** So far back and ahead programmes are kept. */
export const WINDOW_MS = 7 * 24 * 3_600_000;

/** A programme as a document describes it. */
export interface FoundProgramme {
  channelKey: string;
  /** None when the document names no time. */
  startMs?: number;
  /** Without one it lasts until the next of its channel. */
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
  private programmes: GuideProgramme[] = [];
  /** The latest programme of a channel, while nothing tells its end. */
  private readonly endless = new Map<string, FoundProgramme>();
  private takenCount = 0;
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
    return this.takenCount + this.programmes.length;
  }

  /** Whether it can be kept at all, so that nobody reads the texts of others. */
  hasPlaceFor({ channelKey, startMs, endMs = Infinity }: FoundProgramme): boolean {
    return (
      !this.isFull &&
      channelKey !== '' &&
      startMs !== undefined &&
      endMs > startMs &&
      endMs > this.windowStartMs &&
      startMs < this.windowEndMs
    );
  }

  addChannel(id: string, names: readonly string[]): void {
    const channelId = id.trim();
    if (channelId === '' || this.channels.length >= MAX_CHANNELS) return;
    const displayNames = new Set(names.map((name) => name.trim()).filter((name) => name !== ''));
    this.channels.push({ channelId, displayNames: [...displayNames] });
  }

  /** Once the guide is full, every further one counts as dropped, whatever it is. */
  addProgramme(found: FoundProgramme): void {
    this.endProgrammeBefore(found);
    if (this.isFull) this.droppedCount++;
    else if (found.title !== '' && this.hasPlaceFor(found)) this.keep(found);
  }

  private endProgrammeBefore({ channelKey, startMs = 0 }: FoundProgramme): void {
    const earlier = this.endless.get(channelKey);
    if (!earlier || startMs <= (earlier.startMs ?? 0)) return;
    this.endless.delete(channelKey);
    const ended = { ...earlier, endMs: startMs };
    if (this.hasPlaceFor(ended)) this.keep(ended);
  }

  private keep(found: FoundProgramme): void {
    if (found.endMs === undefined) this.endless.set(found.channelKey, found);
    // `hasPlaceFor` has seen its start.
    else this.programmes.push(found as GuideProgramme);
  }

  private get isFull(): boolean {
    return this.programmeCount + this.endless.size >= this.maxProgrammes;
  }

  /** Those found since the last call: all of a guide at once would fill the memory of a small device. */
  takeProgrammes(): readonly GuideProgramme[] {
    const { programmes } = this;
    this.takenCount += programmes.length;
    this.programmes = [];
    return programmes;
  }

  snapshot(): GuideSnapshot {
    const { fetchedAt, channels, programmeCount, droppedCount } = this;
    return { fetchedAt, channels, programmeCount, droppedCount };
  }
}
