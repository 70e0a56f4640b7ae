import { ElementFocusNode } from '../../tv_focus/elements/element_focus_node.ts';
import { findScrollable } from '../../tv_focus/elements/find_scrollable.ts';
import type { FocusNode } from '../../tv_focus/regions/focus_node.ts';
import { bottomInsetAround } from '../shells/bottom_inset_scope.tsx';

/** Leaves room for the focus ring above the bar. */
const GAP = 6.5;

/** Moves the focus and scrolls so that the element is seen whole, also above a bottom bar. */
export function requestFocusAndReveal(node: FocusNode): void {
  node.focus();
  node.show();
  if (node instanceof ElementFocusNode && node.element) scrollClearOfBottomInset(node.element);
}

/** Scrolls on until the element is clear of the bar, but never so far that its top is lost. */
export function scrollClearOfBottomInset(element: Element): void {
  const inset = bottomInsetAround(element);
  const scrollable = inset > 0 ? findScrollable(element, 'vertical') : undefined;
  if (!scrollable) return;
  const view = scrollable.getBoundingClientRect();
  const { top, bottom } = element.getBoundingClientRect();
  const way = Math.min(bottom - view.bottom + inset + GAP, top - view.top);
  if (way > 0.5) scrollable.scrollTop += way;
}
