import type { MotionValue } from 'motion';
import { useTransform } from 'motion/react';
import { useCallback, useEffect, useState, useSyncExternalStore } from 'react';
import type { AnimationStatus, ReadableAnimation } from './animation.ts';
import { AnimationController } from './animation_controller.ts';
import type { AnimationTimes } from './animation_controller.ts';
import type { Curve } from './curves.ts';

/** An animation of a view's own, which stops with it. */
export function useAnimationController(
  times: AnimationTimes,
  initial: 0 | 1 = 0,
): AnimationController {
  const [controller] = useState(() => new AnimationController(times, initial));
  useEffect(() => {
    controller.setTimes(times);
  });
  useEffect(() => () => controller.stop(), [controller]);
  return controller;
}

/** Redraws the view when the animation starts, turns or ends, not on its way. */
export function useAnimationStatus(animation: ReadableAnimation): AnimationStatus {
  const subscribe = useCallback(
    (listener: () => void) => animation.listenToStatus(listener),
    [animation],
  );
  return useSyncExternalStore(subscribe, () => animation.status);
}

/**
 * What a curve makes of the animation, for a `motion` element's style. A run that sets out
 * backwards follows the reverse curve, when there is one.
 */
export function useCurved(
  animation: ReadableAnimation,
  curve: Curve,
  reverseCurve: Curve = curve,
): MotionValue<number> {
  return useTransform(animation.value, (value: number) =>
    animation.direction === 'reverse' ? reverseCurve(value) : curve(value),
  );
}
