import { useLayoutEffect, useRef, useState, type RefObject } from 'react';

/**
 * The height that the surroundings give; endless while there is none. The reference goes to an
 * element whose style asks for the full height.
 */
export function useAvailableHeight(): [RefObject<HTMLDivElement | null>, number] {
  const ruler = useRef<HTMLDivElement>(null);
  const [height, setHeight] = useState(Infinity);
  useLayoutEffect(() => {
    const element = ruler.current!;
    const measure = () => setHeight(element.offsetHeight || Infinity);
    measure();
    const observer = new ResizeObserver(measure);
    observer.observe(element);
    return () => observer.disconnect();
  }, []);
  return [ruler, height];
}
