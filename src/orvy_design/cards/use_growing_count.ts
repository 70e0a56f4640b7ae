import { useCallback, useState } from 'react';
import { findScrollable } from '../../tv_focus/elements/find_scrollable.ts';
import type { Axis } from '../../tv_focus/regions/geometry.ts';

const STEP = 12;
/** How far ahead of what is seen a list is built: a held arrow key runs ahead of the scrolling. */
const AHEAD_PX = 3000;

/**
 * How many items of a long row or column are worth building: more as the end of those comes near. `end` is
 * the `ref` of an element behind them, and none once all are built, so that nobody watches any more.
 */
export function useGrowingCount(total: number, axis: Axis = 'horizontal') {
  const [count, setCount] = useState(STEP);
  const grow = useCallback(() => setCount((old) => old + STEP), []);
  const end = useNearness(grow, axis);
  return { count: Math.min(count, total), end: count < total ? end : undefined };
}

/**
 * The same for a row that begins at its item `first`: it grows to both sides. `start` is the `ref` of an
 * element that holds the place of those before.
 */
export function useGrowingRange(total: number, first: number) {
  const [from, setFrom] = useState(first);
  const [to, setTo] = useState(first + STEP);
  const growBack = useCallback(() => setFrom((old) => Math.max(old - STEP, 0)), []);
  const grow = useCallback(() => setTo((old) => old + STEP), []);
  const start = useNearness(growBack, 'horizontal');
  const end = useNearness(grow, 'horizontal');
  return {
    from,
    to: Math.min(to, total),
    start: from > 0 ? start : undefined,
    end: to < total ? end : undefined,
  };
}

/** The `ref` of an element that tells again and again while it is near to what is seen. */
function useNearness(onNear: () => void, axis: Axis) {
  const isRow = axis === 'horizontal';
  return useCallback(
    (element: HTMLElement | null) => {
      if (!element) return undefined;
      let observer: IntersectionObserver | undefined;
      // Measured with the next picture: now it would hold up the page, with all that was just built.
      const frame = requestAnimationFrame(() => {
        const root = isRow ? element.parentElement : findScrollable(element, 'vertical');
        const rootMargin = isRow ? `0px ${AHEAD_PX}px` : `${AHEAD_PX}px 0px`;
        observer = new IntersectionObserver(tell, { root, rootMargin });
        observer.observe(element);
      });
      const tell = (entries: IntersectionObserverEntry[]): void => {
        if (!entries.at(-1)?.isIntersecting) return;
        onNear();
        // It is told of changes only, and may be near afterwards as well.
        observer?.unobserve(element);
        observer?.observe(element);
      };
      return () => {
        cancelAnimationFrame(frame);
        observer?.disconnect();
      };
    },
    [isRow, onNear],
  );
}
