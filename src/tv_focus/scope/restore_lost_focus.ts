import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { focusedNode, usableNodes } from '../elements/element_focus_node.ts';
import type { FocusHistory } from '../regions/focus_history.ts';

/** After the next frame, when nothing has the focus, gives it back. */
export function restoreLostFocus(history: FocusHistory | undefined): () => void {
  return afterNextFrame(() => {
    if (focusedNode()) return;
    history?.last()?.focus();
    if (!focusedNode()) usableNodes()[0]?.focus();
  });
}
