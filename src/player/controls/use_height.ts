import { type RefCallback, useCallback, useState } from 'react';

/** The height of an element in logical pixels, and the `ref` that it needs; none before it is laid out. */
export function useHeight(): [ref: RefCallback<HTMLElement>, height: number | undefined] {
  const [height, setHeight] = useState<number>();
  const ref = useCallback((element: HTMLElement | null) => {
    if (!element) return undefined;
    const measure = (): void => setHeight(element.offsetHeight);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [ref, height];
}
