import type { ReactNode } from 'react';
import { useFocusWithin } from './use_focus_within.ts';

export interface FocusWithinBuilderProps {
  readonly children: (hasFocus: boolean) => ReactNode;
  readonly onFocusChange?: (hasFocus: boolean) => void;
}

/** Draws its content anew when the focus enters or leaves it. It adds nothing to the layout. */
export function FocusWithinBuilder({ children, onFocusChange }: FocusWithinBuilderProps) {
  const [hasFocus, handlers] = useFocusWithin(onFocusChange);
  return (
    <div style={{ display: 'contents' }} {...handlers}>
      {children(hasFocus)}
    </div>
  );
}
