import { animate } from 'motion';
import { curves } from '../../platform/animation/curves.ts';
import type { Axis } from '../regions/geometry.ts';

interface Movement {
  readonly durationS: number;
  readonly ease: readonly [number, number, number, number];
}

const REVEAL: Movement = { durationS: 0.3, ease: curves.standard };

const running = new WeakMap<HTMLElement, { readonly target: number; stop(): void }>();

/** Scrolls smoothly; a newer target of the same element replaces the older. */
export function animateScroll(
  element: HTMLElement,
  axis: Axis,
  target: number,
  { durationS, ease }: Movement = REVEAL,
): void {
  const old = running.get(element);
  if (old?.target === target) return;
  old?.stop();
  const side = axis === 'horizontal' ? 'scrollLeft' : 'scrollTop';
  let last = element[side];
  const animation = animate(last, target, {
    duration: durationS,
    ease: [...ease],
    onUpdate: (position) => {
      // Whoever scrolled meanwhile is not pulled back.
      if (Math.abs(element[side] - last) > 1) {
        stop();
        return;
      }
      element[side] = position;
      last = element[side];
    },
    onComplete: () => running.delete(element),
  });
  const stop = () => {
    animation.stop();
    running.delete(element);
  };
  running.set(element, { target, stop });
}
