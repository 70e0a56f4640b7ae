import type { ReactNode } from 'react';
import { useFocusWithin } from './use_focus_within.ts';

export interface FocusWithinBuilderProps {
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
