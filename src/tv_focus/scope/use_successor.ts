import { type RefObject, useLayoutEffect } from 'react';
import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { focusNodeOf, usableNodes } from '../elements/element_focus_node.ts';
import { findSuccessors } from '../regions/successors.ts';
import { rowAround } from '../rows/focus_stops.ts';

/**
 * Where there is no remote: when the element goes while the keyboard has led the focus to it, the nearest
 * that stays takes over, of its own row if it can.
 */
export function useSuccessor(root: RefObject<HTMLElement | null>): void {
  useLayoutEffect(() => {
    const element = root.current;
    return () => {
      const last = element?.matches(':focus-visible') && focusNodeOf(element).measure();
      if (!last) return;
      const row = rowAround(element);
      const others = usableNodes();
      const neighbours = others.filter((node) => row && rowAround(node.element) === row);
      const successors = [neighbours, others].flatMap((nodes) => findSuccessors(last, nodes));
      afterNextFrame(() => {
        if (document.activeElement !== document.body) return;
        // The nearest may have left together with this one.
        successors.find((node) => node.isUsable)?.focus();
      });
    };
  }, [root]);
}
