import { readDiskRoom } from '../files/disk_room.ts';

/** For everything else that Orvy and other programs save while a film plays. */
const RESERVE_BYTES = 500_000_000;
/** At full speed a film takes a part of the reserve in that time. */
const CHECK_EVERY_MS = 1000;

/** The file in which libmpv keeps a film while it plays: it only grows, until the film is closed. */
export class DiskCache {
  private timer: NodeJS.Timeout | undefined;

  constructor(
    private readonly folder: string,
    /** Told again and again until the film is closed. */
    private readonly onFull: () => void,
  ) {}

  async hasRoomFor(bytes: number): Promise<boolean> {
    const free = await this.freeBytes();
    return free >= bytes + RESERVE_BYTES;
  }

  /** Others fill the disk, too. */
  watch(): void {
    this.end();
    this.timer = setInterval(() => void this.check(), CHECK_EVERY_MS);
  }

  end(): void {
    clearInterval(this.timer);
    this.timer = undefined;
  }

  private async check(): Promise<void> {
    const { timer } = this;
    const free = await this.freeBytes();
    if (free < RESERVE_BYTES && timer === this.timer) this.onFull();
  }

  /** None on a disk that can't be asked. */
  private async freeBytes(): Promise<number> {
    return readDiskRoom(this.folder)?.freeBytes ?? 0;
  }
}
