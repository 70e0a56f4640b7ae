import { useCallback, type ReactNode, type RefCallback } from 'react';
import { savedScrollOffsets } from './saved_scroll_offsets.ts';
import { scrollWhenTallEnough } from './scroll_when_tall_enough.ts';

interface ScrollOffsetMemoryProps {
  readonly memoryKey: string;
  /** Gets the `ref` of the element that scrolls. */
  readonly children: (scroller: RefCallback<HTMLElement>) => ReactNode;
}

/** Scrolls a page to where it was when one with the same key was shown last. */
export function ScrollOffsetMemory(props: ScrollOffsetMemoryProps) {
  return <Memory key={props.memoryKey} {...props} />;
}

function Memory({ memoryKey, children }: ScrollOffsetMemoryProps) {
  const scroller = useCallback(
    (element: HTMLElement | null) => {
      if (!element) return undefined;
      const save = () => savedScrollOffsets.set(memoryKey, element.scrollTop);
      const offset = savedScrollOffsets.get(memoryKey) ?? 0;
      // Not before: where a short page ends up is no place to remember.
      const stopScrolling = scrollWhenTallEnough(element, offset, () =>
        element.addEventListener('scroll', save, { passive: true }),
      );
      return () => {
        stopScrolling();
        element.removeEventListener('scroll', save);
      };
    },
    [memoryKey],
  );
  return children(scroller);
}
