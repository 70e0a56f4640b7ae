import { type RefObject, useCallback, useLayoutEffect, useRef } from 'react';

/** Marks the ends at which a row can still be scrolled, for its style to fade. */
export function useEdgeFade(itemCount: number): [RefObject<HTMLDivElement | null>, () => void] {
  const row = useRef<HTMLDivElement>(null);
  const update = useCallback(() => {
    const element = row.current!;
    const { scrollLeft, scrollWidth, clientWidth } = element;
    element.toggleAttribute('data-more-before', scrollLeft > 0.5);
    element.toggleAttribute('data-more-after', scrollWidth - clientWidth - scrollLeft > 0.5);
  }, []);
  useLayoutEffect(() => {
    const sizes = new ResizeObserver(update);
    sizes.observe(row.current!);
    return () => sizes.disconnect();
  }, [update]);
  // More items make it longer, not larger.
  useLayoutEffect(update, [update, itemCount]);
  return [row, update];
}
