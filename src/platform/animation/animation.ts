import { motionValue } from 'motion';
import type { MotionValue } from 'motion';

export type AnimationStatus = 'dismissed' | 'forward' | 'reverse' | 'completed';

/** A way from 0 to 1 and back that anybody can follow, without a redraw of React. */
export interface ReadableAnimation {
  readonly value: MotionValue<number>;
  readonly status: AnimationStatus;
  /** The way the run set out on. Turning round midway doesn't change it, so that no curve jumps. */
  readonly direction: 'forward' | 'reverse';
  listenToStatus(listener: (status: AnimationStatus) => void): () => void;
}

export function isRunning(animation: ReadableAnimation): boolean {
  return animation.status === 'forward' || animation.status === 'reverse';
}

/** An animation that stays at one end for good. */
export function restingAnimation(status: 'dismissed' | 'completed'): ReadableAnimation {
  return {
    value: motionValue(status === 'completed' ? 1 : 0),
    status,
    direction: 'forward',
    listenToStatus: () => () => {},
  };
}
