import type { MpvCore } from './mpv_core.ts';

const ENOUGH_SECONDS = 3;

const NAMES = [
  'idle-active',
  'demuxer-cache-idle',
  'seeking',
  'paused-for-cache',
  'demuxer-cache-duration',
  // Only channels gather data before they begin.
  'cache-pause-initial',
];

/** So long a channel with little ahead has the line for itself at first. */
const ALONE_MS = 15_000;
/** More than what comes unevenly. */
const LOSS_SECONDS = 0.5;
/** With less ahead, a loss would be noticed too late. */
const LEAST_SECONDS = 1;

/** Knows whether one opening waits for data, or soon will. Whoever leaves it the line asks again and again. */
export class LackWatch {
  /** Since when a channel has little ahead, and the most that it had while the line was its own. */
  private little: { readonly since: number; readonly most: number } | undefined;
  private aloneMs = ALONE_MS;

  constructor(private readonly core: Pick<MpvCore, 'getProperty'>) {}

  /** All that is loaded, or as much as it keeps, is enough. */
  async lacksData(): Promise<boolean> {
    const texts = await Promise.all(NAMES.map((name) => this.core.getProperty(name)));
    const [isIdle, isLoaded, isSeeking, isWaiting, ahead, isChannel] = texts;
    if (isIdle === 'yes' || isLoaded === 'yes') return false;
    const seconds = Number(ahead);
    // "seeking" has no value until the film is open, and holds until its first picture.
    const isStill = isSeeking !== 'no' || isWaiting === 'yes';
    const hasLittle = seconds < ENOUGH_SECONDS;
    if (hasLittle && !isStill && isChannel === 'yes') return this.losesMore(seconds);
    this.little = undefined;
    return isStill || hasLittle;
  }

  /** Many channels are sent only as fast as they play: on the best line they never catch up on what they have lost. */
  private losesMore(seconds: number): boolean {
    const now = performance.now();
    const { since, most } = this.little ?? { since: now, most: 0 };
    if (now - since < this.aloneMs) {
      this.little = { since, most: Math.max(most, seconds) };
      return true;
    }
    if (seconds >= Math.max(LEAST_SECONDS, most - LOSS_SECONDS)) return false;
    // The line is too weak for both.
    this.aloneMs *= 2;
    this.little = undefined;
    return true;
  }
}
