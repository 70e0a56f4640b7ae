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

/**
 * After the next frame, scrolls the page around the element so that it is comfortable to see; unless it
 * had the focus and lost it meanwhile.
 */
export function revealInPage(element: HTMLElement): void {
  const hadFocus = document.activeElement === element;
  afterNextFrame(() => {
    if (hadFocus && document.activeElement !== element) return;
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
  const view = viewOf(scrollable, axis);
  const target = findTarget(view, extentWithin(view, element, axis));
  if (target !== undefined) animateScroll(scrollable, axis, target);
}

interface View extends ScrollState {
  /** Where it begins in the window. */
  readonly start: number;
}

/** The part of the scrollable that counts as seen: what its `scroll-padding` leaves. */
function viewOf(scrollable: HTMLElement, axis: Axis): View {
  const style = getComputedStyle(scrollable);
  const { left, top } = scrollable.getBoundingClientRect();
  if (axis === 'horizontal') {
    const before = pixelsOf(style.scrollPaddingLeft);
    return {
      start: left + before,
      position: scrollable.scrollLeft,
      max: scrollable.scrollWidth - scrollable.clientWidth,
      viewport: scrollable.clientWidth - before - pixelsOf(style.scrollPaddingRight),
    };
  }
  const before = pixelsOf(style.scrollPaddingTop);
  return {
    start: top + before,
    position: scrollable.scrollTop,
    max: scrollable.scrollHeight - scrollable.clientHeight,
    viewport: scrollable.clientHeight - before - pixelsOf(style.scrollPaddingBottom),
  };
}

/** "auto" is none. */
function pixelsOf(length: string): number {
  return Number.parseFloat(length) || 0;
}

function extentWithin(view: View, element: HTMLElement, axis: Axis): Extent {
  const { left, top, width, height } = element.getBoundingClientRect();
  return axis === 'horizontal'
    ? { start: left - view.start, length: width }
    : { start: top - view.start, length: height };
}
