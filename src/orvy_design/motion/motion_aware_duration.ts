import { prefersReducedMotion } from '../../platform/animation/reduced_motion.ts';

/** The duration, or none at all when the system asks for as little motion as possible. */
export function motionAwareDuration(durationMs: number): number {
  return prefersReducedMotion() ? 0 : durationMs;
}
