import { afterNextFrame } from '../../platform/frames/after_next_frame.ts';
import { focusedNode } from '../elements/element_focus_node.ts';
import type { FocusNode } from '../regions/focus_node.ts';
import type { FocusRegionRegistry } from '../regions/focus_region_registry.ts';
import type { Rectangle } from '../regions/geometry.ts';
import { findSuccessors } from '../regions/successors.ts';

/** For an element that goes while it has the focus: the chosen one or the nearest that stays takes over. */
export function handOverFocus(
  leaving: FocusNode,
  last: Rectangle,
  registry: FocusRegionRegistry,
  chosen?: FocusNode,
): void {
  const region = registry.regionOf(leaving);
  if (region === undefined) return;
  const others = registry.focusableNodes(region).filter((node) => node !== leaving);
  // All in order, since the nearest may be leaving together with this one.
  const successors = [...(chosen ? [chosen] : []), ...findSuccessors(last, others)];
  afterNextFrame(() => {
    if (focusedNode()) return;
    // Where all went together, something else has taken their place.
    const next = successors.find((node) => node.isUsable) ?? registry.bestNode(region);
    next?.focus();
  });
}
