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

const FIRST_LOOK_MS = 5000;
const SHRINKING_SECONDS = 0.1;
/** With less ahead, a loss would be noticed too late. */
const LEAST_SECONDS = 1;
/** More than what comes unevenly. */
const LOSS_SECONDS = 0.5;

/** What a channel with little ahead has had at most. */
interface Little {
  readonly since: number;
  readonly most: number;
  readonly mostBefore: number;
}

const UNKNOWN = { most: 0, mostBefore: Infinity };

/** Knows whether what is open waits for data, or soon will. Whoever leaves it the line asks again and again. */
export class LackWatch {
  private little: Little | undefined;
  /** With that a channel plays on, unless somebody takes the line from it. */
  private usual = Infinity;
  private lookEveryMs = FIRST_LOOK_MS;

  constructor(private readonly core: Pick<MpvCore, 'getProperty'>) {}

  /** All that is loaded, or as much as it keeps, is enough. */
  async lacksData(): Promise<boolean> {
    const texts = await Promise.all(NAMES.map((name) => this.core.getProperty(name)));
    const [isIdle, isLoaded, isSeeking, isWaiting, ahead, isChannel] = texts;
    if (isIdle === 'yes' || isLoaded === 'yes') return false;
    const seconds = Number(ahead);
    // "seeking" has no value until the film is open, and holds until its first picture.
    const isOpening = isSeeking !== 'no';
    if (isOpening) this.lookEveryMs = FIRST_LOOK_MS;
    const isStill = isOpening || isWaiting === 'yes';
    const hasLittle = seconds < ENOUGH_SECONDS;
    if (hasLittle && !isStill && isChannel === 'yes') return this.losesMore(seconds);
    this.little = undefined;
    this.usual = Infinity;
    return isStill || hasLittle;
  }

  /** Many channels are sent only as fast as they play: on the best line they never catch up on what they have lost. */
  private losesMore(seconds: number): boolean {
    const now = performance.now();
    let little = this.little ?? { since: now, ...UNKNOWN };
    if (this.usual < Infinity && seconds < this.usual - LOSS_SECONDS) {
      // The line is too weak for both.
      this.lookEveryMs *= 2;
      this.usual = Infinity;
      little = { since: now, ...UNKNOWN };
    } else if (now - little.since >= this.lookEveryMs) {
      const { most, mostBefore } = little;
      const isSteady = most >= LEAST_SECONDS && most >= mostBefore - SHRINKING_SECONDS;
      this.usual = isSteady ? most : Infinity;
      little = { since: now, most: 0, mostBefore: most };
    }
    this.little = { ...little, most: Math.max(little.most, seconds) };
    return this.usual === Infinity;
  }
}
