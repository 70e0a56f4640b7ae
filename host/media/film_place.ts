/** A picture that far beyond the last one was not played up to. */
const JUMP_SECONDS = 5;
/** Whoever watches that much is there, wherever the film was sent. */
const PLAYED_ON_SECONDS = 1;

/**
 * Where a film stands for its viewer: where it last played, or was sent since. When a seek is
 * refused, libmpv shows a later picture or the very last one, as if the film had come there.
 */
export class FilmPlace {
  private last = NaN;
  private playedFrom = NaN;
  hasPlayed = false;

  constructor(public seconds = 0) {}

  send(seconds: number): void {
    this.seconds = seconds;
    this.last = NaN;
    this.hasPlayed = false;
  }

  /** Whether the film came to this picture, and didn't jump there. */
  reach(position: number): boolean {
    const isNext = position >= this.last && position < this.last + JUMP_SECONDS;
    if (!isNext) this.playedFrom = position;
    this.last = position;
    const playsOn = position - this.playedFrom >= PLAYED_ON_SECONDS;
    const isExpected = position >= this.seconds && this.isNear(position);
    if (playsOn || isExpected) this.seconds = position;
    this.hasPlayed ||= playsOn;
    return this.isNear(position);
  }

  isNear(position: number): boolean {
    return position < this.seconds + JUMP_SECONDS;
  }
}
