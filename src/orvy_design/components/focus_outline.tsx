/*
 * Keeps one flag, set and cleared by focus events that bubble up from the child, and hands it to
 * the frame that draws the outline.
 */
import { useState, type FocusEvent, type ReactNode } from 'react';
import { FocusHighlightFrame } from '../controls/focus_highlight_frame.tsx';

/** Outlines its child while the keyboard has led the focus into it. */
export function FocusOutline(props: { cornerRadius: number; children: ReactNode }) {
  const [isHighlighted, setIsHighlighted] = useState(false);
  // Asks the element that received the focus, so a mouse click on a button leaves it unlit.
  const follow = (event: FocusEvent) => setIsHighlighted(event.target.matches(':focus-visible'));
  return (
    <div style={{ display: 'contents' }} onFocus={follow} onBlur={() => setIsHighlighted(false)}>
      <FocusHighlightFrame isHighlighted={isHighlighted} cornerRadius={props.cornerRadius}>
        {props.children}
      </FocusHighlightFrame>
    </div>
  );
}
