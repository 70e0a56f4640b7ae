import { type RefObject, useLayoutEffect } from 'react';
import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { focusInPlace } from '../../platform/navigator/focus_in_place.ts';
import { focusNodeOf, usableNodes } from '../elements/element_focus_node.ts';
import type { Rectangle } from '../regions/geometry.ts';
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
        const giveFocus = () => successors.find((node) => node.isUsable)?.focus();
        // Who has scrolled on looks at something else.
        if (isInWindow(last)) giveFocus();
        else focusInPlace(giveFocus);
      });
    };
  }, [root]);
}

function isInWindow({ left, top, right, bottom }: Rectangle): boolean {
  return right > 0 && left < innerWidth && bottom > 0 && top < innerHeight;
}
