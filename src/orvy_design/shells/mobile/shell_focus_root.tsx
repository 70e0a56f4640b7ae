import type { ReactNode } from 'react';
import { hasMovedHere } from '../../focus/has_moved_here.ts';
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
      onFocus={(event) => {
        const { target } = event;
        if (target.matches(':focus-visible') && hasMovedHere(event)) {
          scrollClearOfBottomInset(target);
        }
      }}
    >
      {children}
    </div>
  );
}
