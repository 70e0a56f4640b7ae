import { useEffect, useLayoutEffect, useRef, useState } from 'react';
import type { ReactNode } from 'react';

interface FocusWithinBuilderProps {
  readonly children: (hasFocus: boolean) => ReactNode;
  readonly onFocusChange?: (hasFocus: boolean) => void;
}

/** Draws its content anew when the focus enters or leaves it. It adds nothing to the layout. */
export function FocusWithinBuilder({ children, onFocusChange }: FocusWithinBuilderProps) {
  const [root, hasFocus] = useFocusWithin(onFocusChange);
  return (
    <div ref={root} style={{ display: 'contents' }}>
      {children(hasFocus)}
    </div>
  );
}

/** Whether the focus is inside the element that gets the reference. */
function useFocusWithin(onFocusChange?: (hasFocus: boolean) => void) {
  const root = useRef<HTMLDivElement>(null);
  const [hasFocus, setHasFocus] = useState(false);
  const latest = useRef(onFocusChange);
  useLayoutEffect(() => {
    latest.current = onFocusChange;
  });
  useEffect(() => {
    let known = false;
    const follow = ({ type, target, relatedTarget }: FocusEvent) => {
      const focused = type === 'focusin' ? target : relatedTarget;
      const next = focused instanceof Node && root.current?.contains(focused) === true;
      if (next === known) return;
      known = next;
      setHasFocus(next);
      latest.current?.(next);
    };
    // On the document: React says nothing when the element with the focus is removed.
    document.addEventListener('focusin', follow);
    document.addEventListener('focusout', follow);
    return () => {
      document.removeEventListener('focusin', follow);
      document.removeEventListener('focusout', follow);
    };
  }, []);
  return [root, hasFocus] as const;
}
