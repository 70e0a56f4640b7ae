import { animate } from 'motion';
import { curves } from '../../platform/animation/curves.ts';
import type { Axis } from '../regions/geometry.ts';

interface Movement {
  readonly durationS: number;
  readonly ease: readonly [number, number, number, number];
}

const REVEAL: Movement = { durationS: 0.3, ease: curves.standard };

interface RunningScroll {
  readonly target: number;
  stop(): void;
  /** How much further than planned it goes. */
  shift(by: number): void;
}

const running = new WeakMap<HTMLElement, RunningScroll>();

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
  let detour = 0;
  const animation = animate(last, target, {
    duration: durationS,
    ease: [...ease],
    onUpdate: (position) => {
      // Whoever scrolled meanwhile is not pulled back.
      if (Math.abs(element[side] - last) > 1) {
        stop();
        return;
      }
      element[side] = position + detour;
      last = element[side];
    },
    onComplete: () => running.delete(element),
  });
  const stop = () => {
    animation.stop();
    running.delete(element);
  };
  const shift = (by: number) => {
    detour += by;
    last = element[side];
    running.set(element, { target: target + detour, stop, shift });
  };
  running.set(element, { target, stop, shift });
}

/** For content that has moved by as much: scrolls after it at once, also in the middle of a movement. */
export function followContent(element: HTMLElement, by: number): void {
  element.scrollBy({ top: by, behavior: 'instant' });
  running.get(element)?.shift(by);
}
