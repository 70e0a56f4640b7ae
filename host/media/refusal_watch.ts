import type { MediaHindrance, MediaLogLine } from '../../src/platform/host/media.ts';

/** By then libmpv has asked again, or it reads all that lies in between. */
const PATIENCE_MS = 10_000;
/** One that is missing is skipped, and nobody minds. */
const MAX_LOST_PARTS = 1;

/** Notices a film that doesn't get to its place because its server refuses that. */
export class RefusalWatch {
  private readonly waits = new Set<string>();
  private isSeekRefused = false;
  /** Since the film was last sent somewhere. */
  hasLostParts = false;
  private partsLostInARow = 0;
  private timer: NodeJS.Timeout | undefined;

  constructor(private readonly tell: (hindrance: MediaHindrance) => void) {}

  /** For a picture or for data. A slow line alone is no refusal, however long it takes. */
  wait(reason: string, isWaiting: boolean): void {
    if (isWaiting) this.waits.add(reason);
    else if (this.waits.delete(reason) && this.waits.size === 0) this.calmDown();
  }

  heard({ text }: MediaLogLine): void {
    if (text.startsWith('Seek failed')) {
      this.isSeekRefused = true;
      this.timer ??= setTimeout(() => this.judgeRefusal(), PATIENCE_MS);
    }
    const isPartLost = text.includes('Failed to open segment');
    this.hasLostParts ||= isPartLost;
    if (!isPartLost || this.waits.size === 0) return;
    this.partsLostInARow++;
    if (this.partsLostInARow > MAX_LOST_PARTS) this.tell('PLACE_MISSED');
  }

  /** A picture of another place than the film was sent to. */
  landedElsewhere(): void {
    if (this.isSeekRefused) this.tell('PLACE_MISSED');
    this.isSeekRefused = false;
  }

  /** For another opening, which tells anew what it waits for. */
  reset(): void {
    this.waits.clear();
    this.begin();
  }

  /** Nothing before counts for the next place. */
  begin(): void {
    this.isSeekRefused = false;
    this.hasLostParts = false;
    this.calmDown();
  }

  /** Only now, since the log may tell the refusal before anybody hears of the wait. */
  private judgeRefusal(): void {
    this.timer = undefined;
    this.isSeekRefused = this.waits.size > 0;
    if (this.isSeekRefused) this.tell('SEEK_REFUSED');
  }

  private calmDown(): void {
    clearTimeout(this.timer);
    this.timer = undefined;
    this.partsLostInARow = 0;
  }
}
