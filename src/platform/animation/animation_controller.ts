import { animate, motionValue } from 'motion';
import { afterNextFrame } from '../frames/after_next_frame.ts';
import { isHidden, listenToHiding } from '../frames/visibility.ts';
import { isRunning } from './animation.ts';
import type { AnimationStatus, ReadableAnimation } from './animation.ts';

export interface AnimationTimes {
  readonly durationMs: number;
  /** The way back; the same as the way there when left out. */
  readonly reverseDurationMs?: number;
}

/** Plays an animation there and back. A run that is interrupted goes on from where it is. */
export class AnimationController implements ReadableAnimation {
  readonly value;
  status: AnimationStatus;
  direction: 'forward' | 'reverse' = 'forward';
  private readonly listeners = new Set<(status: AnimationStatus) => void>();
  private stopRun: (() => void) | undefined;

  constructor(
    private times: AnimationTimes,
    initial: 0 | 1 = 0,
  ) {
    this.value = motionValue<number>(initial);
    this.status = initial === 1 ? 'completed' : 'dismissed';
  }

  /** Holds from the next run on. */
  setTimes(times: AnimationTimes): void {
    this.times = times;
  }

  forward(): void {
    this.run(1, this.times.durationMs);
  }

  reverse(): void {
    this.run(0, this.times.reverseDurationMs ?? this.times.durationMs);
  }

  /** Goes to an end at once. */
  jumpTo(end: 0 | 1): void {
    this.stop();
    this.value.jump(end);
    this.setStatus(end === 1 ? 'completed' : 'dismissed');
  }

  /** Stays where it is. */
  stop(): void {
    this.stopRun?.();
    this.stopRun = undefined;
  }

  listenToStatus(listener: (status: AnimationStatus) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  private run(end: 0 | 1, fullDurationMs: number): void {
    const way = end === 1 ? 'forward' : 'reverse';
    if (this.status === way && this.stopRun) return;
    this.stop();
    const durationMs = fullDurationMs * Math.abs(end - this.value.get());
    if (durationMs === 0 || isHidden()) {
      this.jumpTo(end);
      return;
    }

    const play = () => {
      const run = animate(this.value, end, {
        duration: durationMs / 1000,
        ease: 'linear',
        onComplete: () => this.jumpTo(end),
      });
      stopPlaying = () => run.stop();
    };
    let stopPlaying: (() => void) | undefined;
    if (isRunning(this)) {
      play();
    } else {
      this.direction = way;
      // What starts to move is often drawn first: that time must not be taken from its way.
      stopPlaying = afterNextFrame(play);
    }
    const stopListening = listenToHiding(() => this.jumpTo(end));
    this.stopRun = () => {
      stopListening();
      stopPlaying?.();
    };
    this.setStatus(way);
  }

  private setStatus(status: AnimationStatus): void {
    if (this.status === status) return;
    this.status = status;
    for (const listener of this.listeners) listener(status);
  }
}
