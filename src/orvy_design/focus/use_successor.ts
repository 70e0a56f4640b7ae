import { type RefObject, useLayoutEffect } from 'react';
import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { focusNodeOf, usableNodes } from '../../tv_focus/elements/element_focus_node.ts';
import type { Rectangle } from '../../tv_focus/regions/geometry.ts';
import { findSuccessors } from '../../tv_focus/regions/successors.ts';
import { rowAround } from '../../tv_focus/rows/focus_stops.ts';
import { requestFocusAndReveal } from './request_focus_and_reveal.ts';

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
        const next = successors.find((node) => node.isUsable);
        if (!next) return;
        // Who has scrolled on looks at something else.
        if (isInWindow(last)) requestFocusAndReveal(next);
        else next.focus();
      });
    };
  }, [root]);
}

function isInWindow({ left, top, right, bottom }: Rectangle): boolean {
  return right > 0 && left < innerWidth && bottom > 0 && top < innerHeight;
}
