import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { focusedNode } from '../elements/element_focus_node.ts';
import type { FocusNode } from '../regions/focus_node.ts';
import type { Rectangle } from '../regions/geometry.ts';
import { findSuccessors } from '../regions/successors.ts';
import type { TvFocusScopeData } from '../regions/tv_focus_scope_data.ts';

/**
 * For an element that goes while it has the focus: the chosen one takes over, or who has its place in its
 * row, or the nearest that stays.
 */
export function handOverFocus(
  leaving: FocusNode,
  last: Rectangle,
  { registry, history }: TvFocusScopeData,
  chosen?: FocusNode,
): void {
  const region = registry?.regionOf(leaving);
  if (!registry || region === undefined) return;
  const others = registry.focusableNodes(region).filter((node) => node !== leaving);
  // All in order, since the nearest may be leaving together with this one.
  const successors = findSuccessors(last, others);
  afterNextFrame(() => {
    if (focusedNode()) return;
    const next =
      (chosen?.isUsable ? chosen : history?.heirOf(leaving)) ??
      successors.find((node) => node.isUsable) ??
      // Where all went together, something else has taken their place.
      registry.bestNode(region);
    next?.focus();
  });
}
