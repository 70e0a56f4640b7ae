import { useCallback, useRef, useState } from 'react';

const STEP = 16;
/** How far ahead of what is seen a list is built, so that fast moves find their target. */
const AHEAD_PX = 1200;

/** How many items of a long row are worth building: more as the end of those comes near. */
export function useGrowingCount(total: number) {
  const [count, setCount] = useState(STEP);
  const list = useRef<HTMLDivElement>(null);
  const end = useCallback((element: HTMLElement | null) => {
    if (!element) return undefined;
    const observer = new IntersectionObserver(
      ([entry]) => {
        if (!entry?.isIntersecting) return;
        setCount((old) => old + STEP);
        // It is told of changes only, and the new end may be near as well.
        observer.unobserve(element);
        observer.observe(element);
      },
      { root: list.current, rootMargin: `0px ${AHEAD_PX}px` },
    );
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return { count: Math.min(count, total), list, end };
}
