import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { findScrollable } from '../elements/find_scrollable.ts';
import type { Axis } from '../regions/geometry.ts';
import { animateScroll } from './animate_scroll.ts';
import { anchoredScrollTarget, pageScrollTarget, rowScrollTarget } from './scroll_target.ts';
import type { Extent, ScrollState } from './scroll_target.ts';

/** Marks what shows its very top as long as the focus is on its first screenful. */
export const SCROLL_TOP_ANCHOR = 'data-scroll-top-anchor';

/** After the next frame, scrolls the row around the element so that it is well in view. */
export function revealInRow(element: HTMLElement): void {
  afterNextFrame(() => {
    if (document.activeElement === element) reveal(element, 'horizontal', rowScrollTarget);
  });
}

/** After the next frame, scrolls the page around the element so that it is comfortable to see. */
export function revealInPage(element: HTMLElement): void {
  afterNextFrame(() => {
    const isAnchored = element.closest(`[${SCROLL_TOP_ANCHOR}]`) !== null;
    reveal(element, 'vertical', isAnchored ? anchoredScrollTarget : pageScrollTarget);
  });
}

function reveal(
  element: HTMLElement,
  axis: Axis,
  findTarget: (scroll: ScrollState, element: Extent) => number | undefined,
): void {
  const scrollable = element.isConnected ? findScrollable(element, axis) : undefined;
  if (!scrollable) return;
  const target = findTarget(stateOf(scrollable, axis), extentWithin(scrollable, element, axis));
  if (target !== undefined) animateScroll(scrollable, axis, target);
}

function stateOf(scrollable: HTMLElement, axis: Axis): ScrollState {
  return axis === 'horizontal'
    ? {
        position: scrollable.scrollLeft,
        max: scrollable.scrollWidth - scrollable.clientWidth,
        viewport: scrollable.clientWidth,
      }
    : {
        position: scrollable.scrollTop,
        max: scrollable.scrollHeight - scrollable.clientHeight,
        viewport: scrollable.clientHeight,
      };
}

function extentWithin(scrollable: HTMLElement, element: HTMLElement, axis: Axis): Extent {
  const outer = scrollable.getBoundingClientRect();
  const inner = element.getBoundingClientRect();
  return axis === 'horizontal'
    ? { start: inner.left - outer.left, length: inner.width }
    : { start: inner.top - outer.top, length: inner.height };
}
