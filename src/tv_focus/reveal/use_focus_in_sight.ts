import { useEffect, useRef } from 'react';

/**
 * Brings what has the focus into sight again when new content may have pushed it away. The answer is the
 * `ref` of the element around the content.
 */
export function useFocusInSight<Root extends HTMLElement>(
  content: unknown,
  reveal: (element: HTMLElement) => void,
) {
  const root = useRef<Root>(null);
  useEffect(() => {
    const focused = document.activeElement;
    if (focused instanceof HTMLElement && root.current?.contains(focused)) reveal(focused);
    // oxlint-disable-next-line react/exhaustive-effect-dependencies -- new content pushes the old away
  }, [content, reveal]);
  return root;
}
