import type { ReactNode } from 'react';
import { isFocusedInPlace } from '../../../platform/navigator/focus_in_place.ts';
import { scrollClearOfBottomInset } from '../../focus/request_focus_and_reveal.ts';

interface ShellFocusRootProps {
  readonly className?: string | undefined;
  /** The layers from the lowest up: the keyboard goes through them in this order. */
  readonly children: ReactNode;
}

/** Holds the layers of a phone's shell. What the keyboard reaches is never left under the bar. */
export function ShellFocusRoot({ className, children }: ShellFocusRootProps) {
  return (
    <div
      className={className}
      onFocus={({ target }) => {
        if (target.matches(':focus-visible') && !isFocusedInPlace()) {
          scrollClearOfBottomInset(target);
        }
      }}
    >
      {children}
    </div>
  );
}
