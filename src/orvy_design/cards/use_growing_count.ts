import { useCallback, useState } from 'react';
import { findScrollable } from '../../tv_focus/elements/find_scrollable.ts';
import type { Axis } from '../../tv_focus/regions/geometry.ts';

const STEP = 24;
/** How far ahead of what is seen a list is built: a held arrow key runs ahead of the scrolling. */
const AHEAD_PX = 3000;

/**
 * How many items of a long row or column are worth building: more as the end of those comes near. `end` is
 * the `ref` of an element behind them.
 */
export function useGrowingCount(total: number, firstShown = 0, axis: Axis = 'horizontal') {
  const [count, setCount] = useState(firstShown + STEP);
  const isRow = axis === 'horizontal';
  const end = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return undefined;
      const observer = new IntersectionObserver(
        ([entry]) => {
          if (!entry?.isIntersecting) return;
          setCount((old) => old + STEP);
          // It is told of changes only, and the new end may be near as well.
          observer.unobserve(element);
          observer.observe(element);
        },
        {
          root: isRow ? element.parentElement : findScrollable(element, 'vertical'),
          rootMargin: isRow ? `0px ${AHEAD_PX}px` : `${AHEAD_PX}px 0px`,
        },
      );
      observer.observe(element);
      return () => observer.disconnect();
    },
    [isRow],
  );
  return { count: Math.min(count, total), end };
}
