import type { Axis } from '../regions/geometry.ts';

/** The innermost element around this one that scrolls along the axis. */
export function findScrollable(element: Element, axis: Axis): HTMLElement | undefined {
  for (let around = element.parentElement; around; around = around.parentElement) {
    if (scrollsAlong(around, axis)) return around;
  }
  return undefined;
}

function scrollsAlong(element: HTMLElement, axis: Axis): boolean {
  const { overflowX, overflowY } = getComputedStyle(element);
  const isHorizontal = axis === 'horizontal';
  if (!canScroll(isHorizontal ? overflowX : overflowY)) return false;
  // Whoever scrolls one way only is said to scroll both ways, unless the other is hidden.
  if (!canScroll(isHorizontal ? overflowY : overflowX)) return true;
  return isHorizontal
    ? element.scrollWidth > element.clientWidth
    : element.scrollHeight > element.clientHeight;
}

function canScroll(overflow: string): boolean {
  return overflow === 'auto' || overflow === 'scroll';
}
