import type { ReactNode } from 'react';
import { FocusHighlightFrame } from './focus_highlight_frame.tsx';

/** Outlines its child while the keyboard has led the focus into it. */
export function FocusOutline(props: { cornerRadius: number; children: ReactNode }) {
  return (
    <FocusHighlightFrame isHighlighted="by keyboard" cornerRadius={props.cornerRadius}>
      {props.children}
    </FocusHighlightFrame>
  );
}
