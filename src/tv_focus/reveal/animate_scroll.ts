import { animate } from 'motion';
import type { Axis } from '../regions/geometry.ts';

const DURATION_S = 0.3;
const CURVE = [0.215, 0.61, 0.355, 1] as const;

const running = new WeakMap<HTMLElement, { readonly target: number; stop(): void }>();

/** Scrolls smoothly; a newer target of the same element replaces the older. */
export function animateScroll(element: HTMLElement, axis: Axis, target: number): void {
  const old = running.get(element);
  if (old?.target === target) return;
  old?.stop();
  const side = axis === 'horizontal' ? 'scrollLeft' : 'scrollTop';
  const animation = animate(element[side], target, {
    duration: DURATION_S,
    ease: CURVE,
    onUpdate: (position) => {
      element[side] = position;
    },
    onComplete: () => running.delete(element),
  });
  running.set(element, { target, stop: () => animation.stop() });
}
