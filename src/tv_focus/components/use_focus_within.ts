/*
 * Derives one flag from the focus and blur events that React lets bubble, and calls back only when
 * it changes.
 */
import { useState } from 'react';
import type { FocusEvent } from 'react';

/** Whether the focus is inside the element that gets the handlers. */
export function useFocusWithin(onFocusChange?: (hasFocus: boolean) => void) {
  const [hasFocus, setHasFocus] = useState(false);
  const change = (next: boolean) => {
    if (next === hasFocus) return;
    setHasFocus(next);
    onFocusChange?.(next);
  };
  const handlers = {
    onFocus: () => change(true),
    // Moving between two inner elements keeps it true; without a relatedTarget, contains(null)
    // gives false.
    onBlur: ({ currentTarget, relatedTarget }: FocusEvent) =>
      change(currentTarget.contains(relatedTarget)),
  };
  return [hasFocus, handlers] as const;
}
