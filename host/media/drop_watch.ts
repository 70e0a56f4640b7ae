import type { MpvCore } from './mpv_core.ts';
import { DEINTERLACING } from './picture_filters.ts';

/** Half of what the filter makes in a second: with more lost, more would be seen without it. */
const MAX_DROPPED = 25;
/** Seconds of a film are shorter while it catches up with its sound after a gap in the stream. */
const MIN_SECOND_MS = 800;
/** Quick devices have some on end, too, while they are busy with other things. */
const MAX_POOR_SECONDS = 10;

/** Gives up the filter of interlaced television where the device is too slow for it. */
export class DropWatch {
  /** For what is opened next. */
  filter = DEINTERLACING;
  private second = 0;
  private reachedAt = 0;
  private dropped = 0;
  private poorSeconds = 0;

  constructor(private readonly core: Pick<MpvCore, 'command' | 'getProperty'>) {}

  /** At each picture. Only seconds of the film count, so no pause does and no wait for data. */
  async reach(position: number): Promise<void> {
    const second = Math.floor(position);
    if (this.filter === '' || second === this.second) return;
    this.second = second;
    if (this.poorSeconds === MAX_POOR_SECONDS) {
      this.poorSeconds = 0;
      // Only without the filter do pictures tell whether it had anything to do.
      const isInterlaced = await this.core.getProperty('video-frame-info/interlaced');
      if (isInterlaced === 'yes') this.filter = '';
      return;
    }
    const now = performance.now();
    const isWhole = now - this.reachedAt > MIN_SECOND_MS;
    this.reachedAt = now;
    const dropped = Number(await this.core.getProperty('frame-drop-count'));
    const isPoor = isWhole && dropped - this.dropped > MAX_DROPPED;
    this.dropped = dropped;
    this.poorSeconds = isPoor ? this.poorSeconds + 1 : 0;
    if (this.poorSeconds === MAX_POOR_SECONDS) {
      // An HDR film has another filter in its place.
      await this.core.command(['vf', 'remove', DEINTERLACING]).catch(() => undefined);
    }
  }
}
