/*
 * Merges several animations into one that has the value, status and direction of the furthest.
 * Each change in a followed animation chooses the leader afresh, and listeners hear of it only
 * when the resulting status differs.
 */
import { motionValue } from 'motion';
import type { AnimationStatus, ReadableAnimation } from '../animation/animation.ts';

/** Follows whichever of several animations has come furthest, so that it never jumps. */
export class CoveringAnimation implements ReadableAnimation {
  readonly value = motionValue<number>(0);
  status: AnimationStatus = 'dismissed';
  direction: ReadableAnimation['direction'] = 'forward';
  private readonly listeners = new Set<(status: AnimationStatus) => void>();
  private followed: readonly ReadableAnimation[] = [];
  private stopFollowing: readonly (() => void)[] = [];

  /** The lowest first. */
  follow(animations: readonly ReadableAnimation[]): void {
    const isSame =
      animations.length === this.followed.length &&
      animations.every((animation, index) => animation === this.followed[index]);
    if (isSame) return;
    for (const stop of this.stopFollowing) stop();
    this.followed = animations;
    this.stopFollowing = animations.flatMap((animation) => [
      animation.value.on('change', () => this.update()),
      animation.listenToStatus(() => this.update()),
    ]);
    // The new leader counts at once, even if it stands still. An empty list gives 0 and
    // `dismissed`.
    this.update();
  }

  listenToStatus(listener: (status: AnimationStatus) => void): () => void {
    this.listeners.add(listener);
    return () => this.listeners.delete(listener);
  }

  private update(): void {
    let leader: ReadableAnimation | undefined;
    for (const one of this.followed) {
      // On a tie the higher one leads: of 0.4, 1 and 1 it is the third.
      if (!leader || one.value.get() >= leader.value.get()) leader = one;
    }
    const previous = this.status;
    this.status = leader?.status ?? 'dismissed';
    this.direction = leader?.direction ?? 'forward';
    // Set after status and direction, since those who listen to the value may read both during
    // this call.
    this.value.set(leader?.value.get() ?? 0);
    if (this.status === previous) return;
    for (const listener of this.listeners) listener(this.status);
  }
}
